#include "PartKernel/clipboard/QORMf3DGeometricalElementCCP.h"

#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/feature_scope.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/clipboard/QORMfBodyCCP.h"
#include "PartKernel/clipboard/associations_dump.h"
#include "PartKernel/clipboard/element_places.h"
#include "PartKernel/clipboard/linked_copies.h"
#include "PartKernel/clipboard/selected_paths.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/operators/QORCloneManager.h"
#include "naming/QORBrpGraph.h"

QOR_REGISTER(QORMf3DGeometricalElementCCP, DataExtension, "RidadudovaZavuzaz", "GeometricalElement3D")
QOR_ANSWERS(QORMf3DGeometricalElementCCP, QORICutAndPastable)
QOR_ANSWERS(QORMf3DGeometricalElementCCP, QORIMechanicalCCP)

using Feature = QORISpecObject_var;

static constexpr const char *Linked = "QORPrtResult", *Unlinked = "QORPrtResultWithOutLink";

static bool IsResultFormat(const QORFormat* format) {
  return format && (format->IsNamed(Linked) || format->IsNamed(Unlinked));
}

static bool IsReferencePlane(const Feature& element) {
  return ReferencePlanesAround(element->GetFeatContainer()).Locate(element);
}

// --- Copy ---

int QORMf3DGeometricalElementCCP::BoundaryExtract(QORListValQORBaseUnknown_var& boundary,
                                                  const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  Feature self = GetImpl();
  bool isClipboard = QORSpecIsClipSource(self->GetFeatContainer());
  if (QORIMechanicalImport_var(self)) {  // refused for all that is selected with it
    boundary.RemoveAll();
    return 0;
  }
  if (IsResultFormat(format) && !isClipboard && qor::IsInactive(self)) {  // it has none; others may
    boundary.RemoveValue(self);
    return 0;
  }
  if (IsResultFormat(format)) return QORMfCCP::BoundaryExtract(boundary, objects, format);
  if (format && format->IsNamed("QORProdCont")) return isClipboard ? 0 : ExtractProduct(self, boundary);
  bool isFree = !IsReferencePlane(self) && !QORISlaveGeometry_var(self);
  if ((!format || format->IsNamed("QORPrtCont")) && (isClipboard || isFree))
    return QORMfCCP::BoundaryExtract(boundary, objects, format);
  boundary.RemoveValue(self);
  return 0;
}

Feature QORMf3DGeometricalElementCCP::ImportSource(const QORBaseUnknown_var& container, bool isLinked) const {
  Feature source = SourceOfCopy(GetImpl());
  QORIMfInternalImportFactory_var factory = container;
  QORIPrtContainer_var home = container;
  if (!factory || !home) return nullptr;
  QORPathElement_var from =
      path && path->FindElement(source) ? path : PathOfCopied(source, QORI3DGeometricalElement::ClassName());
  return factory->CreateImportFromGeometricalElement(from, isLinked, 1, PathOfPaste(home->GetPart()), 0);
}

int QORMf3DGeometricalElementCCP::Create(QORBaseUnknown_Associations& associations, QORFormat* format) {
  Feature self = GetImpl();
  QORBaseUnknown_var destination = associations.IsAssociatedTo(self->GetFeatContainer());
  planes.LeadOver(associations, destination);
  if (!IsResultFormat(format)) {
    int result = QORMfCCP::Create(associations, format);
    DumpAssociations(associations);
    return result;
  }
  Feature made = QORSpecIsClipSource(destination) ? CopyInName(self, destination)
                                                  : ImportSource(destination, format->IsNamed(Linked));
  if (QORIProperty_var properties = made) properties->define_properties(QORIProperty_var(self)->get_all_properties());
  associations.AddAssociation(self, made);
  DumpAssociations(associations);
  return 1;
}

// --- What a copy takes along ---

static QORGeometry_var Copy(const QORGeometry_var& geometry, const QORGeoFactory_var& factory) {
  QORCloneManager copies(factory);
  copies.Add(geometry);
  copies.Run();
  return copies.ReadImage(geometry);
}

bool IsDatum(const Feature& element) {
  QORIMf3DBehavior_var behavior = element;
  bool isLooseSolid = element->IsSubTypeOf(MfSolidGeom) && !QORISlaveGeometry_var(element);
  return isLooseSolid || (behavior && behavior->IsADatum() >= 0);
}

// A solid that is switched off shows nothing, but its scope still has the result.
static QORGeometry_var KeptResult(const Feature& element) {
  QORBrpScope* scope = FeatureScope::Find(element, QORMfGraphOfPart(element->GetFeatContainer()));
  return scope && scope->GetNbAssociatedObjects() ? scope->GetAssociatedObject(1) : nullptr;
}

// Through the assembly in which it was linked; empty outside of one.
static QORPathElement_var PathToSource(const QORIMechanicalImport_var& import) {
  Feature component = import->GetSourceProduct();
  Feature source = component ? import->GetSelectedFeatureInSourceProduct() : nullptr;
  if (!source) return nullptr;
  QORPathElement_var path = qor::PathOf(component);
  path->AddChildElement(source);
  return path;
}

void QORMf3DGeometricalElementCCP::Remember(const Feature& source, bool isResult) {
  planes.Remember(source);
  QORIMechanicalImport_var import = source;  // one that comes along with its body
  if (isResult)
    path = PathOfCopied(source, QORI3DGeometricalElement::ClassName());
  else if (import)
    path = PathToSource(import);
  QORGeometry_var kept = !isResult && IsDatum(source) ? KeptResult(source) : nullptr;
  if (!kept) return;
  geometry = qor::CreateGeoFactory();
  result = Copy(kept, geometry);
}

