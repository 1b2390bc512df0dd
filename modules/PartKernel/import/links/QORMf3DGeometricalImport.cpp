#include "PartKernel/import/links/QORMf3DGeometricalImport.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/elements/QORMfGeometricalElement.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/import/factory/QORIMfBodyFactory.h"
#include "PartKernel/import/links/copied_faces.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfInput.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/shapes/result_solid.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/startups.h"
#include "features/stored_values.h"
#include "geometry/QORINewDuplicate.h"
#include "products/QORIConnector.h"
#include "products/QORIMovable.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"

QOR_IMPORT_TRACE(importTrace);

using Feature = QORISpecObject_var;

// An element answers as an import only while it has a link.
static int HasLink(QORBaseUnknown* element) {
  QORISpecAttrAccess_var values = element;
  QORISpecAttrKey* link =
      values ? QORKeySetMechMod::GetKeyGeometricalElement3DFromExternalSpecification(values) : nullptr;
  return link && values->TestAttributeValue(link);
}

extern "C" int QORMf3DGeometricalImportPreCond(QORBaseUnknown* element, const GUID* wanted) {
  return (*wanted == QORIMechanicalImport::ClassId() || *wanted == QORIMfImport::ClassId()) && HasLink(element);
}

extern "C" int QORMfShapeDependentPreCond(QORBaseUnknown* element, const GUID* wanted) {
  return *wanted == QORIShapeDependent::ClassId() && HasLink(element);
}

QOR_REGISTER(QORMf3DGeometricalImport, DataExtension, "RidadudovaZavuzaz", "GeometricalElement3D")
QOR_ANSWERS_IF(QORMf3DGeometricalImport, QORIMechanicalImport, QORMf3DGeometricalImportPreCond)
QOR_ANSWERS_IF(QORMf3DGeometricalImport, QORIMfImport, QORMf3DGeometricalImportPreCond)
QOR_ANSWERS_IF(QORMf3DGeometricalImport, QORIShapeDependent, QORMfShapeDependentPreCond)

QORMf3DGeometricalImport* QORMf3DGeometricalImport::Of(const QORBaseUnknown_var& import) {
  return dynamic_cast<QORMf3DGeometricalImport*>(QORIMechanicalImport_var(import).Get());
}

// --- Where it comes from ---

Feature QORMf3DGeometricalImport::Link() const {
  QORISpecAttrAccess_var values = GetImpl();
  return values->GetSpecObject(QORKeySetMechMod::GetKeyGeometricalElement3DFromExternalSpecification(values));
}

Feature QORMf3DGeometricalImport::Input() const { return InputOfLink(Link()); }

int QORMf3DGeometricalImport::IsContextualImport() const { return bool(QORIPrdContextInput_var(Input())); }

QORBaseUnknown_var QORMf3DGeometricalImport::GetRelayFeature() {
  Feature link = Link();
  importTrace(
      "The link of ", Self(), [&] { return link && link->IsUpToDate(nullptr) ? " is" : " is not"; }, " up to date");
  return RelayOfLink(link);
}

Feature QORMf3DGeometricalImport::GetDirectlyImportedFrom() {
  Feature source = FeatureBehindLink(Link());
  importTrace(" -> Directly Imported From :", source);
  return source;
}

Feature QORMf3DGeometricalImport::GetSelectedFeatureInSourceProduct() {
  Feature selected = FeatureBehindLink(Link());
  if (!selected) importTrace(" !!! pas de feature selectionne ");
  return selected;
}

static QORIPrtPart_var PartOf(const QORIMechanicalFeature_var& feature) {
  return feature ? feature->GetPart() : nullptr;
}

Feature QORMf3DGeometricalImport::GetProductInWork() {
  constexpr int First = 1;  // for imports from outside of an assembly
  QORIPrtPart_var part = PartOf(Self());
  QORIProduct_var product = part ? part->GetRootProduct() : nullptr;
  return product ? product->ContextInstance(std::max(First, ContextOfInput(product, Input()))) : nullptr;
}

