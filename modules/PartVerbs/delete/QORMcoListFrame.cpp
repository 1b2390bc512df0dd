#include "PartVerbs/delete/QORMcoListFrame.h"

#include "PartVerbs/delete/path_names.h"
#include "PartVerbs/replace/notifications.h"
#include "panels/QORDlgSelectorList.h"

void QORMcoListFrame::ListenTo(QORDlgSelectorList* list) {
  for (QORNotification* chosen : {list->GetSelectNotification(), list->GetActivateNotification()})
    Hear(list, chosen, [this](QORCommand* from, QORNotification* sent, void* data) { SelectCB(from, sent, data); });
}

int QORMcoListFrame::FillWith(const QORListValQORBaseUnknown_var& paths) {
  QORDlgSelectorList* list = GetList();
  if (!list) return 0;
  list->ClearLines();
  for (const auto& path : paths) list->SetLine(FullName(path));
  return list->GetLineCount();
}

void QORMcoListFrame::SetSelect(const int* rows, int count) {
  if (QORDlgSelectorList* list = GetList()) list->SetSelect(rows, count);
}

void QORMcoListFrame::SelectCB(QORCommand*, QORNotification*, void*) {
  QORDlgSelectorList* list = GetList();
  std::vector<int> rows = list ? list->GetSelectedLines() : std::vector<int>();
  SendNotification(GetFather(), new QORMcoSelectNotification(rows.data(), int(rows.size())));
}
