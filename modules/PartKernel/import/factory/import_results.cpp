// What an import becomes: the feature of the right kind, and a copy of what the source shows.
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/import/factory/QORIMfBodyFactory.h"
#include "PartKernel/import/factory/QORMfImportFactory.h"
#include "PartKernel/import/factory/paths.h"
#include "PartKernel/import/links/copied_faces.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfActivityRestore.h"
#include "PartKernel/interfaces/QORIMfBiDimResult.h"
#include "PartKernel/interfaces/QORIMfMonoDimResult.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORIMfZeroDimResult.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/shapes/Activity.h"
#include "features/QORIContainer.h"
#include "features/startups.h"
#include "geometry/QORBody.h"
#include "geometry/QORINewDuplicate.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "geometry/QORTransfoManager.h"
#include "knowledge/outside/QORIHSXFactory.h"

QOR_IMPORT_TRACE(resultTrace);

using Feature = QORISpecObject_var;

// --- The feature ---

// The start-up may be known only where the reference lies.
Feature QORMfImportFactory::Make(const QORUnicodeString& name, const Feature& reference) const {
  Feature startUp = FindStartUp(QORISpecObject::ClassName(), name, name, GetImpl());
  if (!startUp && reference)
    startUp = FindStartUp(QORISpecObject::ClassName(), name, name, reference->GetFeatContainer());
  return startUp ? qor::Take(startUp->Instanciate("", GetImpl(), 0)) : nullptr;
}

// People can switch it off like any shape.
Feature QORMfImportFactory::MakeSolid(const Feature& reference) const {
  Feature solid = Make(MfSolidGeom, reference);
  if (!solid) return nullptr;
  NeedActivity(solid);
  QORIMfActivityRestore_var(solid)->RestoreActivitySubscription();
  return solid;
}

Feature QORMfImportFactory::InstantiateFromReference(const Feature& reference) const {
  if (!reference) return nullptr;
  QORIHSXFactory_var elements = GetImpl();
  if (reference->IsSubTypeOf("HSXPoint")) return elements->CreatePointFrom(reference);
  if (reference->IsSubTypeOf("HSXLine")) return elements->CreateLineFrom(reference);
  if (reference->IsSubTypeOf("HSXPlane")) return elements->CreatePlaneFrom(reference);
  if (QORIMfZeroDimResult_var(reference)) return elements->CreateElementFrom(0, reference);
  if (QORIMfMonoDimResult_var(reference)) return elements->CreateElementFrom(1, reference);
  if (QORIMfBiDimResult_var(reference)) return elements->CreateElementFrom(2, reference);
  bool isSolid = reference->IsSubTypeOf("Solid") || QORIShapeFeatureBody_var(reference);
  return isSolid ? MakeSolid(reference) : Make(MfGeom3D, reference);
}

// What was picked on a body is told apart by its cells, anything else by its own kind.
Feature QORMfImportFactory::InstantiateFromBody(const QORBody_var& body, const QORBaseUnknown_var& selected) const {
  QORIHSXFactory_var elements = GetImpl();
  bool isPicked =
      QORIBRepAccess_var(selected) || (selected && qor::Take(selected->QueryInterface("QORISolidManagement")));
  if (!isPicked) {
    if (QORPoint_var(selected)) return elements->CreatePointFrom(selected);
    if (QORLine_var(selected)) return elements->CreateLineFrom(selected);
    if (QORPlane_var(selected)) return elements->CreatePlaneFrom(selected);
  }
  constexpr int Volume = 3;
  int dimension = QORMfTopoServices::GetLowDimension(body);
  if (dimension == Volume) return MakeSolid();
  return dimension < 0 ? nullptr : elements->CreateElementFrom(dimension, selected);
}

// --- Its result ---

static bool IsExplicit(const Feature& element) {
  return element->IsSubTypeOf("HSXPlane") || element->IsSubTypeOf("HSXLine") || element->IsSubTypeOf("HSXPoint");
}

int QORMfImportFactory::AssociateResultToImportedElement(const Feature& reference, QORMathTransformation* move,
                                                         Feature import) {
  resultTrace("\telement initial => ", reference);
  resultTrace("\telement final   => ", import);
  QORIGeometricalElement_var source = reference, element = import;
  if (!source || !element) return 0;
  if (IsExplicit(reference)) {
    QORBody_var body = Bodies()->CreateBodyFromCanonicalGeometry(reference, *move);
    if (QORIMfScopeAccess_var names = import; names && body) names->CreateScopeAndNodes(body);
  } else if (source->GetBodyResult()) {
    element->CopyBodyResultOf(reference, *move, NamingWithLocation);
    GetSolidCopied()(import, reference, *move);
  } else if (source->GetGeometryResult()) {
    element->CopyGeometryResultOf(reference, *move);
  }
  return 0;
}

// --- Bodies without a feature ---

QORBody_var QORMfImportFactory::CreateTemporaryBody(QORPathElement* selection, QORPathElement* active) {
  QORMathTransformation move = ComputePositioningMatrix(selection, active);
  QORBaseUnknown_var leaf = selection ? selection->GetLeafElement() : nullptr;
  if (QORIBRepAccess_var picked = leaf) return Bodies()->CreateBodyFromSubElement(picked, move);
  if (QORIGeometricalElement_var element = leaf) {
    QORBody_var body = element->GetBodyResult();
    if (!body) return nullptr;
    QORTransfoManager copies(move, QORIPrtContainer_var(GetImpl())->GetGeometryContainer());
    copies.Add(body);
    copies.Run();
    return copies.ReadImage(body);
  }
  if (QORGeometry_var geometry = leaf) return Bodies()->CreateBodyFromGeometry(geometry, move);
  resultTrace(" -> mode d evaluation inconnue  ");
  return nullptr;
}
