#include "PartKernel/import/links/QORMfInputExt.h"

#include <memory>
#include <utility>

#include "PartFacets/interfaces/QORIMmGeneralSettings.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/import/links/QORMf3DGeometricalImport.h"
#include "PartKernel/import/links/import_trace.h"
#include "PartKernel/import/links/references.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORSpecRoot.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"
#include "features/update/Update.h"
#include "products/QORIConnector.h"
#include "products/QORIPrdContextInput.h"
#include "products/QORIProduct.h"
#include "system/errors.h"

QOR_REGISTER(QORMfInputExt, DataExtension, "RidadudovaZavuzaz", "MfInput")
QOR_ANSWERS(QORMfInputExt, QORISpecObject)
QOR_ANSWERS(QORMfInputExt, LifeCycleObject)
QOR_ANSWERS(QORMfInputExt, QORIMfInput)

QOR_IMPORT_TRACE(linkTrace);

// --- What it belongs to ---

QORMf3DGeometricalImport* QORMfInputExt::Import() const {
  std::unique_ptr<QORListValQORISpecAttribute_var> holders(
      InverseAttrLink(QORIMechanicalImport::ClassName(), MaExternalSpecification));
  return holders->Size() ? QORMf3DGeometricalImport::Of((*holders)[1]->GetOwner()) : nullptr;
}

QORISpecObject_var QORMfInputExt::Part() const {
  std::unique_ptr<QORListValQORISpecAttribute_var> holders(
      InverseAttrLink(QORIPrtPart::ClassName(), MaPrtAssemblyContext));
  if (holders->Size()) return (*holders)[1]->GetOwner();
  return qor::PartIn(GetFeatContainer());
}

QORISpecObject_var QORMfInputExt::GetSelectedFeatureInSourceProduct() const {
  return MasterOr(FeatureBehindLink(GetImpl()));
}

// --- What it watches ---

bool QORMfInputExt::HasStamp() const { return bool(GetAttribute(RefUpdateStamp)); }

void QORMfInputExt::Watch(Watched& watched, const QORISpecObject_var& feature) {
  if (watched == feature) return;
  if (watched) {
    QORSpecRemoveINExternal(GetImpl(), watched);
    RemoveINObject(watched);
  }
  watched = feature;
  if (feature && HasStamp())
    QORSpecAddINExternal(GetImpl(), feature);
  else if (feature)
    AddINObject(feature);
}

void QORMfInputExt::BeginToWatch() {
  if (std::exchange(isWatching, true)) return;
  AddCallback(this, GetImpl(), QORSpecRoot::UpdateEvent, &QORMfInputExt::RedrawImport);
}

int QORMfInputExt::IsUpToDate(QORIDomain_var) {
  BeginToWatch();
  if (wasStamped != HasStamp()) {  // it was synchronised for the first time since it has stamps
    for (Watched* watched : {&_SelectedFeature, &_ImportedTool}) Watch(*watched, nullptr);
    wasStamped = HasStamp();
  }
  QORISpecObject_var reference = GetSelectedFeatureInSourceProduct();
  if (reference) Watch(_SelectedFeature, reference);
  QORMf3DGeometricalImport* import = Import();
  if (QORISpecObject_var source = import ? import->GetSourceBody() : nullptr) Watch(_ImportedTool, source);
  if (QORISpecObject_var axis = HasStamp() ? AxisOfSketchOf(reference) : nullptr) Watch(sketchAxis, axis);

  // The input of the context is none of the link: it would be updated first, and nobody could tell any more that the
  // source has moved. The connector has the link asked after every change.
  if (QORIPrdContextInput_var(InputOfLink(GetImpl()))) AddINObject(RelayOfLink(GetImpl()));
  QORISpecAttribute_var held = GetAttribute("PrdInput");
  if (held && held->GetQuality() == sp_IN) held->SetQuality(sp_NEUTRAL);
  return features::IsUpToDate(Record(),
                              !import || IsInactive() || import->IsResultSynchronized() || HasFailed(reference));
}

void QORMfInputExt::RedrawImport(const char*, void*, QORNotification*, void*, long) {
  QORMf3DGeometricalImport* import = Import();
  QORIMMNotifier_var notifier = import ? import->GetImpl() : nullptr;
  int redraw = NodeEvent::Redraw;
  if (notifier) notifier->SendEvent(&redraw);
}

