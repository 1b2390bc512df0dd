#include "FrameGrab/dialogs/FrameGrabConfigureDialog2.h"

#include <cmath>
#include <memory>

#include "FrameGrab/dialogs/FrameGrabDialog2.h"
#include "features/QORISpecObject.h"
#include "panels/QORDlgRadioButton.h"
#include "panels/QORDlgTabContainer.h"
#include "scene/QOR2DBagRep.h"
#include "scene/QOR2DImagePixelRep.h"
#include "scene/QOR2DViewpoint.h"
#include "scene/QORNavigation2DViewer.h"
#include "system/files.h"

int FrameGrabConfigureDialog2::_oldIncludeCursorState = QORDlgCheckButton::On;
int FrameGrabConfigureDialog2::_oldPostCompressCursorState = QORDlgCheckButton::On;
int FrameGrabConfigureDialog2::_cTimerRecording = 1000;
int FrameGrabConfigureDialog2::_eventCaptureMode = EachDrawing;

// What the radio buttons choose. The preview shows at once what needs no choice on the screen; that comes with
// "Select".
struct FrameGrabConfigureDialog2::Region {
  const char *name, *title;
  GrabMode atOnce, selected;
  bool chosenOnScreen;
};

const FrameGrabConfigureDialog2::Region FrameGrabConfigureDialog2::regions[] = {
    {"Viewer", "Viewer", GrabViewer, GrabViewer, false},
    {"Window", "Window", GrabActiveWindow, GrabWindow, true},
    {"Area", "Area", GrabViewer, GrabArea, true},
    {"FullScreen", "Full Screen", GrabFullScreen, GrabFullScreen, false},
};

FrameGrabConfigureDialog2::FrameGrabConfigureDialog2(QORDialog* parent, const QORString& name,
                                                     FrameGrabManager* manager, QORMMediaXGrab* grabber, unsigned long)
    : VideoSettingsDialog(parent, name, manager, GetSettings()), grabber(grabber) {
  QORUnicodeString movieName;
  QORString temporary;
  FrameGrabDialog2::GetDefaultMovieName(movieName);
  QORGetTempDirectory(temporary);
  SetDefaults(movieName, GetCurrentDirectoryW(temporary.Characters()));

  auto* video = new QORDlgFrame(new QORDlgFrame(this, "Video"), "VideoDefine");
  auto* advanced = new QORDlgPushButton(BuildVideoType(video), "Advanced");  // does nothing yet
  advanced->SetCell({0, 2});
  advanced->SetVisibility(Hidden);
  BuildVideoIdent(video);

  auto* tabs = new QORDlgTabContainer(this, "TabContainer");
  auto* frame = new QORDlgFrame(new QORDlgTabPage(tabs, "Capture"), "Frame1");
  BuildOptions(frame);
  BuildRegion(frame);
  auto* postCompression =
      new QORDlgCheckButton(BuildMovieSetup(new QORDlgTabPage(tabs, "Movie")), "PostCompressionMode");
  postCompression->SetState(_oldPostCompressCursorState);
  postCompression->SetVisibility(Hidden);
  AddAnalyseNotificationCB(postCompression, postCompression->GetModifyNotification(),
                           &FrameGrabConfigureDialog2::cb_PostCompression);
  if (grabber) {
    grabber->SetGrabMode(mode);
    SetViewerWithCurrentCaptureMode(0);
  }
  Begin();
}

const char* FrameGrabConfigureDialog2::GetResourceFilename(int level) {
  return level == 0 ? "FrameGrabConfigureDialog2" : VideoSettingsDialog::GetResourceFilename(level - 1);
}

void FrameGrabConfigureDialog2::BuildOptions(QORDialog* parent) {
  auto* frame = new QORDlgFrame(parent, "Options");
  frame->SetCell({0, 0});
  timerButton = new QORDlgCheckButton(frame, "TimerEvent");
  timerButton->SetTitle("Timer");
  timerButton->SetCell({0, 0});
  timerButton->SetState(IsEventTimer() ? QORDlgCheckButton::On : QORDlgCheckButton::Off);
  timerSpinner = new QORDlgSpinner(frame, "TimerSpinner");
  timerSpinner->SetFormat("%.0f %ms");
  timerSpinner->SetRange(0, 10000, 1000);
  timerSpinner->SetVisibleTextWidth(6);
  timerSpinner->SetValue(_cTimerRecording);
  timerSpinner->SetSensitivity(IsEventTimer() ? Sensitive : Insensitive);
  timerSpinner->SetCell({0, 1});
  auto* cursor = new QORDlgCheckButton(frame, "IncludeCursor");
  cursor->SetState(_oldIncludeCursorState);
  cursor->SetCell({1, 0, 1, 2});
  AddAnalyseNotificationCB(timerButton, timerButton->GetModifyNotification(),
                           &FrameGrabConfigureDialog2::cb_captureEventTimer);
  AddAnalyseNotificationCB(timerSpinner, timerSpinner->GetModifyNotification(),
                           &FrameGrabConfigureDialog2::cb_ChangeTimerRecording);
  AddAnalyseNotificationCB(cursor, cursor->GetModifyNotification(), &FrameGrabConfigureDialog2::cb_CaptureCursor);
}