Feature QORMf3DGeometricalImport::GetSourceProduct() {
  QORIMechanicalImport_var import = GetImpl();
  if (!import) qor::Raise(new QORMfErrInternalError("No Link with another QORPart"));
  QORIConnector_var relay = import->GetRelayFeature();
  return relay ? relay->GiveAssociatedConnectable() : nullptr;
}

Feature QORMf3DGeometricalImport::GetLinkedTool() const {
  QORListValQORISpecAttribute_var lists = qor::LinksTo(Self(), QORIMechanicalExport::ClassName(), MaListOfImports);
  return lists.Size() ? lists[1]->GetOwner() : nullptr;
}

Feature QORMf3DGeometricalImport::GetImportedFrom() {
  Feature tool = GetLinkedTool();
  return tool ? tool->GetReference() : Link();
}

// A source that cannot be reached at present is one all the same.
int QORMf3DGeometricalImport::IsImported() {
  importTrace(" -> IsImported pour le feature > Feature Name :  ", Self());
  Feature tool = GetLinkedTool();
  return tool ? tool->GetReference() || !tool->GetSequenceReference().empty() : bool(Link());
}

// The way through an assembly decides. It leads to the same body in another file when the source was saved under
// another name, or the copy went over to another assembly. What is no more there has no source.
Feature QORMf3DGeometricalImport::GetSourceBody() {
  Feature tool = GetLinkedTool(), source = tool ? tool->GetReference() : nullptr;
  if (!tool || !IsContextualImport()) return source;
  QORIProduct_var component = GetSourceProduct();
  Feature direct = FeatureBehindLink(Link()), shown = direct || !component ? direct : Feature(component->ReferenceOf());
  QORDocument* document = QORDocument::Of(shown);
  if (!document || document == QORDocument::Of(source)) return source;
  Feature there = features::FindNamesake(tool->GetSequenceReference(), *document);
  return direct && qor::IsWithin(direct, there) ? there : nullptr;
}

// What a body gives at its end; empty for other features, and when all of it is switched off.
static Feature ResultOfBody(const QORIMechanicalTool_var& body) {
  QORIShapeFeatureBody_var last = body ? body->GetLastValidShapeFeature() : nullptr;
  return last && !qor::IsInactive(last) ? last->GetResultOUT() : nullptr;
}

Feature QORMf3DGeometricalImport::GetReferenceForSynchronization(int& swap) {
  swap = 0;
  Feature direct = GetDirectlyImportedFrom();  // first of all: this opens the source
  Feature tool = GetLinkedTool(), source = GetSourceBody();
  if (!tool) return direct;
  if (!QORIMechanicalTool_var(source)) return QORIHSXTool_var(source) ? direct : nullptr;
  Feature result = ResultOfBody(source);
  swap = result && !(result == direct && source == tool->GetReference());
  return result;
}

HRESULT QORMf3DGeometricalImport::IsConstructedFrom(QORBaseUnknown_var& from) {
  Feature tool = GetLinkedTool();
  if (!tool) return S_OK;
  int swap = 0;
  Feature reference = GetReferenceForSynchronization(swap);
  if (reference && !(reference->GetFeatContainer() == Self()->GetFeatContainer())) return E_FAIL;
  from = MasterOr(reference);
  return S_OK;
}

// --- Its name for people ---

QORISpecAttribute_var QORMf3DGeometricalImport::PublishedName() const {
  Feature input = Input();
  QORISpecAttribute_var name = QORIPrdContextInput_var(input) ? input->GetAttribute("_CntrName") : nullptr;
  return name && name->TestValue() ? name : nullptr;
}

HRESULT QORMf3DGeometricalImport::GetNameOfReference(QORUnicodeString& name) {
  if (QORISpecAttribute_var published = PublishedName()) {
    name = published->GetString();
    return S_OK;
  }
  QORIConnector_var relay = IsContextualImport() ? GetRelayFeature() : nullptr;
  QORBaseUnknown_var reference = relay ? relay->GiveReferenceObject() : nullptr;
  if (!reference) return E_FAIL;
  QORIAlias_var picked = QORIBRepAccess_var(reference);
  if (Feature feature = picked ? nullptr : reference)
    name = feature->GetDisplayName();
  else if (picked)
    name = picked->GetAlias();
  return S_OK;
}

