#pragma once
// Relimited edge.
#include "PartKernel/interfaces/QORIMfBRep.h"

class QORIMfRedge : public virtual QORIMfBRep {
  QOR_INTERFACE(QORIMfRedge, QORIMfBRep, "65e28260-be50-11d1-a5d1-00a0c9564992", "RidadudovaZavuzaz")
  virtual QORListValQORBaseUnknown_var ListOrientedEdges(const QORIGeometricalElement_var& element,
                                                         QORRawCollint& orientations) = 0;
  virtual QORListValQORBaseUnknown_var ListOrientedEdges(QORRawCollint& orientations) = 0;
  virtual QORMfSharpnessType IsSharp(const QORIGeometricalElement_var& element) = 0;
};
QOR_HANDLE(QORIMfRedge)
