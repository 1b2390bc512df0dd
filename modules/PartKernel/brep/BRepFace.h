#pragma once
// What features for faces have in common, whichever interface (QORIMfFsur or QORIMfRsur) they answer.
#include "PartKernel/brep/QORMfBRep.h"
#include "geometry/QORIOrientation.h"

template <class Interface>
class BRepFace : public qor::Answers<QORMfBRep, Interface, QORIOrientation> {
 public:
  QORListValQORBaseUnknown_var ListSketchElements() override;  // which the label names

  int GetCard() override { return 1; }

  QORListValQORISpecObject_var ListFeatures() override;  // that made the face what it is
  QORIRSur_var GetRSur();                                // the first selection, or empty
  QORListPtrQORIRSur ListRSurs(const QORIGeometricalElement_var& element, int) override;
  QORListPtrQORCell ListFaces(QORBrpScope* scope, int) override;
  QORListPtrQORCell ListEdges(const QORIGeometricalElement_var& element) override;  // without references for the caller
  using QORMfBRep::ListFaces, QORMfBRep::ListRSurs;

  int GetOrientation(const QORBody_var& body) override;
  QORMathPoint GetCenter(const QORBody_var& body) override;
};
