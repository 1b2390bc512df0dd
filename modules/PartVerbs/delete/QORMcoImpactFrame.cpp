#include "PartVerbs/delete/QORMcoImpactFrame.h"

#include <numeric>

#include "PartVerbs/delete/QORMcoTitledSeparator.h"
#include "PartVerbs/delete/blank.h"
#include "PartVerbs/delete/path_names.h"
#include "PartVerbs/replace/notifications.h"
#include "PartVerbs/replace/texts.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgPushButton.h"

QORMcoImpactFrame::QORMcoImpactFrame(QORDialog* father) : QORDlgFrame(father, "Impact", 0x80001) {}

void QORMcoImpactFrame::Build() {
  AddResourcePath("PartVerbs", "ImpactFrame_");
  okText = TextOfPartVerbs("PartVerbs.OK");
  koText = TextOfPartVerbs("PartVerbs.KO");
  deletedText = TextOfPartVerbs("PartVerbs.DEL");

  (new QORMcoTitledSeparator(this, "ImpactedElements_"))->SetCell({0, 0, 1, 3, QORDlgCell::Across});
  list = new QORDlgMultiList(this, "ImpactList_", 0x40000);
  list->SetCell({1, 0, 1, 3, QORDlgCell::Whole});
  list->SetVisibleTextHeight(6);
  list->SetColumnTitle(0, TextOfPartVerbs("ImpactFrame_.ElementColumn_.Title"));
  list->SetColumnTitle(1, TextOfPartVerbs("ImpactFrame_.StatusColumn_.Title"));
  list->SetColumnTextWidth(0, 25);
  list->SetColumnTextWidth(1, 5);

  deleteSelected = new QORDlgPushButton(this, "DeleteUndelete_");
  deleteSelected->SetCell({2, 0, 1, 1, QORDlgCell::Whole});
  AddBlank(this, "  ", {2, 1, 1, 1, QORDlgCell::Whole});
  deleteAll = new QORDlgPushButton(this, "DeleteUndeleteAll_");
  deleteAll->SetCell({2, 2, 1, 1, QORDlgCell::Left});
  for (int row : {3, 4}) AddBlank(this, " ", {row, 0, 1, 3, QORDlgCell::Left});
  SetSensitivity(0);

  for (QORNotification* chosen : {list->GetSelectNotification(), list->GetActivateNotification()})
    AddAnalyseNotificationCB(list, chosen, &QORMcoImpactFrame::SelectCB);
  AddAnalyseNotificationCB(deleteSelected, deleteSelected->GetActivateNotification(), &QORMcoImpactFrame::DeleteCB);
  AddAnalyseNotificationCB(deleteAll, deleteAll->GetActivateNotification(), &QORMcoImpactFrame::DeleteAllCB);
}

void QORMcoImpactFrame::FillWith(const QORListValQORBaseUnknown_var& childPaths) {
  for (const auto& path : childPaths) {
    list->SetColumnItem(0, FullName(path));
    list->SetColumnItem(1, koText);
  }
}

void QORMcoImpactFrame::SetSelect(const int* rows, int count) {
  list->SetSelect(rows, count);
  if (count > 0) list->SetFirstLine(rows[0]);
  SetSensitivity(0);
}

void QORMcoImpactFrame::SetStatus(const int* rows, int count, const int* statuses) {
  for (int i = 0; i < count; ++i) {
    const QORUnicodeString& text = statuses[i] > 0 ? deletedText : statuses[i] < 0 ? koText : okText;
    list->SetColumnItem(1, text, rows[i], QORDlgLines::Replace);
  }
}

void QORMcoImpactFrame::SetSensitivity(int on) {
  for (QORDlgPushButton* button : {deleteSelected, deleteAll}) button->SetSensitivity(on ? Sensitive : Insensitive);
}

// ---- what the user does

void QORMcoImpactFrame::SelectCB(QORCommand*, QORNotification*, void*) {
  SetSensitivity(1);
  std::vector<int> rows = list->GetSelectedLines();
  SendNotification(GetFather(), new QORMcoSelectNotification(rows.data(), int(rows.size())));
}

int QORMcoImpactFrame::IsMarked(int row) const { return list->GetColumnItem(1, row) == deletedText; }

void QORMcoImpactFrame::DeleteCB(QORCommand*, QORNotification*, void*) {
  std::vector<int> rows = list->GetSelectedLines();
  if (rows.empty()) return;
  SendNotification(GetFather(), new QORMcoDeleteNotification(rows, IsMarked(rows[0])));
}

// The first selected line tells what becomes of all.
void QORMcoImpactFrame::DeleteAllCB(QORCommand*, QORNotification*, void*) {
  std::vector<int> rows(list->GetLineCount());
  std::iota(rows.begin(), rows.end(), 0);
  int keeps = IsMarked(std::max(list->GetSelect(), 0));
  list->SetSelect(rows.data(), int(rows.size()));
  SendNotification(GetFather(), new QORMcoDeleteNotification(rows, keeps));
}
