#pragma once
// What features for edges have in common, whichever interface (QORIMfFedge or QORIMfRedge) they answer. An edge has two
// sides: 1 and 2 name the faces there, 0 all of them.
#include "PartKernel/brep/QORMfBRep.h"

template <class Interface>
class BRepEdge : public qor::Answers<QORMfBRep, Interface> {
 public:
  // With 1 for an edge that runs with the border of the first side, -1 against it.
  QORListValQORBaseUnknown_var ListOrientedEdges(const QORIGeometricalElement_var& element,
                                                 QORRawCollint& orientations) override;
  QORListValQORBaseUnknown_var ListOrientedEdges(QORRawCollint& orientations) override;
  QORMfSharpnessType IsSharp(const QORIGeometricalElement_var& element) override;

  int GetCard() override { return 2; }

  QORListValQORISpecObject_var ListFeatures() override;  // that made the faces on both sides what they are
  QORListPtrQORIRSur ListRSurs(const QORIGeometricalElement_var& element, int side) override;
  QORListPtrQORCell ListFaces(QORBrpScope* scope, int side) override;
  QORListPtrQORCell ListEdges(const QORIGeometricalElement_var& element) override;
  using QORMfBRep::ListFaces, QORMfBRep::ListRSurs;
};
