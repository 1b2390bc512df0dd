#include "FrameGrab/dialogs/QORMMediaTurnTableDialog.h"

#include "FrameGrab/dialogs/FrameGrabConfigureDialog.h"
#include "NumKit/QORMathConstants.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORDlgScrollBar.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/representations/QOR4x4Matrix.h"

int QORMMediaTurnTableDialog::_nInstance = 0;

static const struct {
  const char *name, *title;
  QORMathVectorf axis;
} axes[] = {{"AxisXRButton", "X", {1, 0, 0}}, {"AxisYRButton", "Y", {0, 1, 0}}, {"AxisZRButton", "Z", {0, 0, 1}}};

QORMMediaTurnTableDialog::QORMMediaTurnTableDialog(QORDialog* parent, const QORString& name, QORViewer* viewer,
                                                   unsigned long)
    : QORDlgDialog(parent, name), MovieMaker(*this, viewer, FrameGrabConfigureDialog::GetSettings()) {
  ++_nInstance;
  AddResourcePath("QORMMediaTurnTableDialog", "");
  SetTitle("TurnTable Controls");
  SetLeftOpen();
  CreateControls();
  for (QORNotification* end : {GetOKNotification(), GetCancelNotification(), GetWindowCloseNotification()})
    Hear(this, end, [this](QORCommand*, QORNotification*, void*) { cb_Destroy(); });
}

// ---- controls

QORDlgPushButton* QORMMediaTurnTableDialog::CreateButton(QORDialog* parent, const char* name, const char* icon,
                                                         void (QORMMediaTurnTableDialog::*pressed)()) {
  auto* button = new QORDlgPushButton(parent, name);
  button->SetIconName(icon);
  Hear(button, button->GetActivateNotification(),
       [this, pressed](QORCommand*, QORNotification*, void*) { (this->*pressed)(); });
  return button;
}

QORDlgScrollBar* QORMMediaTurnTableDialog::CreateBar(QORDialog* parent, const char* label, const char* title,
                                                     const char* name, int from, int to, int position,
                                                     void (QORMMediaTurnTableDialog::*moved)()) {
  (new QORDlgLabel(parent, label))->SetTitle(title);
  auto* bar = new QORDlgScrollBar(parent, name);
  bar->SetRange(from, to);
  bar->SetPosition(position);
  bar->SetBoxSize(1);
  Hear(bar, bar->GetModifyNotification(), [this, moved](QORCommand*, QORNotification*, void*) { (this->*moved)(); });
  return bar;
}

void QORMMediaTurnTableDialog::CreateControls() {
  using Dialog = QORMMediaTurnTableDialog;
  auto* controls = new QORDlgFrame(this, "TurnTableCtrl");
  controls->SetTitle("Controls");
  auto *first = new QORDlgFrame(controls, "SpeedFrame"), *second = new QORDlgFrame(controls, "SpeedFrame");

  startButton = CreateButton(controls, "StartButton", "I_VCPlay", &Dialog::cb_StartCmd);
  stopButton = CreateButton(controls, "StopButton", "I_VCStop", &Dialog::cb_StopCmd);
  stopButton->SetSensitivity(Insensitive);
  startButton->SetCell({0, 0});
  stopButton->SetCell({0, 1});
  int column = 2;
  for (const auto& one : axes) {
    auto* radio = new QORDlgRadioButton(controls, one.name);
    radio->SetTitle(one.title);
    radio->SetCell({0, column++});
    if (&one == axes) radio->SetState(QORDlgRadioButton::On);
    Hear(radio, radio->GetModifyNotification(), [this](QORCommand*, QORNotification*, void*) { cb_AxisRButton(); });
  }

  first->SetCell({1, 0, 1, 3});
  rotationBar = CreateBar(first, "SpeedRotateLabel", "Speed Rotation", "SpeedRotationScroll", 0, 40, 5,
                          &Dialog::cb_SpeedRotation);
  recordingBar = CreateBar(first, "SpeedRecordingLabel", "Capture Rate", "SpeedRecordingScroll", 6, 12, 8,
                           &Dialog::cb_SpeedRecording);
  second->SetCell({1, 3, 1, 2});
  CreateButton(second, "VideoSettingButton", "I_Properties", &Dialog::cb_VideoSettings)->SetCell({0, 0});
  recordButton = CreateButton(second, "RecordButton", "I_VCRecord", &Dialog::cb_RecordCmd);
  recordButton->SetCell({0, 1});
}

