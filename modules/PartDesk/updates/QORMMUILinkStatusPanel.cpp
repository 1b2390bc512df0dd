#include "PartDesk/updates/QORMMUILinkStatusPanel.h"

#include <algorithm>
#include <vector>

#include "PartDesk/services/QORMMUIServices.h"
#include "PartDesk/updates/QORPrtUpdateCommandSelector.h"
#include "PartDesk/updates/part_among.h"
#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"
#include "features/QORIAlias.h"
#include "features/QORIDocEvents.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "panels/QORDlgMultiList.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

static constexpr char Name[] = "QORMMUILinkStatusPanel_";

static std::vector<QORMMUILinkStatusPanel*> openPanels;

QORMMUILinkStatusPanel::QORMMUILinkStatusPanel() : QORFrmDialog(qor::MainWindow(), Name, 0x1001800) {
  openPanels.push_back(this);
  SetFather(QORPrtUpdateCommandSelector::GetTopCommandSelector());
}

static bool IsMended(const QORIMechanicalImport_var& import) { return !import || import->IsResultSynchronized(); }

void QORMMUILinkStatusPanel::CloseMended() {
  for (QORMMUILinkStatusPanel* panel : openPanels)
    if (std::ranges::all_of(panel->failed, IsMended)) panel->RequestDelayedDestruction();
}

// A newer panel tells it, with what failed since.
void QORMMUILinkStatusPanel::CloseOutdated(const QORListValQORISpecObject_var& updated) {
  for (QORMMUILinkStatusPanel* panel : openPanels) {
    if (!std::ranges::all_of(panel->shown, [&](const auto& part) { return updated.Locate(part) > 0; })) continue;
    panel->told.Restore();
    panel->shown = {};
    panel->RequestDelayedDestruction();
  }
}

void QORMMUILinkStatusPanel::ShowFailuresOf(const QORListValQORISpecObject_var& parts) {
  if (Together::Waits()) return;
  CloseMended();
  for (QORIMfSynchroFailureReport_var report : parts) {
    int failures = 0;
    if (!report || report->GetNumberOfFailures(failures) != S_OK || !failures) continue;
    CloseOutdated(parts);
    auto* panel = new QORMMUILinkStatusPanel;
    panel->Build();
    return panel->AddFeatures(parts);
  }
}

QORMMUILinkStatusPanel::~QORMMUILinkStatusPanel() {
  std::erase(openPanels, this);
  for (QORIMfSynchroFailureReportMng_var report : shown)
    if (report) report->ResetReport();
}

void QORMMUILinkStatusPanel::Build() {
  QORMsgCatalog texts;
  auto text = [&](const char* key) { return texts.BuildMessage((QORString(Name) + "." + key).CastToCharPtr()); };
  if (texts.LoadMsgCatalog("PartDesk")) {
    AddResourcePath("PartDesk", Name);
    GetCancelButton()->SetTitle(text("Close"));
  }
  auto* frame = new QORDlgFrame(this, "_ListFrame", 0x80000);
  list = new QORDlgMultiList(frame, "_List", 0x40000);
  list->SetVisibleTextHeight(5);
  list->SetColumnTitle(0, text("Object"));
  list->SetColumnTitle(1, text("Status"));
  list->SetColumnTextWidth(0, 8);
  list->SetColumnTextWidth(1, 20);
  frame->AttachFourSides(list);
  AttachFourSides(frame);
  SetVisibility(Shown);
  for (QORNotification* closing : {GetCancelNotification(), GetWindowCloseNotification()})
    AddAnalyseNotificationCB(this, closing, &QORMMUILinkStatusPanel::End);
}

void QORMMUILinkStatusPanel::AddObject(const QORBaseUnknown_var& part) {
  QORIMfSynchroFailureReport_var report = part;
  int count = 0;
  if (!report || report->GetNumberOfFailures(count) != S_OK || !count) return;
  for (int i = 1; i <= count; ++i) {
    QORISpecObject_var feature;
    QORUnicodeString message;
    report->GetFailure(i, feature, message);
    list->SetColumnItem(0, qor::AliasOf(feature));
    list->SetColumnItem(1, message);
    failed.Append(feature);
  }
  QORListValQORBaseUnknown_var among = failed;
  among.Append(QORMMUIServices::UIActiveObject());  // only who works in the part knows that it is meant
  for (int i = 1; i <= failed.Size(); ++i)
    list->SetColumnItem(0, qor::AliasOf(failed[i]) + PartAmong(among, failed[i]), i - 1, QORDlgLines::Replace);
  shown.Append(part);
  told.Note({part});
  QORDocument* document = QORDocument::Of(part);
  if (QORIDocEvents_var events = QORBaseUnknown_var(document))
    AddCallback(GetDefaultCallbackManager(document), events->GetAfterUndoRedoEvent(), &QORMMUILinkStatusPanel::OnUndo);
}

void QORMMUILinkStatusPanel::OnUndo(const char*, void*, QORNotification*, void*, long) {
  if (!features::Journal::Get().IsPassing()) CloseMended();
}

void QORMMUILinkStatusPanel::AddFeatures(const QORListValQORISpecObject_var& parts) {
  for (auto& part : parts) AddObject(part);
}

void QORMMUILinkStatusPanel::AddObjects(const QORListValQORBaseUnknown_var& parts) {
  for (auto& part : parts) AddObject(part);
}
