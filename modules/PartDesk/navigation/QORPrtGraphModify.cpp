#include "PartDesk/navigation/QORPrtGraphModify.h"

#include <memory>

#include "PartDesk/navigation/QORPartEditorSettings.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMfImport.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "PartVerbs/interfaces/QORIIcon.h"
#include "PartVerbs/interfaces/QORIVisuGraph.h"
#include "commands/headers/IdleQuestion.h"
#include "products/QORIProduct.h"
#include "tree/QORINavigateObjectModify.h"
#include "tree/QORNavigBox.h"
#include "tree/QORPoolPathElement.h"

QOR_REGISTER(QORPrtGraphModify, Implementation, "RidadudovaZavuzazUI", "QORNull")

QORPrtGraphModify::QORPrtGraphModify() {
  std::string type = GetImpl() ? GetImpl()->IsA() : "";
  if (!type.ends_with("_node")) return;
  icon = "I_" + type.substr(0, type.size() - 5);
  graphTrace("QORPrtGraphModify : ", icon);
}

void QORPrtGraphModify::GetLook(QORNavigInstance* instance, QORUnicodeString& iconName, QORUnicodeString& maskName,
                                int& currentFlag) {
  QORBaseUnknown_var object = instance->GetReference();
  if (iconName == "") iconName = icon;
  if (qor::IsInactive(object)) maskName = "I_MaskInactive";
  QORISpecObject_var current = QORMMUIServices(object).CurrentFeature();
  if (current && current == object)
    currentFlag = 1;
  else if (currentFlag == -1)
    currentFlag = 0;
  if (maskName == "")
    if (QORIUpdateError_var errors = object; errors && errors->TestExistingUpdateError()) maskName = "I_MaskUnresolved";
}

void QORPrtGraphModify::UpdateElem(QORNavigInstance* instance) {
  QORBaseUnknown_var object = instance->GetReference();
  QORIGraphNode_var node = instance;
  QORISpecObject_var feature = object;
  graphTrace("QORPrtGraphModify::UpdateElem ", feature);
  node->SetEmphasis(0);

  QORUnicodeString iconName, maskName;
  int current = -1;
  QORIVisuGraph_var look = object;
  if (QORMmuLevelManager::JWR4() && look && feature && feature->GetType() == "Solid") {
    look->GetIconName(iconName);
    look->GetMaskName(maskName);
    look->IsCurrentFeature(current);
  } else {
    GetLook(instance, iconName, maskName, current);
  }
  ShowLook(*node.operator->(), iconName, maskName, std::max(current, 0));
  instance->GetController()->SetDepth(Collapses(object) ? 0 : -1);
}

void QORPrtGraphModify::ShowLook(QORIGraphNode& node, const QORUnicodeString& iconName,
                                 const QORUnicodeString& maskName, int current) {
  if (node.GetPixmap() == "" || iconName != icon) node.SetPixmap(iconName);
  if (maskName != mask) {
    node.RemoveMasks();
    QORUnicodeString known = maskName == "" ? maskName : QORGraphNode::isPixmapNameValid(maskName);
    if (known != "") node.AddMask(known);
  }
  icon = iconName;
  mask = maskName;
  if (node.GetCurrent() != current) node.SetCurrent(current);
}

// A shape's sketch is folded away the first time that the shape is shown.
bool QORPrtGraphModify::Collapses(const QORBaseUnknown_var& object) {
  if (collapsedOnce || QORPartEditorSettings::ReadMode() == QORPartEditorSettings::Historical) return false;
  if (!QORIShapeFeatureBody_var(object) || QORIPrtBooleanOperation_var(object)) return false;
  if (QORMMTreeViewSettings::GetTreeViewSettings()->GetCollapseSketch() != 1) return false;
  collapsedOnce = 1;
  return true;
}

class QORMechFeatNavigModify : public QORPrtGraphModify {
  QOR_CLASS(QORMechFeatNavigModify, QORPrtGraphModify)