void QORMMediaTurnTableDialog::ShowState(int canStart, const char* recordIcon) {
  startButton->SetSensitivity(canStart ? Sensitive : Insensitive);
  stopButton->SetSensitivity(canStart ? Insensitive : Sensitive);
  recordButton->SetIconName(recordIcon);
}

void QORMMediaTurnTableDialog::cb_AxisRButton() {
  axis = {0, 0, 0};  // which turns as X does
  for (const auto& one : axes)
    if (static_cast<QORDlgRadioButton*>(Find(one.name))->IsOn()) axis = one.axis;
}

void QORMMediaTurnTableDialog::cb_SpeedRotation() {
  angle = rotationBar->GetPosition() * 40.0 / rotationBar->GetRange().second;
}

// Both timers keep one pace while the user records.
void QORMMediaTurnTableDialog::cb_SpeedRecording() {
  recordingPeriod = recordingBar->GetPosition() * 100;
  if (!recording.IsOn()) return;
  rotationPeriod = recordingPeriod;
  TurnTableOn();
  RecordingOn();
}

// ---- turning

void QORMMediaTurnTableDialog::TurnTableOn() {
  turnTable.Start(rotationPeriod, [this] { Rotate(); });
}

void QORMMediaTurnTableDialog::Rotate() {
  if (!viewer) return;
  QORMathVectorf rotation = axis;
  rotation.Normalize();
  QOR3DViewpoint& space = *viewer->GetMain3DViewpoint();
  space.Multiply(QOR4x4Matrix(rotation * float(angle * QOR2PI / 360), space.GetTarget()));
}

void QORMMediaTurnTableDialog::cb_StartCmd() {
  if (turnTable.IsOn()) return;
  TurnTableOn();
  ShowState(0, "I_VCRecord");
}

// ---- recording

void QORMMediaTurnTableDialog::RecordingOn() {
  recording.Start(recordingPeriod, [this] { RecordArea(); });
}

// The table turns at the pace of the frames meanwhile.
void QORMMediaTurnTableDialog::cb_RecordCmd() {
  if (recording.IsOn() || !viewer) return;
  ShowState(0, "I_VCRecordSel");
  FrameGrabConfigureDialog::GetSettings().LeaveLastMovie();
  GetConfigParameters();
  float width, height;
  viewer->GetGraphicSize(&width, &height);
  if (!StartMovie(int(width), int(height) - bottomRows)) return;
  savedRotationPeriod = rotationPeriod;
  rotationPeriod = recordingPeriod;
  TurnTableOn();
  RecordingOn();
}

void QORMMediaTurnTableDialog::RecordArea() {
  if (!viewer) return;
  float width, height;
  viewer->GetGraphicSize(&width, &height);
  std::unique_ptr<QORPixelImage> image(
      viewer->GetSupport()->GrabPixelImage(0, bottomRows, width, height - float(bottomRows)));
  if (image && AddFrame(*image))
    manager->SetMessage(QORUnicodeString("Recording:") + movieName + " / " + std::to_string(frameCounter++));
  viewer->Draw();
}

void QORMMediaTurnTableDialog::cb_StopCmd() {
  if (recording.IsOn()) {
    rotationPeriod = savedRotationPeriod;
    manager->SetMessage("");  // its document may close while it tells of its frames
  }
  turnTable.Stop();
  recording.Stop();
  frameCounter = 1;
  ShowState(1, "I_VCRecord");
  if (!EndMovie() && !errorStop) ShowNotRecorded();
}

void QORMMediaTurnTableDialog::cb_Destroy() {
  cb_StopCmd();
  RequestDelayedDestruction();
}