// --- Update ---

// What fails is told once: until the reference changes, another try would be in vain.
static constexpr char FailedAt[] = "FailedAt";  // which stamp the reference had then

bool QORMfInputExt::HasFailed(const QORISpecObject_var& reference) const {
  auto failed = Record().properties.find(FailedAt);
  return failed != Record().properties.end() &&
         failed->second == CORBAAny((unsigned long)(StampOfReference(reference)));
}

int QORMfInputExt::IsInactive() const {
  QORIMmGeneralSettings_var settings = QORDocument::Of(GetImpl());
  return !settings || !settings->GetSynchroUpdateMode();
}

int QORMfInputExt::ReactToSynchroMode(int* mode) {
  if (*mode == 1) Activate();
  return 0;
}

int QORMfInputExt::Update(QORIDomain_var domain) {
  if (QORMf3DGeometricalImport* import = Import()) import->FollowSourceBody();
  int result = QORSpecObjectExt::Update(domain);
  QORISpecObject_var input = InputOfLink(GetImpl());
  if (QORIPrdContextInput_var(input)) input->Update(nullptr);
  return result;
}

int QORMfInputExt::Build() {
  QORMf3DGeometricalImport* import = Import();
  if (!import) return 1;
  QORError* error = qor::Guard([&] { import->SynchronizeResult(); });
  CORBAAny stamp((unsigned long)(StampOfReference(GetSelectedFeatureInSourceProduct())));
  Record().SetProperty(FailedAt, error ? std::optional(stamp) : std::nullopt);
  if (!error) return 0;
  QORUnicodeString message = error->GetNLSMessage();
  Flush(error);
  QORISpecObject_var failed = import->GetImpl();
  linkTrace("Failed to synchronize ", failed, " : ", message);
  if (QORIMfSynchroFailureReportMng_var report = Part()) report->AddFailure(failed, message);
  return 0;
}

void QORMfInputExt::SwapReference(const QORISpecObject_var& reference) {
  QORISpecAttrAccess_var values = GetImpl();
  if (QORIPrdContextInput_var context = InputOfLink(values)) {
    QORIConnector_var connector;
    if (!QORILinkableObject_var(reference) || context->GetConnector(connector) != S_OK) return;
    QORIProduct_var product = connector->GiveAssociatedConnectable();
    if (product) context->LinkTo(product->MakeConnector(reference, connector));
    return;
  }
  QORISpecObject_var source = MasterOr(reference);
  if (GetSelectedFeatureInSourceProduct() == source) return;
  linkTrace("Swap the reference to ", reference);
  values->SetSpecObject(QORKeySetMechMod::GetKeyMfInputPrdInput(values), reference);
  Watch(_SelectedFeature, source);
}

// --- Removal ---

// Who hears of the first steps asks the link once more: until they are done, it must not begin to watch anew.
void QORMfInputExt::remove(int closing) {
  if (!closing) {
    LeavePart();
    for (Watched* watched : {&_SelectedFeature, &_ImportedTool, &sketchAxis}) Watch(*watched, nullptr);
  }
  if (std::exchange(isWatching, false)) RemoveSubscriberCallbacks(qor::Unknown(this), GetImpl());
  QORSpecObjectExt::remove(closing);
}

// A context that leads to no other part any more goes, and with its last link the part no longer depends on others.
void QORMfInputExt::LeavePart() {
  QORISpecAttrAccess_var part = Part(), values = GetImpl();
  if (!part) return;
  QORIPrdContextInput_var input = values->GetSpecObject(QORKeySetMechMod::GetKeyMfInputPrdInput(values));
  QORIProduct_var product = input ? QORIPrtPart_var(part)->GetRootProduct() : nullptr;
  int context = ContextOfInput(product, input);
  if (context) product->RemoveContextInput(input, context);

  QORISpecAttrKey* links = QORKeySetMechMod::GetKeyMechanicalPartExternalPartInputs(part);
  part->RemoveValue(links, GetImpl());
  if (!part->Size(links)) {
    part->Unset(links);
    QORIProperty_var(part)->delete_property("ContextualPart");
  }
  if (context && !product->ListContextInputs(context).Size()) product->DropContext(context);
}