  void GetLook(QORNavigInstance* instance, QORUnicodeString& iconName, QORUnicodeString& maskName,
               int& currentFlag) override {
    if (QORIIcon_var named = instance->GetReference()) named->GetIconName(iconName);
    QORPrtGraphModify::GetLook(instance, iconName, maskName, currentFlag);
  }

  // The icon of an import tells whether it is in line with its source, which may change or go in another document.
  void UpdateElem(QORNavigInstance* instance) override {
    QORPrtGraphModify::UpdateElem(instance);
    if (QORIMechanicalImport_var(instance->GetReference()) && !source)
      source = std::make_unique<qor::IdleQuestion>([this] { Update(); });
  }

 private:
  std::unique_ptr<qor::IdleQuestion> source;
};
QOR_REGISTER(QORMechFeatNavigModify, DataExtension, "RidadudovaZavuzazUI", "MechanicalFeature_node")
QOR_ANSWERS(QORMechFeatNavigModify, QORINavigModify)

// A constraint between components stays behind when one of them is deleted, and waits for an update when one of them
// changes.
class QORAsmCstNavigModify : public QORPrtGraphModify {
  QOR_CLASS(QORAsmCstNavigModify, QORPrtGraphModify)

  void GetLook(QORNavigInstance* instance, QORUnicodeString& iconName, QORUnicodeString& maskName,
               int& currentFlag) override {
    QORPrtGraphModify::GetLook(instance, iconName, maskName, currentFlag);
    QORICst_var constraint = instance->GetReference();
    if (maskName == "" && constraint) maskName = MaskOf(*constraint.Get());
  }

 private:
  static const char* MaskOf(const QORICst& constraint) {
    const QORCstStatus status = constraint.ReadStatus();
    if (status == CstStatus_False_Broken) return "I_MaskUnresolved";
    return status == CstStatus_True || constraint.GetCstMode() != QORCstVal_Mode_Constrained ? "" : "I_MaskToUpdate";
  }
};
QOR_REGISTER(QORAsmCstNavigModify, DataExtension, "RidadudovaZavuzazUI", "ConstraintASM_node")
QOR_ANSWERS(QORAsmCstNavigModify, QORINavigModify)

// The part bears the name of its product, and stands out while it is worked in within an assembly.
class QORMechPartNavigModify : public QORPrtGraphModify {
  QOR_CLASS(QORMechPartNavigModify, QORPrtGraphModify)

  void GetLook(QORNavigInstance* instance, QORUnicodeString& iconName, QORUnicodeString& maskName,
               int& currentFlag) override {
    QORBaseUnknown_var object = instance->GetReference();
    maskName = "";
    currentFlag = 0;
    if (QORIIcon_var named = object) named->GetIconName(iconName);
    QORNavigBox* tree = instance->GetController()->GetBox();
    if (tree && tree->GetWorkInAssembly().FindElement(object)) {
      QORIGraphNode_var node = instance;
      node->SetEmphasis(1);
      node->SetColor(QORNavigBox::ColorOfWork);
    }
    if (QORISpecObject_var part = object; part && !part->IsUpToDate(nullptr)) maskName = "I_MaskToUpdate";
  }

  void UpdateElem(QORNavigInstance* instance) override {
    QORPrtGraphModify::UpdateElem(instance);
    QORIPrtPart_var part = instance->GetReference();
    QORIProduct_var product = part ? part->GetRootProduct() : QORISpecObject_var();
    if (product) QORIGraphNode_var(instance)->SetIdentificators({product->GetIdentifierText()});
  }
};
QOR_REGISTER(QORMechPartNavigModify, DataExtension, "RidadudovaZavuzazUI", "MechanicalPart_node")
QOR_ANSWERS(QORMechPartNavigModify, QORINavigModify)

static void ShowPlainIcon(QORNavigInstance* instance) {
  QORIGraphNode_var node = instance;
  node->SetEmphasis(0);
  QORUnicodeString iconName;
  if (QORIIcon_var named = instance->GetReference()) named->GetIconName(iconName);
  node->SetPixmap(iconName);
}

