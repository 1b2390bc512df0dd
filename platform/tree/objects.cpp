// What trees show of features and products whose own types say nothing else, and how all objects ask for a redraw.
#include <filesystem>

#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/QORIGraphicProperties.h"
#include "features/QORILinkableObject.h"
#include "features/QORIRedrawEvent.h"
#include "features/documents/QORDocument.h"
#include "features/stored_values.h"
#include "products/QORIAProduct.h"
#include "products/QORIProduct.h"
#include "products/model.h"
#include "tree/QORINavigateObject.h"
#include "tree/QORNavigBox.h"
#include "tree/QORNodeExtension.h"
#include "tree/redraw.h"

class QORSpecNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORSpecNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    QORIAlias_var alias(GetImpl());
    return new QORListValQORUnicodeString{alias ? alias->GetAlias() : QORISpecObject_var(GetImpl())->GetName()};
  }

  // Its children; of a feature that has none, what belongs to it.
  QORListValQORBaseUnknown_var* GetChildren() override {
    QORListValQORISpecObject_var below = qor::ChildrenOf(GetImpl());
    if (!below.Size()) below = QORISpecObject_var(GetImpl())->ListComponents();
    auto* all = new QORListValQORBaseUnknown_var;
    for (const auto& one : below) all->Append(one);
    return all;
  }
};
QOR_REGISTER(QORSpecNavigate, CodeExtension, "Tree", "QORSpecObject")
QOR_ANSWERS(QORSpecNavigate, QORINavigateObject)

// A document without objects stands for itself.
class QORDocNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORDocNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    auto* document = dynamic_cast<QORDocument*>(GetImpl());
    std::filesystem::path file = document ? document->GetDisplayName().ToUtf8() : "";
    return new QORListValQORUnicodeString{QORUnicodeString(file.filename().string())};
  }

  QORListValQORBaseUnknown_var* GetChildren() override { return new QORListValQORBaseUnknown_var; }
};
QOR_REGISTER(QORDocNavigate, CodeExtension, "Tree", "QORDocument")
QOR_ANSWERS(QORDocNavigate, QORINavigateObject)

// One icon serves the files of all formats.
class QORDocNode : public QORNodeExtension {
  QOR_CLASS(QORDocNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance*) override { Node().SetPixmap("I_Document"); }
};
QOR_REGISTER(QORDocNode, DataExtension, "Tree", "QORDocument_node")
QOR_ANSWERS(QORDocNode, QORINavigModify)

class QORPrdNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(QORPrdNavigate, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override {
    QORIProduct_var product(GetImpl());
    return new QORListValQORUnicodeString{product->FatherOf() ? product->GetInstanceName()
                                                              : product->GetIdentifierText()};
  }

  QORListValQORBaseUnknown_var* GetChildren() override {
    auto* all = new QORListValQORBaseUnknown_var;
    if (QORILinkableObject_var content = QORIProduct_var(GetImpl())->ContentOf(0)) all->Append(content);
    all->Append(QORIAProduct_var(GetImpl())->ListProducts());
    AppendKept("Constraints", *all);
    if (QORIProduct_var(GetImpl())->FatherOf()) return all;
    AppendKept("Mechanisms", *all);
    QORIContainer_var compound = QORDocument::Of(GetImpl())->GetCompoundContainer();
    for (const auto& attached : compound->ListMembers(QORINavigateObject::ClassName()))
      all->Append(attached->GetImpl());
    return all;
  }

 private:
  // What joins the components belongs to their reference. The product that the tree begins with also shows mechanisms
  // and what is attached to its document.
  void AppendKept(const char* list, QORListValQORBaseUnknown_var& all) {
    QORISpecObject_var reference = QORIProduct_var(GetImpl())->ReferenceOf();
    for (const auto& one : qor::FeaturesIn(reference->GetAttribute(list))) all.Append(one);
  }
};
QOR_REGISTER(QORPrdNavigate, CodeExtension, "Tree", "ASMPRODUCT")
QOR_ANSWERS(QORPrdNavigate, QORINavigateObject)

// A component whose file is missing, or that is hidden, looks like an empty one otherwise. One that was entered stands
// out: commands take only what lies in it.
class QORPrdNode : public QORNodeExtension {
  QOR_CLASS(QORPrdNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance* instance) override {
    QORNodeExtension::UpdateElem(instance);
    Node().RemoveMasks();
    products::Feature* product = products::RecordOf(Node().GetReference());
    if (product && !products::MissingFileOf(*product).empty()) Node().AddMask("I_MaskMissingFile");
    if (QORIGraphicProperties_var look = Node().GetReference(); look && !look->GetShowAttribut())
      Node().AddMask("I_MaskHidden");
    Node().SetEmphasis(IsEntered());
    Node().SetColor(QORNavigBox::ColorOfWork);
  }

 private:
  bool IsEntered() {
    const QORIProduct_var product = Node().GetReference();
    QORNavigBox* tree = GetController() ? GetController()->GetBox() : nullptr;
    return tree && product->FatherOf() && product == QORBaseUnknown_var(tree->GetWorkInAssembly().GetLeafElement());
  }
};
QOR_REGISTER(QORPrdNode, DataExtension, "Tree", "ASMPRODUCT_node")
QOR_ANSWERS(QORPrdNode, QORINavigModify)

class QORTreeRedraw : public qor::Answers<qor::Object, QORIRedrawEvent> {
  QOR_CLASS(QORTreeRedraw, QORBaseUnknown)

  void Redraw() override {
    for (QORNavigController* controller : QORNavigController::ControllerList()) controller->Redraw(GetImpl());
  }
};
QOR_REGISTER(QORTreeRedraw, CodeExtension, "Tree", "QORBaseUnknown")

static QORBaseUnknown* FaceOfRedraw(qor::Object* object) {
  return static_cast<QORTreeRedraw*>(object)->As<QORIRedrawEvent>();
}

void qor::AnswerRedraws() {
  static const QORFillDictionary pair(QORTreeRedraw::MetaObject(), QORIRedrawEvent::MetaObject(), FaceOfRedraw,
                                      nullptr);
}
