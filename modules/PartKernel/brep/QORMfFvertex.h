#pragma once
// A vertex of a solid. Groups of faces meet there: k names the faces of the k-th one, 0 all of them.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"

class QORMfFvertex : public qor::Answers<QORMfBRep, QORIMfFvertex> {
  QOR_CLASS(QORMfFvertex, QORMfBRep)
  int GetCard() override;  // how many naming nodes the label stands for
  QORListPtrQORIRSur ListRSurs(const QORIGeometricalElement_var& element, int group) override;
  QORListPtrQORCell ListFaces(QORBrpScope* scope, int group) override;
  QORListPtrQORCell ListEdges(const QORIGeometricalElement_var& element) override;
  using QORMfBRep::ListFaces, QORMfBRep::ListRSurs;

  QORISpecObject_var GetFunctionalBRep(unsigned long flags) override;
};
