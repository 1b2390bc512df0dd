// What a part knows of itself: its bodies, current feature, reference planes and properties.

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtSolidManagement.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/shapes/Activity.h"
#include "features/QORIDescendants.h"
#include "features/QORIDocRoots.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "products/QORIProduct.h"
#include "scripting/ExecutionLog.h"
#include "scripting/dispatch.h"
#include "system/catalogs.h"
#include "system/events.h"

class QORMfPartManage : public qor::Answers<qor::Object, QORIPrtPart, QORIPrtManagement, QORIPrtSolidManagement> {
  QOR_CLASS(QORMfPartManage, QORBaseUnknown)
  QORBody_var GetMainToolBody() override;

  QORISpecObject_var GetCurrentFeature() override { return Get(&Keys::GetKeyMechanicalPartCurrentFeature); }

  QORIBasicTool_var GetMainTool() override { return Get(&Keys::GetKeyMechanicalPartMainTool); }

  QORIBasicTool_var GetCurrentTool() override;
  QORListValQORISpecObject_var GetReferencePlanes() override;
  QORISpecObject_var GetMainToolResult() override;
  QORISpecObject_var GetRootProduct() override;
  QORListValQORISpecObject_var ListTools() override;
  QORListValQORISpecObject_var ListImports() override;
  QORListValQORISpecObject_var ListGeometricalElements() override;

  QORISpecObject_var GetDefaultValuesObject() override { return Get(&Keys::GetKeyMechanicalPart_DefaultValuesObject); }

  QORISpecObject_var GetPartProperties() override { return Get(&Keys::GetKeyMechanicalPart_PartProperties); }

  QORISpecObject_var GetBodyForExternalReferences() override {
    return Get(&Keys::GetKeyMechanicalPartBodyForExternalReferences);
  }

  void SetCurrentFeature(const QORISpecObject_var& feature) override;
  void SetMainTool(const QORIBasicTool_var& tool) override;

  void SetCurrentTool(const QORIBasicTool_var& tool) override { SetCurrentFeature(tool); }

  int SetBodyForExternalReferences(const QORISpecObject_var& body) override;

  QORISpecAttribute_var GetResultAttribute() override;

 private:
  using Keys = QORKeySetMechMod;
  using Key = QORISpecAttrKey* (*)(QORISpecAttrAccess*);

  QORISpecObject_var Get(Key key) const {
    QORISpecAttrAccess_var part = GetImpl();
    return part->GetSpecObject(key(part));
  }

  void Set(Key key, const QORBaseUnknown_var& feature) {
    QORISpecAttrAccess_var part = GetImpl();
    part->SetSpecObject(key(part), feature);
  }

  QORListValQORISpecObject_var ListChildren(const char* interfaceName) const {
    return qor::ChildrenOf(GetImpl(), interfaceName);
  }

  void MeasureMainTool();