HRESULT QORMf3DGeometricalImport::IsReferencePublished(char* published) {
  *published = bool(PublishedName());
  return S_OK;
}

// --- Whether it is synchronised ---

// A question changes nothing: trees and dumps ask at any time, where no undo would lead the link back.
int QORMf3DGeometricalImport::IsResultSynchronized() {
  int swap = 0;
  Feature reference = GetReferenceForSynchronization(swap), link = Link();
  if (!link || swap) return 0;
  QORISpecAttribute_var stamp = link->GetAttribute(RefUpdateStamp);
  int isSynchronized =
      stamp ? stamp->GetInteger() == StampOfReference(reference) : IsResultSynchronizedByTimeStamps(reference);
  Feature input = isSynchronized ? Input() : nullptr;
  return isSynchronized && !(QORIPrdContextInput_var(input) && !input->IsUpToDate(nullptr));
}

// For imports that were stored before references had stamps. The link was built when the import was last synchronised.
int QORMf3DGeometricalImport::IsResultSynchronizedByTimeStamps(const QORISpecObject_var& reference) const {
  if (!reference) return 1;
  Feature self = Self(), link = Link(), master = MasterOr(reference);
  bool isOutput = bool(QORISlaveGeometry_var(reference));
  if (isOutput && !master->IsUpToDate(nullptr)) return 0;
  if (master->IsOlderThan(self)) return 1;
  return master->IsUpToDate(nullptr) && link && master->IsOlderThan(link);
}

// --- How it is synchronised ---

void QORMf3DGeometricalImport::FollowSourceBody() {
  Feature tool = GetLinkedTool(), source = GetSourceBody();
  if (source && !(source == tool->GetReference())) QORSpecChangeReference(tool, source);
  int swap = 0;
  Feature reference = GetReferenceForSynchronization(swap);
  if (QORIMfInput_var link = swap ? Link() : nullptr) link->SwapReference(reference);
}

void QORMf3DGeometricalImport::SynchronizeResult() {
  QORIMechanicalImport_var import = GetImpl();
  if (!import || import->IsResultSynchronized()) return;
  importTrace("Synchronize ", Self());
  FollowSourceBody();
  if (IsContextualImport())
    SynchronizeContextualImport();
  else
    SynchronizeSimpleImport();
  RecordStampOfReference(Link(), GetSelectedFeatureInSourceProduct());
  Feature input = Input();
  if (QORIPrdContextInput_var(input) && !input->IsUpToDate(nullptr)) input->Update(nullptr);
  PropagateModification();
  int redraw = NodeEvent::Redraw;
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->SendEvent(&redraw);
}

void QORMf3DGeometricalImport::SynchronizeSimpleImport() {
  Feature tool = GetLinkedTool(), reference = GetDirectlyImportedFrom(), source = tool ? tool->GetReference() : nullptr;
  if (QORIMechanicalTool_var(source)) reference = ResultOfBody(source);
  if (!reference || (tool && !source)) RefuseMissingReference();
  CopyResultOf(reference, ReadPositioningMatrix());
  Self()->Synchronize(nullptr);
}

QORMathTransformation QORMf3DGeometricalImport::ReadPositioningMatrix() const {
  return qor::ReadTransformation(Self()->GetAttribute("PositioningMatrix"));
}

void QORMf3DGeometricalImport::CopyResultOf(const QORISpecObject_var& reference, const QORMathTransformation& move) {
  QORIGeometricalElement_var self = GetImpl(), original = reference;
  if (!original || !original->GetBodyResult()) return self->CopyGeometryResultOf(reference, move);
  ClearResult(GetImpl());  // what was selected on it is no more
  self->CopyBodyResultOf(reference, move, NamingWithLocation);
  GetSolidCopied()(Self(), reference, move);
}

// The import stays behind until there is a source again.
void QORMf3DGeometricalImport::RefuseMissingReference() {
  qor::Raise(new QORMfErrSynchroMissingReference("", Self()->GetDisplayName()));
}

