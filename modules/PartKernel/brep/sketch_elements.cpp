// Between elements of sketches, the names of faces that were made from them, and the shapes that made those.
#include "PartKernel/brep/sketch_elements.h"

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORINamingContext.h"
#include "knowledge/outside/QORI2DGeomReport.h"
#include "knowledge/outside/QORI2DProperties.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpObject.h"

static QORMfBRepUtils::Features ElementsOf(const QORISpecObject_var& sketch, const char* interfaceName) {
  QORMfBRepUtils::Features elements;
  if (QORIDescendants_var descendants = sketch) descendants->GetAllChildren(interfaceName, elements);
  return elements;
}

static bool IsInProfile(const QORBaseUnknown_var& element) {
  QORI2DProperties_var properties = element;
  int construction = 1;
  return properties && properties->GetConstruction(construction) == S_OK && !construction;
}

bool HasProfileElement(const QORISpecObject_var& sketch) {
  QORMfBRepUtils::Features elements = ElementsOf(sketch, QORI2DWFGeometry::ClassName());
  return std::ranges::any_of(elements, IsInProfile);
}

// The first element whose faces are called like the node.
static QORISpecObject_var FindElement(const QORISketch_var& sketch, const QORBrpObject* node) {
  const QORString* label = node->GetLabel();
  if (!label || label->IsNull()) return nullptr;
  for (const QORISpecObject_var& element : ElementsOf(sketch, QORI2DGeomReport::ClassName()))
    if (QORI2DGeomReport_var(element)->GetReportName() == *label) return element;
  return nullptr;
}

QORI2DWFGeometry_var QORMfBRepUtils::GetSketchSubElement(const QORISketch_var& sketch, QORBrpObject* node) {
  MfAssert(sketch, "!!sketch");
  MfAssert(node, "node");
  return FindElement(sketch, node);
}

QORISpecObject_var QORMfGetSketchSubElem(const QORBrpObject* node, const QORISketch_var& sketch) {
  MfAssert(node, "node");
  MfAssert(sketch, "!!sketch");
  QORBrpScope* scope = node->GetCreatingScope();
  MfAssert(scope, "scope");
  QORIGeometricalElement_var element = sketch;
  MfAssert(element, "!!ScopeAccess");
  MfAssert(element->GetScope() == scope, "scopeSketch==scope");
  return FindElement(sketch, node);
}

QORISpecObject_var QORMfGetSpecFromBRepConnector(const QORIBRepAccess_var& selection, int withSketchElement) {
  QORISpecObject_var feature = QORMfBRepUtils::GetSelectingFeature(selection);
  QORISketch_var sketch = withSketchElement ? feature : nullptr;
  QORBrpObject* node = sketch ? selection->GetBrpObject() : nullptr;
  QORISpecObject_var element = node ? QORMfGetSketchSubElem(node, sketch) : nullptr;
  return element ? element : feature;
}

QORISketch_var QORMfBRepUtils::GetSketchOfGeometry(const QORI2DWFGeometry_var& geometry) {
  return geometry && IsInProfile(geometry) ? geometry->GetSketch() : nullptr;
}

// The label tells the names of the elements behind that of the face.
void QORMfBRepUtils::ListSketchElementsOfLabel(const QORIMfBRep_var& brep, Features& elements) {
  MfAssert(brep, "!!brep");
  long number;
  QORSetValQORUnicodeString names;
  QORParseEtiquette(brep->GetExtendedLabel(), number, names, QORISpecObject_var(brep)->GetFeatContainer());
  Features sketches = FavoriteSketches(brep->GetSupport());
  for (int i = 2; i <= names.Size(); ++i)
    for (QORIMechanicalFeature_var sketch : sketches) sketch->SearchByName(names[i], elements);
}

// A shape may hold its sketch through features of its own, which stand for the profile.
QORISpecObject_var QORMfBRepUtils::GetProfileFeature(const QORISpecObject_var& feature) {
  auto standsForProfile = [](const QORISpecObject_var& owner) {
    constexpr const char* types[] = {"Profile", "ExtendedProfile", "CenterCurve"};
    return std::ranges::any_of(types, [&](const char* type) { return owner->IsSubTypeOf(type); });
  };
  if (!feature) return nullptr;
  for (const QORISpecAttribute_var& user : qor::LinksTo(feature, QORISpecObject::ClassName())) {
    QORISpecObject_var owner = user->GetOwner();
    if (QORIShapeInOutAccess_var(owner)) return owner;
    if (standsForProfile(owner)) return GetProfileFeature(owner);
  }
  return nullptr;
}
