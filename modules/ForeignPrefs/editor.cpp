// The option page "Foreign Files".
#include "ForeignPrefs/QORForeignPrefsFrame.h"
#include "panels/QOREditor.h"
#include "panels/QOREditorFactory.h"
#include "system/catalogs.h"

class QORIForeignPrefsEditorFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIForeignPrefsEditorFactory, QORIGenericFactory, "884938d6-fd6b-11d2-a5f4-006094b99dfc",
                "RoamsceneFormats")
};

class QORForeignPrefsEditor : public QOREditor {
  QOR_CLASS(QORForeignPrefsEditor, QOREditor)

  void BuildEditor(QORDialog* page) override {
    frame = new QORForeignPrefsFrame(page, "SettingFrame");
    frame->Build();
    frame->SetCell({0, 0});
  }

  void CloseWindowFromEditor() override { frame = nullptr; }

  QORUnicodeString GetEditorTitle() override {
    return QORMsgCatalog::BuildMessage("QORForeignPrefs", "QORForeignPrefs.Title");
  }

  void SetUserSettingsValue() override {
    if (frame) frame->SetUserSettingsValue();
  }

  int ResetUserSettingsValue() override {
    QORForeignPrefsFrame::ResetUserSettingsValue();
    return 0;
  }

  int CommitModification() override {
    foreign::Repository()->SaveRepository();
    foreign::Repository()->Commit();
    return 0;
  }

  int CancelModification() override {
    foreign::Repository()->Rollback();
    return 0;
  }

  QORString GetWorkshopIdentifier() override { return "PRDWorkshop"; }

 private:
  QORForeignPrefsFrame* frame = nullptr;
};
QOR_REGISTER(QORForeignPrefsEditor, Implementation, "RoamsceneFormats")
QOR_ANSWERS(QORForeignPrefsEditor, QORIUserSettings)

class QORForeignPrefsEditorFactory : public qor::Answers<QOREditorFactory, QORIForeignPrefsEditorFactory> {
  QOR_CLASS(QORForeignPrefsEditorFactory, QOREditorFactory)

  QORForeignPrefsEditorFactory() : Answers("QORForeignPrefsEditor") {}
};
QOR_REGISTER(QORForeignPrefsEditorFactory, DataExtension, "RoamsceneFormats", "QOREditorManager2", "QOREditorManager")
QOR_ANSWERS(QORForeignPrefsEditorFactory, QORIForeignPrefsEditorFactory)