class QORPartNavigateVirtualNode : public QORNodeExtension {
  QOR_CLASS(QORPartNavigateVirtualNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance* instance) override { ShowPlainIcon(instance); }
};
QOR_REGISTER(QORPartNavigateVirtualNode, DataExtension, "RidadudovaZavuzazUI", "QORPartNavigateVirtual_node")
QOR_ANSWERS(QORPartNavigateVirtualNode, QORINavigModify)

class VirtualNodeNode : public QORNodeExtension {
  QOR_CLASS(VirtualNodeNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance* instance) override {
    ShowPlainIcon(instance);
    instance->GetController()->SetDepth(0);
  }
};
QOR_REGISTER(VirtualNodeNode, DataExtension, "RidadudovaZavuzazUI", "VirtualNode_node")
QOR_ANSWERS(VirtualNodeNode, QORINavigModify)

// What is gathered under a virtual node can be picked when its place leads through a father.
class QORPartNavigateModifyVirtual : public qor::Answers<qor::Object, QORINavigateObjectModify> {
  QOR_CLASS(QORPartNavigateModifyVirtual, QORBaseUnknown)

  QORPathElement* DecodeSentCommand(int& flag) override {
    QORPathElement* place = QORPoolPathElement::GetCurrent();
    flag = place && place->Size() > 1;
    return nullptr;
  }
};
QOR_REGISTER(QORPartNavigateModifyVirtual, DataExtension, "RidadudovaZavuzazUI", "VirtualNode")
QOR_ANSWERS(QORPartNavigateModifyVirtual, QORINavigateObjectModify)

// The look of a feature in the graph of parents and children.
class QORMechFeatVisuGraph : public qor::Answers<qor::Object, QORIVisuGraph> {
  QOR_CLASS(QORMechFeatVisuGraph, QORBaseUnknown)

  HRESULT GetIconName(QORUnicodeString& iconName) override {
    QORIIcon_var named = GetImpl();
    return named ? named->GetIconName(iconName) : E_FAIL;
  }

  HRESULT GetMaskName(QORUnicodeString& maskName) override {
    QORIMechanicalImport_var import = GetImpl();
    if (QORIUpdateError_var errors = GetImpl(); errors && errors->TestExistingUpdateError())
      maskName = "I_MaskUnresolved";
    else if (import)
      maskName = MaskOfImport(import);
    else if (QORISpecObject_var(GetImpl())->GetType() == "Solid")
      maskName = "I_MaskIsolated";
    else if (qor::IsInactive(GetImpl()))
      maskName = "I_MaskInactive";
    return S_OK;
  }

  HRESULT IsUpToDate(int& flag) override {
    flag = QORISpecObject_var(GetImpl())->IsUpToDate(nullptr) != 0;
    return S_OK;
  }

  HRESULT IsCurrentFeature(int& flag) override {
    QORIPrtPart_var part = QORMMUIServices(GetImpl()).Part();
    flag = part && part->GetCurrentFeature() == GetImpl();
    return S_FALSE;
  }

  HRESULT GetGraphProperty(const QORUnicodeString&, QORUnicodeString&) override { return E_NOTIMPL; }

  HRESULT SetGraphProperty(const QORUnicodeString&, const QORUnicodeString&) override { return E_NOTIMPL; }

 private:
  const char* MaskOfImport(const QORIMechanicalImport_var& import) const {
    char published = 0;
    if (QORIMfImport_var reference = GetImpl()) reference->IsReferencePublished(&published);
    bool isSynchronized = import->IsResultSynchronized() != 0;
    if (published) return isSynchronized ? "I_MaskPublishedOK" : "I_MaskPublishedKO";
    return isSynchronized ? "I_MaskMMLOK" : "I_MaskMMLKO";
  }
};
QOR_REGISTER(QORMechFeatVisuGraph, CodeExtension, "RidadudovaZavuzazUI", "MechanicalFeature")
QOR_ANSWERS(QORMechFeatVisuGraph, QORIVisuGraph)
