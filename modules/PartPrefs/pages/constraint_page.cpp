// The option page of constraints: their colours and sizes, with a drawing that shows them.
#include "PartPrefs/pages/constraint_page.h"

#include "PartPrefs/pages/ConstraintPreview.h"
#include "PartPrefs/pages/QORSettingsFrame.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "commands/headers/QORCommandHeader.h"
#include "panels/QOREditor.h"
#include "panels/QOREditorFactory.h"
#include "panels/QOREditorPage.h"
#include "system/catalogs.h"
#include "system/errors.h"

QOREditorPage* CST_OPTION_PAGE = nullptr;

// The workshop of parts declares one too. Menus show whichever came first, so both have the same texts.
class FilterHeader : public QORCommandHeader {
 public:
  using QORCommandHeader::QORCommandHeader;

  QORString GetResourceFile(int level) override {
    return level > 0 ? QORCommandHeader::GetResourceFile(level - 1) : QORString("QORPrtDefaultHeader");
  }
};

class QORVisuCstSettingsFrame : public QORSettingsFrame {
 public:
  explicit QORVisuCstSettingsFrame(QOREditorPage* page)
      : QORSettingsFrame(page, "QORVisuCstSettingEditor_SettingFrame"), page(page) {
    SetTitle("");  // that of its texts is for the page
  }

  ~QORVisuCstSettingsFrame() override {
    if (CST_OPTION_PAGE == page) CST_OPTION_PAGE = nullptr;
  }

  QORSettingsRepo* GetSettings() override { return QORVisuCstSettings::GetVisuCstSettings(); }

  void OnModify() override {
    GetSettings()->Commit();
    if (preview) preview->Refresh();
  }

  void Build() override {
    if (!preview) {
      preview = std::make_unique<ConstraintPreview>(this);
      preview->GetViewer()->SetCell({0, 1});
    }
    using S = QORVisuCstSettings;
    BeginGroup("General", 0, 0);
    for (auto* color : {&S::Status_ok, &S::Status_ko, &S::Status_overcst, &S::Status_geoinv}) AddColor(*color);
    AddEditor(S::Angle, "Angle", 90);
    constexpr char filter[] = "FilterConstraint";
    if (!QORCommandHeader::GetHeaderFromList(filter)) new FilterHeader(filter, "PartDesk", "QORCstFilterWindow");
    AddButton("Filter", filter);

    BeginGroup("Dimension", 1, 0);
    AddChoice(S::Scale, 3);
    AddCheck(S::Show_iconic_line);
    AddCheck(S::Hilite_pointed_elements);
    AddEditor(S::Gap, "Length");
    AddEditor(S::Overrun, "Length");
    if (S::DebugMode()) AddCheck(S::Show_debug_info);
  }

  const char* GetResourceFilename(int level) override {
    return level ? QORSettingsFrame::GetResourceFilename(level - 1) : "QORVisuCstSettingsFrame";
  }

 private:
  QOREditorPage* page;
  std::unique_ptr<ConstraintPreview> preview;
};

class QORIVisuCstSettingEditorFactory : public virtual QORIGenericFactory {
  QOR_INTERFACE(QORIVisuCstSettingEditorFactory, QORIGenericFactory, "50705ab2-4ad5-5635-b159-da570475b07d",
                "RidadudovaZavuzazUI")
};

class QORVisuCstSettingEditor : public QOREditor {
  QOR_CLASS(QORVisuCstSettingEditor, QOREditor)

  void BuildEditor(QORDialog* parent) override {
    auto* page = dynamic_cast<QOREditorPage*>(parent);
    frame = new QORVisuCstSettingsFrame(page);
    Flush(qor::Guard([&] {
      frame->Build();
      frame->Save();  // what Cancel goes back to
      page->SetPageModification(0);
    }));
    CST_OPTION_PAGE = page;
  }

  void SetUserSettingsValue() override {
    if (frame) frame->OnModify();
  }

  int CommitModification() override {
    Settings()->Commit();
    Settings()->Save();
    return 0;
  }

  int CancelModification() override {
    Settings()->Rollback();
    Settings()->Save();
    return 0;
  }

  int ResetUserSettingsValue() override {
    Settings()->ResetValues();
    return 0;
  }

  void CloseWindowFromEditor() override { frame = nullptr; }

  QORUnicodeString GetEditorTitle() override {
    static const QORUnicodeString title = QORMsgCatalog::BuildMessage("QORVisuCstSettingsFrame", "Title");
    return title;
  }

  void GetPageSize(int& width, int& height) override {
    width = 500;
    height = 500;
  }

 private:
  static QORVisuCstSettings* Settings() { return QORVisuCstSettings::GetVisuCstSettings(); }

  QORVisuCstSettingsFrame* frame = nullptr;
};
QOR_REGISTER(QORVisuCstSettingEditor, Implementation, "RidadudovaZavuzazUI")
QOR_ANSWERS(QORVisuCstSettingEditor, QORIUserSettings)

class QORVisuCstSettingEditorFactory : public qor::Answers<QOREditorFactory, QORIVisuCstSettingEditorFactory> {
  QOR_CLASS(QORVisuCstSettingEditorFactory, QOREditorFactory)

  QORVisuCstSettingEditorFactory() : Answers("QORVisuCstSettingEditor") {}
};
QOR_REGISTER(QORVisuCstSettingEditorFactory, DataExtension, "RidadudovaZavuzazUI", "QOREditorManager",
             "QOREditorManager2")
QOR_ANSWERS(QORVisuCstSettingEditorFactory, QORIVisuCstSettingEditorFactory)
