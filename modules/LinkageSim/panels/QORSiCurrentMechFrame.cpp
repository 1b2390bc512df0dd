#include "LinkageSim/panels/QORSiCurrentMechFrame.h"

#include "LinkageSim/checks/SimuTrace.h"
#include "features/LifeCycleObject.h"
#include "features/QORISpecObject.h"
#include "neighbours/kinematics/mechanisms.h"

QORSiCurrentMechFrame::QORSiCurrentMechFrame(QORDialog* parent, const QORString& name)
    : QORDlgFrame(parent, name, 0xc0001),
      newMechanism(new QORDlgPushButton(this, "NewMechButton")),
      label(new QORDlgLabel(this, "MechanismLabel")),
      combo(new QORDlgCombo(this, "ComboListMeca", 0x40000)),
      separator(new QORDlgSeparator(this, "Separator1", 0x40000)),
      current(GetSelectedMechanism()) {
  SimuTrace trace("QORSiCurrentMechFrame", "QORSiCurrentMechFrame");
  SelectAlone(nullptr);
  AddAnalyseNotificationCB(combo, combo->GetSelectNotification(), &QORSiCurrentMechFrame::evt_ComboMecaSelected);
  AddAnalyseNotificationCB(combo, combo->GetDropNotification(), &QORSiCurrentMechFrame::evt_ComboListDropped);
  AddAnalyseNotificationCB(newMechanism, newMechanism->GetActivateNotification(),
                           &QORSiCurrentMechFrame::evt_NewMechButtonPushed);

  mechanisms = QORSiKiServices::GetGen8MecaList();
  for (const QORISiMechanism_var mechanism : mechanisms) combo->SetLine(mechanism->GetName());
  if (mechanisms.Size()) {
    combo->SetSelect(0);
    SelectCurrentLine();
    if (!current) current = mechanisms[1];
  }

  label->SetCell({0, 0, 1, 1, QORDlgCell::Right});
  combo->SetCell({0, 1, 1, 1, QORDlgCell::Across});
  combo->SetVisibleTextWidth(15);
  combo->SetVisibleTextHeight(5);
  newMechanism->SetCell({0, 2, 1, 1, QORDlgCell::Whole});
  separator->SetCell({1, 0, 1, 3, QORDlgCell::Across});
  SetColumnResizable(1);
  SetColumnResizable(2);
  SetVisibility(Shown);
}

const char* QORSiCurrentMechFrame::GetResourceFilename(int level) {
  return level ? QORDlgFrame::GetResourceFilename(level - 1) : "QORSiCurrentMechFrame";
}

void QORSiCurrentMechFrame::UpdateMechanismList() {
  SimuTrace trace("QORSiCurrentMechFrame", "UpdateMechanismList");
  mechanisms = QORSiKiServices::GetGen8MecaList();
  combo->ClearLines();
  for (const QORISiMechanism_var mechanism : mechanisms) combo->SetLine(mechanism->GetName());
  if (mechanisms.Size()) combo->SetSelect(mechanisms.Size() - 1);
}

void QORSiCurrentMechFrame::SelectCurrentLine() {
  if (int place = current ? mechanisms.Locate(current) : 0) combo->SetSelect(place - 1);
}

void QORSiCurrentMechFrame::GetComboNotification(QORCommand*& sender, QORNotification*& notification) {
  SimuTrace trace("QORSiCurrentMechFrame", "GetComboNotification");
  sender = combo;
  notification = combo->GetSelectNotification();
}

void QORSiCurrentMechFrame::evt_ComboMecaSelected(QORCommand*, QORNotification*, void*) {
  SimuTrace trace("QORSiCurrentMechFrame", "evt_ComboMecaSelected");
  mechanisms = QORSiKiServices::GetGen8MecaList();
  int place = combo->GetSelect() + 1;
  if (place >= 1 && place <= mechanisms.Size()) current = mechanisms[place];
}

void QORSiCurrentMechFrame::evt_NewMechButtonPushed(QORCommand*, QORNotification*, void*) {
  SimuTrace trace("QORSiCurrentMechFrame", "evt_NewMechButtonPushed");
  created.Append(CreateOneMechanism());
  UpdateMechanismList();
  if (!mechanisms.Size()) return;
  current = mechanisms[mechanisms.Size()];
  combo->SetSelect(mechanisms.Size() - 1, 1);  // the command hears of the choice
}

// An undo may have removed some of them already.
void QORSiCurrentMechFrame::RemoveCreatedMechanisms() {
  SimuTrace trace("QORSiCurrentMechFrame", "RemoveCreatedMechanisms");
  for (const QORBaseUnknown_var& mechanism : created) {
    if (!mechanism || mechanism->IsNull()) continue;
    QORBaseUnknown_var father = QORISpecObject_var(mechanism)->GetFather();
    LifeCycleObject_var(mechanism)->remove(0);
    QORSiMuDeleteModelEvent(mechanism, father);
    QORSiMuModifSpecEvent(father);
  }
}