  QORISpecObject_var rootProduct;  // once it was found
};
QOR_REGISTER(QORMfPartManage, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS(QORMfPartManage, QORIPrtPart)
QOR_ANSWERS(QORMfPartManage, QORIPrtManagement)
QOR_ANSWERS(QORMfPartManage, QORIPrtSolidManagement)

// --- Bodies and their results ---

QORIBasicTool_var QORMfPartManage::GetCurrentTool() {
  QORISpecObject_var current = GetCurrentFeature();
  QORIBasicTool_var tool = current;
  return tool || !current ? tool : QORIBasicTool_var(current->GetFather());
}

QORISpecObject_var QORMfPartManage::GetMainToolResult() {
  QORIPrtSolidManagement_var tool = GetMainTool();
  QORISpecAttribute_var result = tool ? tool->GetResultAttribute() : nullptr;
  return result ? result->GetSpecObject() : nullptr;
}

QORBody_var QORMfPartManage::GetMainToolBody() {
  QORISpecObject_var result = GetMainToolResult();
  return qor::ResultsOf(result, QORBody::ClassName()).First();
}

QORISpecAttribute_var QORMfPartManage::GetResultAttribute() {
  QORISpecObject_var current = GetCurrentFeature();
  if (!current) return nullptr;
  QORIPrtSolidManagement_var body = current;
  if (!QORIMechanicalTool_var(current)) {
    QORListValQORISpecAttribute_var holders = qor::LinksTo(current, QORISpecObject::ClassName(), MaFtrList);
    body = holders.Size() ? holders[1]->GetOwner() : nullptr;
  }
  return body && !(body == GetImpl()) ? body->GetResultAttribute() : nullptr;  // the part would ask itself for ever
}

// Bodies that a boolean operation took in belong to that operation.
QORListValQORISpecObject_var QORMfPartManage::ListTools() {
  QORListValQORISpecObject_var tools;
  for (const QORISpecObject_var& tool : ListChildren(QORIMechanicalTool::ClassName()))
    if (!QORIMechanicalTool_var(tool)->GetBooleanOperation()) tools.Append(tool);
  return tools;
}

QORListValQORISpecObject_var QORMfPartManage::ListImports() {
  return qor::DescendantsOf(GetImpl(), QORIMechanicalImport::ClassName());
}

// Only what has names for its faces, edges and vertices.
QORListValQORISpecObject_var QORMfPartManage::ListGeometricalElements() {
  QORListValQORISpecObject_var candidates = ListChildren(QORIGeometricalElement::ClassName()), elements;
  for (const QORISpecObject_var& tool : ListTools())
    if (QORIShapeFeatureBody_var last = QORIMechanicalTool_var(tool)->GetLastShapeFeature())
      candidates.Append(last->GetResultOUT());
  for (const QORISpecObject_var& candidate : candidates) {
    QORIGeometricalElement_var element = candidate;
    if (element && element->GetScope()) elements.Append(candidate);
  }
  return elements;
}

// --- Around the part ---

QORListValQORISpecObject_var QORMfPartManage::GetReferencePlanes() {
  QORISpecAttrAccess_var part = GetImpl();
  QORISpecAttrKey* key = Keys::GetKeyMechanicalPart_ReferencePlanes(part);
  QORListValQORISpecObject_var planes;
  for (int i = 1; i <= part->Size(key); ++i) planes.Append(part->GetSpecObject(key, i));
  return planes;
}

QORISpecObject_var QORMfPartManage::GetRootProduct() {
  if (rootProduct) return rootProduct;
  QORListValQORBaseUnknown_var roots = qor::RootsOf(QORDocument::Of(GetImpl()));
  if (!roots.Size()) return nullptr;
  QORIProperty_var properties = roots[1];
  if (QORIProduct_var(roots[1]) && properties && properties->is_property_defined("FromQORPart")) rootProduct = roots[1];
  return rootProduct;
}

// --- Changes ---

void QORMfPartManage::SetCurrentFeature(const QORISpecObject_var& feature) {
  if (!feature) return;
  if (!features::Journal::Get().IsPaused())
    GetDefaultCallbackManager(GetImpl())->DispatchCallbacks(BeforeCurrentFeatureChange);
  QORISpecObject_var old = GetCurrentFeature();
  Set(&Keys::GetKeyMechanicalPartCurrentFeature, feature);
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->NotifyChange(old, feature);
}

// The main body bears the name that it gets whenever the document opens, also when the one before was deleted. That one
// goes by its own again.
static void PassName(const QORISpecObject_var& old, const QORISpecObject_var& main) {
  QORUnicodeString name = QORMsgCatalog::BuildMessage("MechModNLS", "PartBody");
  if (old == main || name.IsEmpty()) return;
  if (old && old->GetDisplayName() == name) old->SetDisplayName("");
  main->SetDisplayName(name);
  for (const QORIRedrawEvent_var body : {old, main})
    if (body) body->Redraw();
}

void QORMfPartManage::SetMainTool(const QORIBasicTool_var& tool) {
  if (!tool) return;
  ZALVOPart_var script = qor::ExecutionLog::Hears(tool) ? GetImpl() : nullptr;
  if (script && qor::Call(script, "put_MainBody", {static_cast<QORBaseUnknown*>(tool)}) >= 0) return;
  QORIMechanicalTool_var old = GetMainTool(), main = tool;
  PassName(GetMainTool(), tool);
  Set(&Keys::GetKeyMechanicalPartMainTool, tool);
  MeasureMainTool();
  for (const QORIMechanicalTool_var& body : {old, main}) {
    if (auto* record = body ? dynamic_cast<features::Feature*>(body->GetImpl()) : nullptr)
      features::Journal::Get().Record(*record, [](features::Feature&) {});  // undo and redo change its name, too
    if (QORISpecObject_var first = body ? body->GetFirstShapeFeature() : nullptr) {
      AdaptActivity(first);
      first->MarkForRebuild();
    }
  }
}

// The properties are those of the main body, whichever it is. A geometrical set gives out no solid.
void QORMfPartManage::MeasureMainTool() {
  QORISpecObject_var properties = GetPartProperties(), tool = GetMainTool();
  QORISpecAttribute_var input = properties ? properties->GetAttribute(MaResultIN) : nullptr;
  if (!input) return;
  if (QORISpecAttribute_var result = tool->GetAttribute(MaResultOUT))
    input->Refer(result);
  else
    input->ClearValue();
}

int QORMfPartManage::SetBodyForExternalReferences(const QORISpecObject_var& body) {
  if (GetBodyForExternalReferences())
    qor::Raise(new QORMfErrInternalError("Body for External References already exist "));
  Set(&Keys::GetKeyMechanicalPartBodyForExternalReferences, body);
  return 0;
}