void QORMf3DGeometricalElementCCP::TakeResult(const QORMf3DGeometricalElementCCP& copy) const {
  QORIPrtContainer_var container = Feature(GetImpl())->GetFeatContainer();
  QORListValQORBaseUnknown_var results{Copy(copy.result, container->GetGeometryContainer())};
  QORIGeometricalElement_var(GetImpl())->CreateScopeAndNodes(&results);
  Feature(GetImpl())->SetUpToDate(1);
}

// An import that came along with its body follows its source from its new place. In an assembly, the link of the
// original leads through the place of that, and goes with it.
void QORMf3DGeometricalElementCCP::FollowSource(QORPathElement* from, QORPathElement* place) const {
  QORISpecAttrAccess_var self = GetImpl(), part = qor::PartOf(GetImpl());
  QORISpecAttrKey_var held = QORKeySetMechMod::GetKeyGeometricalElement3DFromExternalSpecification(self);
  QORISpecAttrAccess_var link = self->GetSpecObject(held);
  if (Feature source = from ? QORBaseUnknown_var(from->GetLeafElement()) : nullptr) {
    link->Unset(QORKeySetMechMod::GetKeyMfInputPrdInput(link));
    Feature(self)->Remove(link);
    QORIMfInternalImportFactory_var factory = Feature(self)->GetFeatContainer();
    QORPathElement_var active = place && place->FindElement(part) ? QORPathElement_var(place) : PathOfPaste(part);
    self->SetSpecObject(held, factory->GetCommonProduct(from, active) ? factory->CreateContextualLink(from, active)
                                                                      : factory->CreateMfInput(source));
  } else {
    part->Append(QORKeySetMechMod::GetKeyMechanicalPartExternalPartInputs(part), link);
  }
  QORIProperty_var(part)->define_property("ContextualPart", CORBAAny(short(1)));
}

// --- Paste ---

int QORMf3DGeometricalElementCCP::Update(QORBaseUnknown_Associations& associations, QORFormat* format,
                                         QORListValQORBaseUnknown_var* targets) {
  Feature self = GetImpl(), source = associations.WasAssociatedTo(self);
  QORIPrtContCCPManagement_var pastes = PasteManagementOf(self);
  if (pastes && IsReferencePlane(self)) return 1;  // it only takes the place of another one
  bool isResult = IsResultFormat(format);
  int done = 0;
  if (!isResult) {
    done = QORMfCCP::Update(associations, format, targets);
  } else if (pastes) {
    pastes->AddFeatureToDestroyOnIncident(self);
    pastes->AddFeatureToCleanAfterPaste(self);
  }
  if (!pastes) {
    Remember(source, isResult);
    return done;
  }

  QORICutAndPastable_var rules = source;
  auto* copy = rules ? dynamic_cast<QORMf3DGeometricalElementCCP*>(rules.Get()) : nullptr;
  if (copy && copy->result) TakeResult(*copy);
  auto* place = FirstPathOf(targets);
  if (copy && !isResult && QORIMechanicalImport_var(self)) FollowSource(copy->path, place);
  if (!self->GetFather()) PlacePastedElement(self, place);
  QORIProperty_var(self)->delete_property("FromGen7ToJW");
  GiveUpSharedAlias(self);
  return done;
}

// --- Removal ---

static int AskInstead(const QORICutAndPastable_var& other, QORListValQORBaseUnknown_var& boundary,
                      const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  boundary.AppendOnce(other);
  return other->BoundaryRemove(boundary, objects, format);
}

// A body that was pasted with its imports goes with them, and the set of imports with the last one.
static Feature HolderThatGoes(const Feature& import) {
  QORListValQORISpecAttribute_var lists = qor::LinksTo(import, QORIMechanicalExport::ClassName(), MaListOfImports);
  if (lists.Size()) return lists[1]->GetOwner();
  QORIPrtPart_var part = qor::PartOf(import);
  Feature father = import->GetFather(), set = part ? part->GetBodyForExternalReferences() : nullptr;
  return set && father == set && QORIDescendants_var(set)->GetNumberOfChildren() == 1 ? set : nullptr;
}

int QORMf3DGeometricalElementCCP::BoundaryRemove(QORListValQORBaseUnknown_var& boundary,
                                                 const QORListValQORBaseUnknown_var* objects, QORFormat* format) {
  Feature self = GetImpl();
  if (IsReferencePlane(self)) {
    boundary.RemoveValue(self);
    return 0;
  }
  QORISlaveGeometry_var output = self;
  if (Feature master = output ? output->IsSlaveTo() : nullptr) {
    boundary.AppendOnce(master);
    return 1;
  }
  int removed = QORMfCCP::BoundaryRemove(boundary, objects, format);
  QORIMechanicalImport_var import = self;
  if (import && import->IsImported()) {
    Feature holder = HolderThatGoes(self);
    if (!holder) return 1;
    boundary.RemoveValue(self);
    return AskInstead(holder, boundary, objects, format);
  }
  QORIGeometricalElement_var element = self;
  if (!element) return removed;
  for (const Feature& selection : element->GetBRepFeatures(nullptr))  // constraints on it have nothing to hold any more
    if (QORICst_var constraint = selection->GetFather(); constraint && !boundary.Locate(constraint))
      boundary.Append(constraint);
  return removed;
}
