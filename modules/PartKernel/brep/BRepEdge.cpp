#include "PartKernel/brep/BRepEdge.h"

#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "geometry/QORCell.h"

using Resolve = QORMfBRepResolve;

template <class Interface>
QORListValQORBaseUnknown_var BRepEdge<Interface>::ListOrientedEdges(const QORIGeometricalElement_var& element,
                                                                    QORRawCollint& orientations) {
  QORListValQORBaseUnknown_var cells;
  QORBrpScope* scope = this->GetSupportScope(element);
  if (scope)
    Resolve::ResolveEdgeOrientations(typename QORMfBRep::UsedSelector(*this, scope), scope, cells, orientations);
  if (!element && cells.Size()) this->SetDelegation(cells[1]);
  return cells;
}

template <class Interface>
QORListValQORBaseUnknown_var BRepEdge<Interface>::ListOrientedEdges(QORRawCollint& orientations) {
  return ListOrientedEdges(nullptr, orientations);
}

template <class Interface>
QORMfSharpnessType BRepEdge<Interface>::IsSharp(const QORIGeometricalElement_var& element) {
  QORBrpScope* scope = this->GetSupportScope(element);
  return scope ? Resolve::IsSharp(typename QORMfBRep::UsedSelector(*this, scope), scope) : Sharpness::Undetermined;
}

template <class Interface>
QORListPtrQORIRSur BRepEdge<Interface>::ListRSurs(const QORIGeometricalElement_var& element, int side) {
  return this->OwnedFaces(this->ResolveNodes(element, side));
}

template <class Interface>
QORListValQORISpecObject_var BRepEdge<Interface>::ListFeatures() {
  QORIRSur_var sides[2];
  for (int side : {1, 2})
    for (QORIRSur* owned : ListRSurs(side))
      if (QORIRSur_var face = qor::Take(owned); !sides[side - 1]) sides[side - 1] = face;
  QORListValQORISpecObject_var features;
  if (sides[0] && sides[1])
    QORMfBRepUtils::ListLastFeaturesOfFaces(sides[0], sides[1], features);
  else
    for (const QORIRSur_var& face : sides)
      if (face) features = face->ListModificationFeatures();
  return features;
}

template <class Interface>
QORListPtrQORCell BRepEdge<Interface>::ListFaces(QORBrpScope* scope, int side) {
  if (!scope) return {};
  QORListValQORBaseUnknown_var faces;
  Resolve::GetFacesToEdge(typename QORMfBRep::UsedSelector(*this, scope), scope, side, faces);
  return this->OwnedCells(faces);
}

template <class Interface>
QORListPtrQORCell BRepEdge<Interface>::ListEdges(const QORIGeometricalElement_var& element) {
  return this->ListCells(element);
}

template class BRepEdge<QORIMfFedge>;
template class BRepEdge<QORIMfRedge>;