void FrameGrabConfigureDialog2::BuildRegion(QORDialog* parent) {
  auto* frame = new QORDlgFrame(parent, "Region");
  frame->SetCell({0, 1});
  int row = 0;
  for (const Region& region : regions) {
    auto* radio = new QORDlgRadioButton(frame, region.name);
    radio->SetTitle(region.title);
    radio->SetCell({row, 0});
    if (row++ == 0) radio->SetState(QORDlgRadioButton::On);
    AddAnalyseNotificationCB(radio, radio->GetModifyNotification(), &FrameGrabConfigureDialog2::cb_Region,
                             const_cast<Region*>(&region));
  }
  selectButton = new QORDlgPushButton(frame, "Select");
  selectButton->SetSensitivity(Insensitive);
  selectButton->SetCell({0, 1});
  preview = new QORNavigation2DViewer(frame, "XGrabiewer", 0, 100, 100);
  preview->SetFather(this);
  preview->SetRectDimensions(100, 100);
  preview->SetBackground(0, 0, 0);
  preview->SetCell({1, 1, row - 1, 1});
  pictures = new QOR2DBagRep;
  preview->AddRep(qor::Take(pictures));
  AddAnalyseNotificationCB(selectButton, selectButton->GetActivateNotification(),
                           &FrameGrabConfigureDialog2::cb_DoGrab);
}

// ---- what is taken

void FrameGrabConfigureDialog2::cb_Region(QORCommand* radio, QORNotification*, void* data) {
  if (!static_cast<QORDlgRadioButton*>(radio)->IsOn()) return;
  const Region& region = *static_cast<const Region*>(data);
  mode = region.atOnce;
  cb_DoGrab(nullptr, nullptr, nullptr);
  mode = region.selected;
  selectButton->SetSensitivity(region.chosenOnScreen ? Sensitive : Insensitive);
}

void FrameGrabConfigureDialog2::cb_DoGrab(QORCommand*, QORNotification*, void*) {
  if (!grabber) return;
  grabber->SetGrabMode(mode);
  SetViewerWithCurrentCaptureMode(0);
  if (auto* application = QORApplication::MainApplication()) application->UpdateDisplay();
}

void FrameGrabConfigureDialog2::SetViewerWithCurrentCaptureMode(int again) {
  if (!(again ? grabber->XGrabFromLastSelection() : grabber->XGrab(grabber->GetGrabMode()))) return;
  std::unique_ptr<QORPixelImage> image(grabber->GetXGrabPixelImage());
  if (!image) return;
  image->ChangeFormat(QORPixelImage::RGBA);
  pictures->RemoveAllChildren();
  pictures->AddChild(qor::Take(new QOR2DImagePixelRep(*image, {0, 0})));
  Reframe();
}

void FrameGrabConfigureDialog2::Reframe() {
  float width, height;
  preview->GetGraphicSize(&width, &height);
  const QORSupport& support = *preview->GetSupport();
  preview->GetMain2DViewpoint()->Reframe(width, height, support.GetMMInSupportUnit(), support.GetRatioWH());
}

// ---- options

void FrameGrabConfigureDialog2::cb_captureEventTimer(QORCommand*, QORNotification*, void*) {
  _eventCaptureMode = timerButton->IsOn() ? EachTick : EachDrawing;
  timerSpinner->SetSensitivity(IsEventTimer() ? Sensitive : Insensitive);
}

void FrameGrabConfigureDialog2::cb_ChangeTimerRecording(QORCommand*, QORNotification*, void*) {
  SetTimerRecording(int(std::ceil(timerSpinner->GetValue())));
}

// These two are only remembered.
void FrameGrabConfigureDialog2::cb_CaptureCursor(QORCommand* button, QORNotification*, void*) {
  _oldIncludeCursorState = static_cast<QORDlgCheckButton*>(button)->GetState();
}

void FrameGrabConfigureDialog2::cb_PostCompression(QORCommand* button, QORNotification*, void*) {
  _oldPostCompressCursorState = static_cast<QORDlgCheckButton*>(button)->GetState();
}