// The input also knows the place where the component is gone as which the part was edited.
QORMathTransformation QORMf3DGeometricalImport::PlaceOfSource() {
  QORIMovable_var source = GetSourceProduct(), inWork = GetProductInWork();
  int status = 0;
  if (source && inWork) return source->PlaceIn(inWork, status, 1);
  Feature input = Input();
  if (!input) return {};
  input->Update(nullptr);
  return qor::ReadTransformation(input->GetAttribute("Place"));
}

void QORMf3DGeometricalImport::SynchronizeContextualImport() {
  QORIConnector_var relay = GetRelayFeature();
  if (!relay) RefuseMissingReference();
  QORMathTransformation place = PlaceOfSource(), identity;
  QORIMfBodyFactory_var factory = Self()->GetFeatContainer();
  QORListValQORBaseUnknown_var picked = relay->Evaluate(QORIBRepAccess::ClassName(), &identity);
  if (picked.Size()) {
    QORBody_var copy = factory->CreateBodyFromSubElement(picked[1], place);
    GetFaceCopied()(Self(), picked[1], place);
    return ShowBody(copy);
  }

  QORBaseUnknown_var object = relay->GiveReferenceObject();
  if (!object) RefuseMissingReference();
  Feature reference = object;
  if (!reference) return ShowBody(factory->CreateBodyFromGeometry(QORGeometry_var(object), place));
  QORIUpdateError_var errors = reference;
  if (!errors || !errors->TestExistingUpdateError()) return CopyResultOf(reference, place);

  QORIPrtPart_var part = PartOf(reference);
  Feature product = part ? part->GetRootProduct() : nullptr;
  QORUnicodeString name = (product ? product->GetName() : QORUnicodeString()) + reference->GetDisplayName();
  qor::Raise(new QORMfErrSynchroNonUpdatableReference("", name, Self()->GetDisplayName()));
}

void QORMf3DGeometricalImport::ShowBody(const QORBody_var& body) {
  QORIGeometricalElement_var element = GetImpl();
  QORListValQORBaseUnknown_var results{body};
  QORMfGeometricalElement::FormerResults former(element->GetScope());
  element->DeleteScope();
  element->CreateScopeAndNodes(&results);
  former.RemoveUnused();
}

// Whoever uses the import is built again, also through attributes that follow those which hold it. The import itself is
// as it should be.
void QORMf3DGeometricalImport::PropagateModification() {
  Self()->MarkForRebuild();
  Self()->SetUpToDate(1);
}

// --- The end of the link ---

HRESULT QORMf3DGeometricalImport::BreakLink() {
  LeaveLinkedTool();
  Feature link = Link();
  if (!link) return S_OK;
  importTrace(" Break Link de l import :", Self());
  Self()->Remove(link);
  LeaveExternalReferences();
  int redraw = NodeEvent::Redraw;
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->SendEvent(&redraw);
  return S_OK;
}

// A body without imports is no longer a copy of its source.
void QORMf3DGeometricalImport::LeaveLinkedTool() {
  Feature tool = GetLinkedTool();
  QORISpecAttrAccess_var values = tool;
  if (!values) return;
  importTrace("*** WARNING *** ", Self(), " was pasted as result with link in ", tool);
  QORISpecAttrKey_var imports = values->GetKey(MaListOfImports);
  values->RemoveValue(imports, GetImpl());
  if (values->Size(imports)) return;
  tool->RemoveAttribute(tool->GetAttribute(MaListOfImports));
  QORSpecChangeReference(tool, nullptr);
}

// From the body for external references to where people work, or to a geometrical set of its own.
void QORMf3DGeometricalImport::LeaveExternalReferences() {
  QORIPrtPart_var part = PartOf(Self());
  Feature externals = part ? part->GetBodyForExternalReferences() : nullptr;
  if (!externals || !(Self()->GetFather() == externals)) return;
  Feature destination = part->GetCurrentTool();
  if (!destination || destination == externals || QORIMechanicalTool_var(destination)) {
    QORIMechanicalRootFactory_var factory = Self()->GetFeatContainer();
    destination = factory->InsertHSXTool("", part->GetMainTool(), 0);
  }
  QORIMechanicalFeature_var(Self())->ChangeMechanicalFather(destination);
  if (QORIDescendants_var(externals)->GetNumberOfChildren()) return;
  if (Feature father = externals->GetFather()) father->Remove(externals);
}
