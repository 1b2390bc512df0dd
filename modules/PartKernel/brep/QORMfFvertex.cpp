#include "PartKernel/brep/QORMfFvertex.h"

#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "geometry/QORCell.h"

QOR_REGISTER_BREP(QORMfFvertex, "FeatureFVERTEX")
QOR_ANSWERS(QORMfFvertex, QORIMfFvertex)

int QORMfFvertex::GetCard() {
  auto refuse = [](const char* text) { qor::Raise(new QORMfErrInternalError(text)); };
  QORIGeometricalElement_var support = GetSupport();
  if (!support) refuse("attribute Support not associated to a scope");
  QORBrpScope* scope = support->GetScope();
  if (!scope) refuse("scope not found");
  return QORMfBRepResolve::GetCard(UsedSelector(*this, scope), scope);
}

QORListPtrQORIRSur QORMfFvertex::ListRSurs(const QORIGeometricalElement_var& element, int group) {
  return ListPickedFaces(element, group);
}

QORListPtrQORCell QORMfFvertex::ListFaces(QORBrpScope* scope, int group) {
  if (!scope) return {};
  Objects faces;
  QORMfBRepResolve::GetFacesToVertex(UsedSelector(*this, scope), scope, group, faces);
  return OwnedCells(faces);
}

QORListPtrQORCell QORMfFvertex::ListEdges(const QORIGeometricalElement_var& element) {
  Objects held;
  QORListPtrQORCell faces = ListFaces(element, 0);
  for (QORCell* owned : faces) held.Append(qor::Take(owned));
  return faces.Size() ? QORMfTopoServices::GetCommonNeighbors(faces) : QORListPtrQORCell();
}

QORISpecObject_var QORMfFvertex::GetFunctionalBRep(unsigned long flags) {
  if (flags & MfDuplicateFeature) return NeedFactory()->CreateFvertexFromBRep(GetImpl());
  return GetImpl();
}
