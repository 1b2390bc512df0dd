#include "PartDesk/history/QORPrtMergFeat.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartPrefs/settings/QORMmuLevelManager.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgLabel.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

static constexpr struct {
  const char *name, *title, *labelTitle;
} mergeOperations[] = {
    // by OpInt
    {"", "PanErrTitle.Title", "labReo_Title"},
    {"ASSEMBLE", "PanErrTitleASS.Title", "PanErrTitleASS.Title"},
    {"INTERSECT", "PanErrTitleINT.Title", "PanErrTitleINT.Title"},
    {"REMOVE", "PanErrTitleRMV.Title", "PanErrTitleRMV.Title"},
    {"ADD", "PanErrTitleADD.Title", "PanErrTitleADD.Title"},
};

static QORPrtMergFeat::OpInt FindOperation(const QORString& name) {
  for (int i = QORPrtMergFeat::Assemble; i <= QORPrtMergFeat::Add; ++i)
    if (name == mergeOperations[i].name) return QORPrtMergFeat::OpInt(i);
  return QORPrtMergFeat::Reorder;
}

QORPrtMergFeat::QORPrtMergFeat(const QORString& operation)
    : QORFrmDialog(qor::MainWindow(), "Insert", 0x1041c01), operation(FindOperation(operation)) {}

const char* QORPrtMergFeat::GetResourceFilename(int level) {
  return level ? QORFrmDialog::GetResourceFilename(level - 1) : "QORPrtMergFeat";
}

void QORPrtMergFeat::InitPanel(const QORUnicodeString& name, int) {
  reorderTrace("QORPrtMergFeat::InitPanel");
  auto textOf = [](const char* key) { return QORMsgCatalog::BuildMessage("QORPrtMergFeat", key); };
  SetTitle(textOf(mergeOperations[operation].title));
  auto* moved = new QORDlgLabel(this, "labReo");
  moved->SetTitle(textOf(mergeOperations[operation].labelTitle));
  moved->SetCell({0, 0, 1, 1});
  feature = new QORDlgEditor(this, "ftrreo", QORDlgEditor::ReadOnly);
  feature->SetText(name);
  feature->SetCell({0, 1, 1, 1, QORDlgCell::Across});
  (new QORDlgLabel(this, "labafter"))->SetCell({1, 0, 1, 1});
  location = new QORDlgEditor(this, "ftrafter", QORDlgEditor::ReadOnly);
  location->SetCell({1, 1, 1, 1, QORDlgCell::Across});
  SetColumnResizable(1);
  if (QORMmuLevelManager::REORDER_CHILDREN() == 1 && operation == Reorder) {
    checkChildren = new QORDlgCheckButton(this, "CheckChildren_", 16);
    checkChildren->SetCell({2, 0, 1, 2});
  }
  SetVisibility(Shown);
}

void QORPrtMergFeat::SetLoc(const QORUnicodeString& name) { location->SetText(name); }
