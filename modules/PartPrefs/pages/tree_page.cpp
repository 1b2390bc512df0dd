// The option page "TreeView": what the specification tree shows of a part.
#include "PartPrefs/pages/SettingsEditor.h"
#include "PartPrefs/settings/QORMMTreeViewSettings.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "panels/QOREditorFactory.h"

class QORITreeViewEditorFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORITreeViewEditorFactory, QORIGenericFactory, "4085e5b5-5850-5d12-a642-0e2c8351c93f",
                "RidadudovaZavuzazUI")
};

class QORTreeViewFrame : public OptionsFrame {
 public:
  QORTreeViewFrame(QORDialog* parent, QORMMTreeViewSettings* settings)
      : OptionsFrame(
            parent, "TreeViewframe", settings,
            {{"frameTree", "labelTree", "sepTree", "Frame1", TreeOptions(*settings)},
             {"framePart",
              "labelPart",
              "sepPart",
              "Frame2",
              {Shown(*settings, "Local", "LockLocal", "VisuLocalTool", &S::GetVisuLocalTool, &S::SetVisuLocalTool)}}}) {
  }

  const char* GetResourceFilename(int level) override {
    return level ? OptionsFrame::GetResourceFilename(level - 1) : "QORTreeViewFrame";
  }

 private:
  using S = QORMMTreeViewSettings;

  static Option Shown(S& settings, const char* check, const char* lock, const char* key, int (S::*get)() const,
                      void (S::*set)(int), int whenOn = 1) {
    return {check, lock, key, [&settings, get, whenOn] { return (settings.*get)() == whenOn; },
            [&settings, set, whenOn](bool on) { (settings.*set)(on ? whenOn : !whenOn); }};
  }

  static std::vector<Option> TreeOptions(S& settings) {
    return {QORMmuLevelManager::JWR4()
                ? Shown(settings, "External", "LockExternal", "VisuExternal", &S::GetVisuExternal, &S::SetVisuExternal)
                : Shown(settings, "Ref", "LockRef", "VisuRefElem", &S::GetVisuRef, &S::SetVisuRef),
            Shown(settings, "Cst", "LockCst", "VisuConstraint", &S::GetVisuConstraint, &S::SetVisuConstraint),
            Shown(settings, "Parm", "LockParm", "VisuParameter", &S::GetVisuParameter, &S::SetVisuParameter),
            Shown(settings, "Rel", "LockRel", "VisuRelation", &S::GetVisuRelation, &S::SetVisuRelation),
            Shown(settings, "CollTool", "LockCollTool", "VisuTool", &S::GetVisuTool, &S::SetVisuTool),
            Shown(settings, "CollSketch", "LockCollSketch", "CollapseSketch", &S::GetCollapseSketch,
                  &S::SetCollapseSketch, 0)};
  }

  void Write(int) override {  // the page as a whole
    for (int i = 0; i < GetBoxCount(); ++i) OptionsFrame::Write(i);
  }
};

class QORTreeViewEditor : public SettingsEditor<QORMMTreeViewSettings> {
  QOR_CLASS(QORTreeViewEditor, QOREditor)
  using S = QORMMTreeViewSettings;

  QORTreeViewEditor()
      : SettingsEditor(S::GetTreeViewSettings(), "TreeView",
                       {{&S::GetVisuConstraint, &S::SetVisuConstraint, 0, &S::VisuConstraint},
                        {&S::GetVisuRelation, &S::SetVisuRelation, 0, &S::VisuRelation},
                        {&S::GetVisuParameter, &S::SetVisuParameter, 0, &S::VisuParameter},
                        {&S::GetVisuRef, &S::SetVisuRef, 1, &S::VisuRef},
                        {&S::GetVisuLocalTool, &S::SetVisuLocalTool, 0, &S::VisuLocalTool},
                        {&S::GetCollapseSketch, &S::SetCollapseSketch, 0, &S::CollapseSketch},
                        {&S::GetVisuTool, &S::SetVisuTool, 1, &S::VisuTool},
                        {&S::GetVisuExternal, &S::SetVisuExternal, 1, &S::VisuExternal}}) {}

  void BuildEditor(QORDialog* page) override { Show(new QORTreeViewFrame(page, settings)); }

  int CancelModification() override {
    SettingsEditor::CancelModification();
    settings->Commit();
    return 0;
  }
};
QOR_REGISTER(QORTreeViewEditor, Implementation, "RidadudovaZavuzazUI")
QOR_ANSWERS(QORTreeViewEditor, QORIUserSettings)

class QORTreeViewEditorFactory : public qor::Answers<QOREditorFactory, QORITreeViewEditorFactory> {
  QOR_CLASS(QORTreeViewEditorFactory, QOREditorFactory)

  QORTreeViewEditorFactory() : Answers("QORTreeViewEditor") {}
};
QOR_REGISTER(QORTreeViewEditorFactory, DataExtension, "RidadudovaZavuzazUI", "QOREditorManager", "QOREditorManager2")
QOR_ANSWERS(QORTreeViewEditorFactory, QORITreeViewEditorFactory)
