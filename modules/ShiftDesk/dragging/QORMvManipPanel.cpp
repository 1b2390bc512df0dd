#include "ShiftDesk/dragging/QORMvManipPanel.h"

#include "panels/QORDlgFrame.h"
#include "products/QORAsmCout.h"

QOR_REGISTER(QORMvManipPanel, Implementation, "MoveUI")

namespace {
struct Mode {
  const char* button;
  const char* trace;
  int axis;  // x, y, z: that runs along the direction, stands on the plane, or is turned about; Picked: it is picked
};

constexpr int Picked = 3, PerType = 4;

// As they stand in the panel: one row for each type.
constexpr Mode ways[] = {{"TransX", "Tranlation on X", 0},   {"TransY", "Tranlation on Y", 1},
                         {"TransZ", "Tranlation on Z", 2},   {"TransAxis", "Tranlation on Axis", Picked},
                         {"TransXY", "Tranlation on XY", 2}, {"TransYZ", "Tranlation on YZ", 0},
                         {"TransXZ", "Tranlation on XZ", 1}, {"TransPlane", "Tranlation on Plane", Picked},
                         {"RotX", "Rotation on X", 0},       {"RotY", "Rotation on Y", 1},
                         {"RotZ", "Rotation on Z", 2},       {"RotAxis", "Rotation on Axis", Picked}};

int lastMode = 1;  // from 1, for the next panel
int lastConstrained = 0;

QORMathVector Axis(int number) { return {double(number == 0), double(number == 1), double(number == 2)}; }
}  // namespace

QORMvManipPanel::QORMvManipPanel(QORDialog* parent, const QORString& name, unsigned long style)
    : QORFrmDialog(parent, name, style | WithOK | WithCancel) {
  AddResourcePath("QORMvManipPanel", "QORMvManipPanel");
  SetRectPosition(6, 6);
  echo = new QORDlgLabel(this, "EchoLabel");
  echo->SetCell({0, 1});
  echoButton = new QORDlgRadioButton(this, "EchoButton");
  echoButton->SetCell({0, 0});
  echoButton->SetSensitivity(Insensitive);
  auto* frame = new QORDlgFrame(this, "ManipFrame", 0x40000);
  frame->SetCell({1, 0, 1, 2});
  for (int i = 0; i < int(modes.size()); ++i) {
    modes[i] = new QORDlgRadioButton(frame, ways[i].button);
    modes[i]->SetCell({i / PerType, i % PerType});
    AddAnalyseNotificationCB(modes[i], modes[i]->GetModifyNotification(), &QORMvManipPanel::SetManipButtonCB);
  }
  constrained = new QORDlgCheckButton(this, "MoveWithCstButton");
  constrained->SetCell({2, 0, 1, 2});
  constrained->SetState(lastConstrained ? QORDlgStateButton::On : QORDlgStateButton::Off);
  modes[lastMode - 1]->SetState(QORDlgStateButton::On);
  SetEchoButton(modes[lastMode - 1]);
  TakeGeometry(lastMode - 1);
  AddAnalyseNotificationCB(this, GetOKNotification(), &QORMvManipPanel::OkCB);
}

int QORMvManipPanel::GetChecked() const {
  for (int i = 0; i < int(modes.size()); ++i)
    if (modes[i]->IsOn()) return i;
  return 0;
}

QORMvManipPanel::Type QORMvManipPanel::GetManipType() const { return Type(GetChecked() / PerType); }

void QORMvManipPanel::TakeGeometry(int mode) {
  QORAsmCout trace("MvManipPanel", "TakeGeometry");
  trace << ways[mode].trace;
  if (ways[mode].axis == Picked) return;
  QORMathVector axis = Axis(ways[mode].axis);
  direction = QORMathDirection(axis);
  plane = QORMathPlane(QORMathPoint(), QORMathDirection(axis));
  line = QORMathLine(QORMathPoint(), axis);
}

void QORMvManipPanel::SetTranslationDirection(const QORMathDirection& picked) {
  direction = picked;
  lastMode = 4;
}

void QORMvManipPanel::SetTranslationPlane(const QORMathPlane& picked) {
  plane = picked;
  lastMode = 8;
}

void QORMvManipPanel::SetRotationLine(const QORMathLine& picked) {
  line = QORMathLine(picked.GetOrigin(), QORMathVector(picked.GetDirection()));
  lastMode = 12;
}

void QORMvManipPanel::SetEchoButton(const QORDlgRadioButton* chosen) {
  echo->SetTitle(chosen->GetResourceValueFromKey("ShortHelp"));
  echoButton->SetIconName(chosen->GetResourceFromKey("Icon"));
}

// Another way begins anew.
void QORMvManipPanel::SetManipButtonCB(QORCommand* button, QORNotification*, void*) {
  QORAsmCout trace("MvManipPanel", "SetManipButtonCB");
  auto* pressed = dynamic_cast<QORDlgRadioButton*>(button);
  if (pressed && !pressed->IsOn()) return;  // the one that goes out tells it too
  int mode = GetChecked();
  TakeGeometry(mode);
  SetEchoButton(modes[mode]);
  SendNotification(GetFather(), GetApplyNotification());
}

void QORMvManipPanel::OkCB(QORCommand*, QORNotification*, void*) {
  QORAsmCout trace("MvManipPanel", "OkCB");
  lastMode = GetChecked() + 1;
  lastConstrained = constrained->IsOn();
  SendNotification(GetFather(), GetOKNotification());
}
