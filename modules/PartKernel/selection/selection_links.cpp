// A selection among other objects: linked to, connected, moved, shown as a
// path, and answering as the geometry of its cell.
#include "NumKit/QORMathTransformation.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfDelegServices.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/selection/BRepSelection.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "features/QORIConnectable.h"
#include "features/QORIModelEvents.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORGeometryTmp.h"

// --- Links ---

QORUnicodeString BRepSelection::GetName(int kind) {
  bool known = (kind >= 1 && kind <= 3) || kind == 100;
  return known ? GetExtendedLabel() : QORUnicodeString();
}

_SEQUENCE_octet BRepSelection::GetName_B(int) { return {}; }

_SEQUENCE_octet BRepSelection::GetLastModificationId() { return {}; }

QORBaseUnknown_var BRepSelection::GetNamingContext(const char* interfaceName) {
  if (!part)
    if (QORBrpScope* scope = GetHomeScope()) part = QORBaseUnknown_var(QORMfBRepUtils::GetPartOfScope(scope));
  const QORBaseUnknown_var& held = part;
  return held ? qor::Take(held->QueryInterface(interfaceName)) : held;
}

void BRepSelection::GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag) {
  QORMfBRepUtils::GetAccessIdentifier(Self(), identifier, flag);
}

QORDocument_var BRepSelection::GetDocument() {
  QORILinkableObject_var linkable = GetNamingContext(QORILinkableObject::ClassName());
  return linkable ? linkable->GetDocument() : nullptr;
}

// --- Connections ---

QORIConnectable_var BRepSelection::GiveAssociatedConnectable() {
  return GetNamingContext(QORIConnectable::ClassName());
}

QORMathTransformation* BRepSelection::GiveContext() { return new QORMathTransformation; }

QORListValQORBaseUnknown_var BRepSelection::Evaluate(const char* interfaceName, QORMathTransformation* transformation) {
  if (!transformation) qor::Raise(new QORMfErrInternalError("Matrice is Null"));
  RestoreDelegation();
  QORListValQORBaseUnknown_var answers;
  QORBaseUnknown_var instance = qor::Take<QORBaseUnknown>(GetInstance(QORGeometry_var(GetImpl()), *transformation));
  QORBaseUnknown_var answer = instance ? qor::Take(instance->QueryInterface(interfaceName)) : nullptr;
  if (answer) answers.Append(answer);
  return answers;
}

QORILinkableObject_var BRepSelection::GiveReferenceObject() {
  CheckValidity();
  RestoreDelegation();
  return GetImpl();
}

QORListValQORBaseUnknown_var BRepSelection::GetMovable() {
  QORListValQORBaseUnknown_var faces = ResolveNodeAccesses(), movables;
  QORMfBRepResolve::GetMovable(nullptr, faces, movables);
  return movables;
}

QORPathElement* BRepSelection::GetPathElement() {
  QORIPathAccess_var feature = GetReferenceInitialFeature();
  QORPathElement* path = feature ? feature->GetPathElement() : nullptr;
  if (path) path->AddChildElement(GetImpl());
  return path;
}

QORIModelEvents_var BRepSelection::GetReferenceObject() { return CheckValidity() ? GetSelectingFeature() : nullptr; }

// --- The geometry of the cell ---

static QORGeometry_var GeometryOf(const QORCell_var& cell) {
  return cell ? QORMfTopoServices::GetCellGeometry(cell) : nullptr;
}

int BRepSelection::AddDelegation(const QORCell_var& cell) {
  QORGeometry_var geometry = GeometryOf(cell);
  return geometry ? QORMfDelegServices::RestoreDelegatedInterfaces(GetImpl(), geometry) : 0;
}

int BRepSelection::RestoreDelegation() { return QORGeometry_var(GetImpl()) ? 0 : AddDelegation(GetSelectingCell()); }

int BRepSelection::RemoveDelegation() {
  QORGeometry_var geometry = GeometryOf(GetSelectingCell());
  return geometry ? QORMfDelegServices::RemoveDelegatedGeometry(GetImpl(), geometry) : 0;
}
