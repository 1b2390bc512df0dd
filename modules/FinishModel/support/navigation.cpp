// What trees show of materials: under a part its positioned material stands for itself, and below that the material
// that it links to, with the icon of the material. A material that cannot be reached has a stand-in, "LostMaterial".
#include <memory>

#include "FinishModel/shared/model.h"
#include "FinishModel/shared/trace.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORIFeatureFactory.h"
#include "knowledge/outside/QORIMaterialFeature.h"
#include "knowledge/outside/QORIPositionedMaterial.h"
#include "scene/images/QORPixelImage.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORINavigateObjectModify.h"
#include "tree/QORNodeExtension.h"
#include "tree/QORPoolPathElement.h"

using materials::Field, materials::Keys;

// --- The look of a node ---

class QORMatMaterialNavigModify : public QORNodeExtension {
  QOR_CLASS(QORMatMaterialNavigModify, QORNodeExtension)

  void UpdateElem(QORNavigInstance* instance) override {
    Node().ResetDecoration();
    QORIMaterialFeature_var material = instance->GetReference();
    if (!material) return;
    std::unique_ptr<QORPixelImage> icon(IsStandIn(material) ? nullptr : material->GetIcon());
    if (!icon) return ShowBroken();
    constexpr int size = 22;
    Node().SetImage(*std::unique_ptr<QORPixelImage>(icon->Zoom(size, size)));
    if (QORUnicodeString mask = QORGraphNode::isPixmapNameValid("I_MaskMaterialLink");
        IsLink(*instance, material) && !mask.IsEmpty())
      Node().AddMask(mask);
  }

 private:
  static bool IsStandIn(const QORISpecObject_var& material) { return material->GetName() == "LostMaterial"; }

  // It lies in another document than what it is shown under.
  static bool IsLink(const QORNavigInstance& instance, const QORIMaterialFeature_var& material) {
    QORNavigInstance* father = instance.GetFather();
    return father && QORDocument::Of(father->GetReference()) != QORDocument::Of(material);
  }

  void ShowBroken() {
    Node().SetPixmap("I_BrokenDocumentLink");
    Node().SetIdentificators({materials::Message("MaterialPageTitle", "Material")});
  }

  materials::Lifetime lifetime{"QORMatMaterialNavigModify"};
};
QOR_REGISTER(QORMatMaterialNavigModify, DataExtension, "Material", "MaterialFeature_node")
QOR_ANSWERS(QORMatMaterialNavigModify, QORINavigModify)

// --- Materials ---

static QORListValQORUnicodeString* LabelOf(const QORBaseUnknown_var& object) {
  return new QORListValQORUnicodeString{qor::AliasOf(object)};
}

class QORMatMaterialNavigateObject : public qor::Answers<qor::Object, QORINavigateObject, QORINavigateObjectModify> {
  QOR_CLASS(QORMatMaterialNavigateObject, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override { return LabelOf(GetImpl()); }

  QORListValQORBaseUnknown_var* GetChildren() override { return nullptr; }

  // A click picks the material as it lies on the part. Without what positions it, the material of the library itself
  // would be picked, and a deletion would take it from all parts.
  QORPathElement* DecodeSentCommand(int&) override {
    auto* path = new QORPathElement(GetImpl());
    QORIMaterialSupport_var support = FindSupport();
    QORIPositionedMaterial_var positioned = support ? qor::Take(support->GetMaterial()) : nullptr;
    if (!positioned) {
      materials::Trace("(QORMatMaterialNavigateObject::DecodeSentCommand) ERROR: no ",
                       support ? "positionedMaterial found on support\n" : "support found in active path\n");
      return path;
    }
    path->InitToTopElement();
    path->NextChildElement();
    path->AddFatherElement(positioned->GetImpl());
    return path;
  }

 private:
  // The part under which the tree shows it, else the one that people work in.
  static QORIMaterialSupport_var FindSupport() {
    QORPathElement* place = QORPoolPathElement::GetCurrent();
    if (QORIMaterialSupport_var shown = place ? qor::Take(place->Search(QORIMaterialSupport::ClassId())) : nullptr)
      return shown;
    QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
    return editor ? qor::Take(editor->GetActivePath().Search(QORIMaterialSupport::ClassId())) : nullptr;
  }

  materials::Lifetime lifetime{"QORMatMaterialNavigateObject"};
};
QOR_REGISTER(QORMatMaterialNavigateObject, DataExtension, "Material", "MaterialFeature")
QOR_ANSWERS(QORMatMaterialNavigateObject, QORINavigateObject)
QOR_ANSWERS(QORMatMaterialNavigateObject, QORINavigateObjectModify)

// --- Positioned materials ---

class QORMatPositionedMaterialNavigateObject : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORMatPositionedMaterialNavigateObject, QORBaseUnknown)

  ~QORMatPositionedMaterialNavigateObject() override { RemoveStandIn(); }

  QORListValQORUnicodeString* GetIdentificators() override { return LabelOf(GetImpl()); }

  QORListValQORBaseUnknown_var* GetChildren() override {
    Field link(GetImpl(), Keys::GetKeyPositionedMaterialMaterialLink);
    if (!link.IsValued()) return nullptr;
    QORBaseUnknown_var material = link.Linked();
    if (material) {
      RemoveStandIn();
    } else {
      materials::Trace("(QORMatPositionedMaterialNavigateObject::GetChildren) ERROR: Broken link\n");
      if (!standIn) MakeStandIn();
      material = standIn;
    }
    return new QORListValQORBaseUnknown_var{material};
  }

 private:
  void MakeStandIn() {
    features::Journal::Pause pause;  // trees ask while people do other things
    QORIFeatureFactory_var factory = QORISpecObject_var(GetImpl())->GetFeatContainer();
    standIn = factory->CreateFeature("LostMaterial", "MaterialFeature");
    standIn->SetLabel(materials::Message("MaterialPageTitle"));
  }

  void RemoveStandIn() {
    features::Journal::Pause pause;
    materials::RemoveFeature(standIn);
    standIn = nullptr;
  }

  QORIMaterialFeature_var standIn;
  materials::Lifetime lifetime{"QORMatPositionedMaterialNavigateObject"};
};
QOR_REGISTER(QORMatPositionedMaterialNavigateObject, DataExtension, "Material", "PositionedMaterial")
QOR_ANSWERS(QORMatPositionedMaterialNavigateObject, QORINavigateObject)
