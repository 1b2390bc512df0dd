#include "PartDesk/updates/QORMmuProgressDlg.h"

#include "PartDesk/services/MMUITrace.h"
#include "PartDesk/services/QORMuiGeometryOwner.h"
#include "PartDesk/updates/QORPrtUpdateCommandSelector.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORApplicationFrame.h"
#include "features/QORIDescendants.h"
#include "features/QORSpecRoot.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgProgress.h"
#include "panels/main_window.h"
#include "system/catalogs.h"

QORMmuProgressDlg::QORMmuProgressDlg() : QORFrmDialog(qor::MainWindow(), "ProgressDlg_", 0x44001) {
  SetFather(QORPrtUpdateCommandSelector::GetTopCommandSelector());
}

QORMmuProgressDlg::~QORMmuProgressDlg() {
  uiTrace("n_update_display: ", displayUpdates);
  EmptyList();
}

void QORMmuProgressDlg::Build() {
  QORMsgCatalog texts;
  if (texts.LoadMsgCatalog("PartDesk")) AddResourcePath("PartDesk", "ProgressDlg_");
  auto* frame = new QORDlgFrame(this, "ProgressFrame_", 0x80001);
  bar = new QORDlgProgress(frame, "Progress_");
  auto* label = new QORDlgLabel(frame, "UpdatedElems_");
  percentage = new QORDlgEditor(frame, "Editor_", 0x4000000);
  bar->SetCell({0, 0, 1, 2, QORDlgCell::Whole});
  label->SetCell({1, 0, 1, 1, QORDlgCell::Whole});
  percentage->SetCell({1, 1, 1, 1, QORDlgCell::Whole});
  frame->SetCell({0, 0, 1, 1, QORDlgCell::Whole});
}

void QORMmuProgressDlg::AppendInList(const QORISpecObject_var& element) {
  if (element) watched.Append(element->GetImpl());
}

void QORMmuProgressDlg::FillListSpec(const QORISpecObject_var& feature, const char* interfaceName) {
  for (auto& element : qor::DescendantsOf(feature, interfaceName))
    if (!element->IsUpToDate(nullptr)) AppendInList(element);
}

void QORMmuProgressDlg::Init(const QORISpecObject_var& feature, const char* interfaceName) {
  FillListSpec(feature, interfaceName);
  total = watched.Size();
  if (total < 1) return;
  updated = 0;
  maximumSteps = std::min(maximumSteps, total);
  step = total / maximumSteps;
  nextThreshold = step;
  for (auto& element : watched) {
    waiting.insert(element->GetImpl());
    for (const char* event : {QORSpecRoot::UpdateEvent, QORSpecRoot::UpdateStampEvent})
      AddCallback(element, event, &QORMmuProgressDlg::UpdateProgress, element->GetImpl());
  }
  if (bar) {
    bar->SetRange(0, total);
    bar->SetStep(total / maximumSteps);
  }
  if (percentage) percentage->SetText("0%");
  SetVisibility(Shown);
  if (bar || percentage) UpdateDisplay();
}

void QORMmuProgressDlg::UpdateProgress(const char*, void*, QORNotification*, void* client, long) {
  auto* element = static_cast<QORBaseUnknown*>(client);
  if (!waiting.erase(element)) return;  // counted already
  RemoveSubscriberCallbacks(element);
  ++updated;
  bool isNews = QORMuiGeometryOwner(element).IsSolid() &&
                highlighter.Highlight(QORListValQORBaseUnknown_var{element}, nullptr) == S_OK;
  if (bar && updated >= nextThreshold) {
    if (percentage) percentage->SetText(std::to_string(updated * 100 / total) + "%");
    bar->StepIt();
    nextThreshold += step;
    isNews = true;
  }
  QORApplicationFrame::GetFrame()->SetBusyCursor();
  if (isNews) UpdateDisplay();
}

void QORMmuProgressDlg::UpdateDisplay() {
  if (auto* application = QORInteractiveApplication::MainApplication()) application->UpdateDisplay();
  ++displayUpdates;
}

void QORMmuProgressDlg::EmptyList() {
  for (QORBaseUnknown* element : waiting) RemoveSubscriberCallbacks(element);
  waiting.clear();
  watched.RemoveAll();
}
