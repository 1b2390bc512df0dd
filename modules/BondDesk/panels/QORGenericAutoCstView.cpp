#include "BondDesk/panels/QORGenericAutoCstView.h"

#include <algorithm>

#include "BondDesk/panels/ConstraintListener.h"
#include "BondDesk/services/constraint_services.h"
#include "BondDesk/traces.h"
#include "panels/QORDlgNotify.h"

static constexpr unsigned long WindowStyle = 0x1041C00, FrameStyle = 0x40001, ErrorStyle = 0x10100000;

QORGenericAutoCstView::QORGenericAutoCstView(QORDialog* father, QORCommand* owner, const QORString& name, int style)
    : QORDlgDialog(father, name, WindowStyle),
      frame(new QORDlgFrame(this, "Frame", FrameStyle)),
      style(style),
      owner(owner) {
  SetFather(owner);
  AttachFourSides(frame);
  AddResourcePath("BondDesk", "BondDesk.ConstraintPanel");
  frame->AddResourcePath("BondDesk", "BondDesk.ConstraintPanel.Frame");  // menus show the same texts
}

QORGenericAutoCstView::~QORGenericAutoCstView() {
  for (Choice& choice : choices) {
    if (!choice.listener) continue;
    choice.listener->RemoveAllData();
    delete choice.listener;
  }
}

void QORGenericAutoCstView::Initialize() {
  qor::DialogTrace().Put("QORGenericAutoCstView::Initialize\n");
  QORListValQORUnicodeString names;
  CstTypeListToDisplay(AutoCst_All, names);
  if (style != AutoCstView_RadioButtons && style != AutoCstView_CheckButtons) {
    auto* error = new QORDlgNotify(this, GetName() + "_ErrorMessage", ErrorStyle);
    error->DisplayBlocked("Invalid Panel Style Option", "Calling Arguments");
    error->RequestDelayedDestruction();
    return;
  }
  for (const QORUnicodeString& name : names) {
    Choice choice;
    choice.name = name;
    if (style == AutoCstView_CheckButtons)
      choice.check = new QORDlgCheckButton(frame, name.ConvertToChar());
    else
      choice.radio = new QORDlgRadioButton(frame, name.ConvertToChar());
    TitleByType(*choice.GetButton());
    choice.GetButton()->SetSensitivity(Insensitive);
    choices.push_back(choice);
  }
}

// Two rows, the first longer by one when the number is odd. More rows where those would cover the tree of a small
// screen.
void QORGenericAutoCstView::Build() {
  constexpr int mostInRow = 6;
  int count = int(choices.size()), rows = std::max(2, (count + mostInRow - 1) / mostInRow);
  int inRow = (count + rows - 1) / rows;
  for (int i = 0; i < count; ++i) {
    QORDlgStateButton* button = choices[std::size_t(i)].GetButton();
    AddAnalyseNotificationCB(
        button, button->GetModifyNotification(),
        style == AutoCstView_CheckButtons ? &QORGenericAutoCstView::OnChkBChange : &QORGenericAutoCstView::OnRadBChange,
        button);
    button->SetCell({.row = i / inRow, .column = 1 + i % inRow, .justification = QORDlgCell::Across});
  }
}

void QORGenericAutoCstView::Build(const QORListValQORUnicodeString& possible) {
  Build();
  SetCstTypeList(possible);
}

// ---- the state of the buttons

QORGenericAutoCstView::Choice* QORGenericAutoCstView::FindChoice(const QORUnicodeString& name) {
  auto found = std::ranges::find_if(choices, [&](const Choice& choice) { return choice.name == name; });
  return found == choices.end() ? nullptr : &*found;
}

void QORGenericAutoCstView::SetCstTypeList(const QORListValQORUnicodeString& names) {
  for (const QORUnicodeString& name : names)
    if (Choice* choice = FindChoice(name)) choice->GetButton()->SetSensitivity(Sensitive);
}

void QORGenericAutoCstView::UncheckCstTypeList(const QORListValQORUnicodeString& names, int notify) {
  for (const QORUnicodeString& name : names)
    if (Choice* choice = FindChoice(name)) choice->GetButton()->SetState(QORDlgStateButton::Off, notify);
}

void QORGenericAutoCstView::ActivateCstType(const QORUnicodeString& name, int notify) {
  Choice* choice = FindChoice(name);
  if (!choice) return;
  choice->GetButton()->SetState(QORDlgStateButton::On, notify);
  choice->GetButton()->SetSensitivity(Sensitive);
}

void QORGenericAutoCstView::ActivateCstTypeList(const QORListValQORUnicodeString& names, int notify) {
  for (const QORUnicodeString& name : names) ActivateCstType(name, notify);
}

QORListValQORUnicodeString QORGenericAutoCstView::GetCstTypeList() const {
  QORListValQORUnicodeString names;
  for (const Choice& choice : choices)
    if (choice.GetButton()->IsOn()) names.Append(choice.name);
  return names;
}

QORListValQORUnicodeString QORGenericAutoCstView::GetModifiedCstTypeList(int state) const {
  QORListValQORUnicodeString names;
  for (const Choice& choice : choices)
    if (choice.modified && choice.GetButton()->GetState() == state) names.Append(choice.name);
  return names;
}

// ---- what they do

QORButtonListener* QORGenericAutoCstView::ListenerFor(const QORUnicodeString& name) {
  Choice* choice = FindChoice(name);
  if (choice && choice->check && !choice->listener) choice->listener = CreateListener(choice->check);
  return choice ? choice->listener : nullptr;
}

int QORGenericAutoCstView::AddWhenCheckedData(const QORUnicodeString& name, QORChangeCstData* data) {
  QORButtonListener* listener = ListenerFor(name);
  if (listener) listener->AddWhenCheckedData(data);
  return bool(listener);
}

int QORGenericAutoCstView::AddWhenUncheckedData(const QORUnicodeString& name, QORChangeCstData* data) {
  QORButtonListener* listener = ListenerFor(name);
  if (listener) listener->AddWhenUncheckedData(data);
  return bool(listener);
}

void QORGenericAutoCstView::OnChkBChange(QORCommand*, QORNotification*, void* button) { OnChange(button); }

void QORGenericAutoCstView::OnRadBChange(QORCommand*, QORNotification*, void* button) { OnChange(button); }

void QORGenericAutoCstView::OnChange(void* button) {
  for (Choice& choice : choices) {
    if (choice.GetButton() != button) continue;
    choice.modified = true;
    if (choice.listener) choice.listener->DoWhenModified(nullptr, nullptr);
  }
}

QORListValQORBaseUnknown_var QORGenericAutoCstView::ListNewConstraints() const {
  QORListValQORBaseUnknown_var constraints;
  for (const Choice& choice : choices)
    if (auto* listener = dynamic_cast<ConstraintListener*>(choice.listener)) listener->ListNewConstraints(constraints);
  return constraints;
}
