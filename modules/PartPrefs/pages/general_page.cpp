// The option page "General": links to selected elements, imports, deletion.
#include "PartPrefs/pages/SettingsEditor.h"
#include "PartPrefs/settings/QORMMSelectSettings.h"
#include "panels/QOREditorFactory.h"

class QORISelectEditorFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORISelectEditorFactory, QORIGenericFactory, "57b06f32-4a82-5e5c-af11-3783161e367e",
                "RidadudovaZavuzazUI")
};

class QORSelectFrame : public OptionsFrame {
 public:
  QORSelectFrame(QORDialog* parent, QORMMSelectSettings* settings)
      : OptionsFrame(parent, "Selectframe", settings,
                     {{"ExternalReferencesHeader_",
                       "ExternalReferencesLabel_",
                       "ExternalReferencesSeperation_",
                       "ExternalReferencesFrame_",
                       {{"SelectLinkCheck_", "SelectLinkLock_", "SelectLink",
                         [=] { return settings->GetSelectLink() == 1; }, [=](bool on) { settings->SetSelectLink(on); }},
                        {"SynchroUpdateCheck_", "SynchroUpdateLock_", "SynchroUpdateMode",
                         [=] { return settings->GetSynchroUpdateMode() == 1; },
                         [=](bool on) { settings->SetSynchroUpdateMode(on); }},
                        {"ImportsVisualizationCheck_", "ImportsVisualizationLock_", "ImportsVisualizationMode",
                         [=] { return settings->GetImportsVisualizationMode() == 1; },
                         [=](bool on) { settings->SetImportsVisualizationMode(on); }}}},
                      {"DeleteHeaderFrame_",
                       "DeleteHeaderLabel_",
                       "DeleteHeaderSep_",
                       "DeleteFrame_",
                       {{"DeletePanelCheck_", "DeletePanelLock_", "DeleteMode",
                         [=] { return !(settings->GetDeleteMode() & withoutPanel); },
                         [=](bool on) { settings->SetDeleteMode(on ? 0 : withoutPanel); }},
                        {"DeleteSketchCheck_", "DeleteSketchLock_", "DeleteSketchMode",
                         [=] { return settings->GetDeleteSketchMode() != 0; },
                         [=](bool on) { settings->SetDeleteSketchMode(on); }}}}}) {}

  const char* GetResourceFilename(int level) override {
    return level ? OptionsFrame::GetResourceFilename(level - 1) : "QORSelectFrame";
  }

 private:
  static constexpr unsigned withoutPanel = 0x20;
};

class QORSelectEditor : public SettingsEditor<QORMMSelectSettings> {
  QOR_CLASS(QORSelectEditor, QOREditor)
  using S = QORMMSelectSettings;

  QORSelectEditor()
      : SettingsEditor(
            S::GetSelectSettings(), "General",
            {{&S::GetSelectLink, &S::SetSelectLink, 0},
             {&S::GetDeleteSketchMode, &S::SetDeleteSketchMode, 0},
             {&S::GetSynchroUpdateMode, &S::SetSynchroUpdateMode, 1, &S::SynchroUpdate},
             {&S::GetImportsVisualizationMode, &S::SetImportsVisualizationMode, 0, &S::ImportsVisualization}}) {}

  void BuildEditor(QORDialog* page) override { Show(new QORSelectFrame(page, settings)); }

  int ResetUserSettingsValue() override {
    settings->SetDeleteMode(0);
    return SettingsEditor::ResetUserSettingsValue();
  }
};
QOR_REGISTER(QORSelectEditor, Implementation, "RidadudovaZavuzazUI")
QOR_ANSWERS(QORSelectEditor, QORIUserSettings)

class QORSelectEditorFactory : public qor::Answers<QOREditorFactory, QORISelectEditorFactory> {
  QOR_CLASS(QORSelectEditorFactory, QOREditorFactory)

  QORSelectEditorFactory() : Answers("QORSelectEditor") {}
};
QOR_REGISTER(QORSelectEditorFactory, DataExtension, "RidadudovaZavuzazUI", "QOREditorManager", "QOREditorManager2")
QOR_ANSWERS(QORSelectEditorFactory, QORISelectEditorFactory)
