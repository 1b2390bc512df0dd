#pragma once
// Functional edge.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfFedge : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfFedge, QORIMfBRep, "b03c2bba-91aa-11d1-a195-00805fc71400", "RidadudovaZavuzaz")
  virtual QORListValQORBaseUnknown_var ListOrientedEdges(const QORIGeometricalElement_var& element,
                                                         QORRawCollint& orientations) = 0;
  virtual QORListValQORBaseUnknown_var ListOrientedEdges(QORRawCollint& orientations) = 0;
  virtual QORMfSharpnessType IsSharp(const QORIGeometricalElement_var& element) = 0;
};
QOR_HANDLE(QORIMfFedge)
