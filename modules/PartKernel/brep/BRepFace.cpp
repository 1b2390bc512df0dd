#include "PartKernel/brep/BRepFace.h"

#include "NumKit/QORMathPoint.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "geometry/QORCell.h"

template <class Interface>
QORListValQORBaseUnknown_var BRepFace<Interface>::ListSketchElements() {
  QORListValQORISpecObject_var elements;
  QORMfBRepUtils::ListSketchElementsOfLabel(this->GetImpl(), elements);
  QORListValQORBaseUnknown_var answered;
  for (const QORISpecObject_var& element : elements) answered.Append(element);
  return answered;
}

template <class Interface>
QORIRSur_var BRepFace<Interface>::GetRSur() {
  QORIRSur_var first;
  for (QORIRSur* owned : ListRSurs(0))
    if (QORIRSur_var face = qor::Take(owned); !first) first = face;
  return first;
}

template <class Interface>
QORListValQORISpecObject_var BRepFace<Interface>::ListFeatures() {
  QORIRSur_var face = GetRSur();
  return face ? face->ListModificationFeatures() : QORListValQORISpecObject_var();
}

template <class Interface>
QORListPtrQORIRSur BRepFace<Interface>::ListRSurs(const QORIGeometricalElement_var& element, int) {
  return this->ListPickedFaces(element, 0);
}

template <class Interface>
QORListPtrQORCell BRepFace<Interface>::ListFaces(QORBrpScope* scope, int) {
  QORListValQORBaseUnknown_var cells;
  this->ResolveCells(scope, cells);
  return this->OwnedCells(cells);
}

template <class Interface>
QORListPtrQORCell BRepFace<Interface>::ListEdges(const QORIGeometricalElement_var& element) {
  QORListValQORBaseUnknown_var faces;
  for (QORCell* owned : ListFaces(element, 0)) faces.Append(qor::Take(owned));
  QORListPtrQORCell edges;
  for (QORCell_var edge : QORMfTopoServices::GetBoundaryCells(faces)) edges.Append(edge);
  return edges;
}

template <class Interface>
int BRepFace<Interface>::GetOrientation(const QORBody_var& body) {
  return QORMfBRepUtils::GetSurfaceOrientation(this->GetImpl(), body);
}

template <class Interface>
QORMathPoint BRepFace<Interface>::GetCenter(const QORBody_var& body) {
  return QORMfBRepUtils::GetSurfaceCenter(this->GetImpl(), body);
}

template class BRepFace<QORIMfFsur>;
template class BRepFace<QORIMfRsur>;
