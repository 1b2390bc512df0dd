// The property pages of a part: which there are, and the two that only parts have. Each page belongs to the dialog that
// shows it.
#include "PartDesk/interfaces/QORIMechanicalEditFactory.h"
#include "PartDesk/interfaces/QORIMechanicalMassEditFactory.h"
#include "PartDesk/properties/QORMechanicalMassPage.h"
#include "PartDesk/properties/QORMechanicalPage.h"
#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMMUIPathAnalyse.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "commands/frame/QORIRootProperties.h"
#include "panels/QOREditor.h"
#include "panels/QOREditorFactory.h"
#include "system/catalogs.h"

class QORMechPartRootProperties : public qor::Answers<qor::Object, QORIRootProperties> {
  QOR_CLASS(QORMechPartRootProperties, QORBaseUnknown)

  QORListValQORUnicodeString* GetListOfEditors() override {
    auto* editors = new QORListValQORUnicodeString;
    for (const char* name : {"QORMechanicalEdit", "QORMechanicalMassEdit", "QORFeatPropEditor",
                             "QORGraphicPropertiesEditor", "QOREditorProduct"})
      editors->Append(name);
    return editors;
  }

  QORBaseUnknown* GetAssociatedObject() override { return nullptr; }
};
QOR_REGISTER(QORMechPartRootProperties, CodeExtension, "RidadudovaZavuzazUI", "MechanicalPart")
QOR_ANSWERS(QORMechPartRootProperties, QORIRootProperties)

// What both editors do, each with its page and the interface of what it shows.
template <class Page, class Shown>
class PartPropertiesEditor : public QOREditor {
 public:
  void ExtractFromSelection(QORListValQORBaseUnknown_var& extracted,
                            const QORListValQORBaseUnknown_var& selection) override {
    Trace("ExtractFromSelection");
    if (extracted.Size()) return;
    for (const QORBaseUnknown_var& element : selection)
      if (auto* path = dynamic_cast<QORPathElement*>(element->GetImpl()))
        if (qor::Var<Shown>(QORMMUIPathAnalyse(path).GetLeaf())) extracted.Append(element);
  }

  void BuildEditor(QORDialog* parent) override {
    Trace("BuildEditor");
    page = new Page(parent);
  }

  void SetPropertyValue(const QORListValQORBaseUnknown_var& extracted, int) override {
    Trace("SetPropertyValue");
    if (page) page->SetPropertyValue(extracted);
  }

  void CommitModification(const QORListValQORBaseUnknown_var& extracted) override {
    Trace("CommitModification");
    if (page) page->CommitModification(extracted);
  }

  void CancelModification(const QORListValQORBaseUnknown_var&) override { Trace("CancelModification"); }

  void CloseWindowFromEditor() override { Trace("CloseWindowFromEditor"); }

  void SetEditorSize(int& size) override {
    Trace("SetEditorSize");
    size = 1;
  }

  int GetUndoFromEditor() override {
    Trace("GetUndoFromEditor");
    return QOREditor::GetUndoFromEditor();
  }

 protected:
  void Trace(const char* operation) const { propertyTrace(GetMetaObject()->name.c_str(), "::", operation); }

  Page* page = nullptr;
};

class QORMechanicalEdit : public PartPropertiesEditor<QORMechanicalPage, QORIMechanicalFeature> {
  QOR_CLASS(QORMechanicalEdit, QOREditor)

  QORUnicodeString GetEditorTitle() override {
    Trace("GetEditorTitle");
    return QORMsgCatalog::BuildMessage("QORMechanicalPage", "PageTitle");
  }
};
QOR_REGISTER(QORMechanicalEdit, Implementation, "RidadudovaZavuzazUI")
QOR_ANSWERS(QORMechanicalEdit, QORIEditProperties)

class QORMechanicalMassEdit : public PartPropertiesEditor<QORMechanicalMassPage, QORIPrtPart> {
  QOR_CLASS(QORMechanicalMassEdit, QOREditor)

  QORUnicodeString GetEditorTitle() override {
    Trace("GetEditorTitle");
    return QORMsgCatalog::BuildMessage("QORMechanicalMassPage", "PageTitle");
  }
};
QOR_REGISTER(QORMechanicalMassEdit, Implementation, "RidadudovaZavuzazUI")
QOR_ANSWERS(QORMechanicalMassEdit, QORIEditProperties)

class QORMechanicalEditFactory : public qor::Answers<QOREditorFactory, QORIMechanicalEditFactory> {
  QOR_CLASS(QORMechanicalEditFactory, QOREditorFactory)

  QORMechanicalEditFactory() : Answers("QORMechanicalEdit") {}
};
QOR_REGISTER(QORMechanicalEditFactory, DataExtension, "RidadudovaZavuzazUI", "QOREditorManager")
QOR_ANSWERS(QORMechanicalEditFactory, QORIMechanicalEditFactory)

class QORMechanicalMassEditFactory : public qor::Answers<QOREditorFactory, QORIMechanicalMassEditFactory> {
  QOR_CLASS(QORMechanicalMassEditFactory, QOREditorFactory)

  QORMechanicalMassEditFactory() : Answers("QORMechanicalMassEdit") {}
};
QOR_REGISTER(QORMechanicalMassEditFactory, DataExtension, "RidadudovaZavuzazUI", "QOREditorManager")
QOR_ANSWERS(QORMechanicalMassEditFactory, QORIMechanicalMassEditFactory)
