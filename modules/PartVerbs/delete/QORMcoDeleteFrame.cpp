#include "PartVerbs/delete/QORMcoDeleteFrame.h"

#include "PartVerbs/delete/QORMcoTitledSeparator.h"
#include "PartVerbs/replace/notifications.h"
#include "PartVerbs/replace/texts.h"
#include "commands/frame/QORFrmEditor.h"
#include "panels/QORDlgCheckButton.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgSelectorList.h"

QORMcoDeleteFrame::QORMcoDeleteFrame(QORDialog* father) : QORMcoListFrame(father, "DeleteFrame_", 0x80001) {}

void QORMcoDeleteFrame::Build(unsigned given) {
  AddResourcePath("PartVerbs", "DeleteFrame_");
  moreText = TextOfPartVerbs("PartVerbs.More");
  lessText = TextOfPartVerbs("PartVerbs.Less");

  int row = 0;
  auto place = [&](QORDialog* widget) { widget->SetCell({row++, 0, 1, 2, QORDlgCell::Across}); };
  place(new QORMcoTitledSeparator(this, "SepList_"));
  place(list = new QORDlgSelectorList(this, "SelectList_", 0x40000));
  place(parentsTitle = new QORMcoTitledSeparator(this, "SepParents_"));
  place(deleteParents = new QORDlgCheckButton(this, "DeleteParents_"));
  place(childrenTitle = new QORMcoTitledSeparator(this, "SepChildren_"));
  deleteChildren = new QORDlgCheckButton(this, "DeleteChildren_");
  deleteChildren->SetCell({row, 0, 1, 1, QORDlgCell::Left});
  list->SetVisibleTextHeight(3);
  list->SetVisibleTextWidth(25);

  ListenTo(list);
  for (QORDlgCheckButton* button : {deleteParents, deleteChildren})
    AddAnalyseNotificationCB(button, button->GetModifyNotification(), &QORMcoDeleteFrame::CheckCB);
  if (!(given & WithMoreLess)) return;
  moreLess = new QORDlgPushButton(this, "MoreLess_");
  moreLess->SetTitle(moreText);
  moreLess->SetCell({row, 1, 1, 1, QORDlgCell::Right});
  offersMore = 1;
  AddAnalyseNotificationCB(moreLess, moreLess->GetActivateNotification(), &QORMcoDeleteFrame::MoreLessCB);
}

void QORMcoDeleteFrame::SetFlags(unsigned given) {
  flags = given;
  SetSensitivity(flags);
  if (flags & HasChildren) deleteChildren->SetState(QORDlgCheckButton::On, 1);
}

void QORMcoDeleteFrame::SetSensitivity(unsigned given) {
  int parents = given & HasParents ? Sensitive : Insensitive, children = given & HasChildren ? Sensitive : Insensitive;
  deleteParents->SetSensitivity(parents);
  parentsTitle->SetSensitivity(parents);
  deleteChildren->SetSensitivity(children);
  childrenTitle->SetSensitivity(children);
  if (moreLess) moreLess->SetSensitivity(children);
}

// The lists go together only while all of them are shown.
void QORMcoDeleteFrame::SelectCB(QORCommand* from, QORNotification* notification, void* data) {
  if (!offersMore) QORMcoListFrame::SelectCB(from, notification, data);
}

void QORMcoDeleteFrame::CheckCB(QORCommand* button, QORNotification*, void*) {
  auto* changed = static_cast<QORDlgCheckButton*>(button);
  int branch = changed == deleteChildren ? QORMcoDeleteNotification::Children : QORMcoDeleteNotification::Parents;
  SendNotification(GetFather(), new QORMcoDeleteNotification({}, !changed->IsOn(), branch));
}

// ---- the advanced part

void QORMcoDeleteFrame::MoreLessCB(QORCommand*, QORNotification* pressed, void*) {
  if (offersMore)
    ShowMore();
  else
    ShowLess();
  SendNotification(GetFather(), pressed);  // the dialog shows the other part
}

void QORMcoDeleteFrame::ShowMore() {
  moreLess->SetTitle(lessText);
  offersMore = 0;
  childrenWereChecked = deleteChildren->IsOn();
  if (childrenWereChecked) deleteChildren->SetState(QORDlgCheckButton::Off, 1);
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor()) editor->GetHSO()->Empty();
  list->ClearSelect();
  deleteParents->SetSensitivity(Insensitive);
  deleteChildren->SetSensitivity(Insensitive);
}

void QORMcoDeleteFrame::ShowLess() {
  moreLess->SetTitle(moreText);
  offersMore = 1;
  SendNotification(GetFather(), new QORMcoSelectNotification);
  SetSensitivity(flags);
  if (childrenWereChecked) deleteChildren->SetState(QORDlgCheckButton::On, 1);
  SendNotification(GetFather(), new QORMcoSelectNotification(nullptr, QORMcoSelectNotification::ShowAll));
}
