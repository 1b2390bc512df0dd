// Windows on products and what they share.
#include <gtest/gtest.h>

#include <memory>
#include <sstream>

#include "SceneModel/navigator/QORVMKWindow.h"
#include "SceneModel/navigator/view_model.h"
#include "TagCore/interfaces/QORIPersistent3DMarker.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/QORISpecObject.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORIPersistentCamera.h"
#include "scene/QORIVMKViewModel.h"
#include "scene/viewers/QORViewer.h"

namespace {
struct Navigator : testing::Test {
  Navigator() { Play("new QORProduct Frame.QORProduct"); }

  ~Navigator() override {
    while (QORFrmEditor::GetCurrentEditor()) Play("close");
  }

  void Play(const std::string& lines) {
    std::istringstream script(lines);
    EXPECT_TRUE(driver.Play(script, "test")) << std::exchange(log, std::ostringstream()).str();
  }

  static QORDocument_var Document() { return QORFrmEditor::GetCurrentEditor()->GetDocument(); }

  static QORVMKWindow& Window() {
    return dynamic_cast<QORVMKWindow&>(*QORFrmLayout::GetCurrentLayout()->GetCurrentWindow());
  }

  static void Draw(const QORRawColldouble& line) {
    qor::Turn::Get().Input(
        [&] { QORMarkerController::GetCurrentController()->AddMarker(QOR2DMarkerLine, line, line.Size() / 2, ""); });
  }

  static bool IsWhite(int x, int y) {  // pixels from the middle
    const QORPixelImage& image = QORViewer::GetCurrentViewer()->GetImage();
    return image.GetPixel(image.GetWidth() / 2 + x, image.GetHeight() / 2 + y)[0] == 255;
  }

  static std::vector<unsigned char> Picture() {
    const QORPixelImage& image = QORViewer::GetCurrentViewer()->GetImage();
    return {image.GetPixels(), image.GetPixels() + image.GetWidth() * image.GetHeight() * image.GetBytesPerPixel()};
  }

  std::ostringstream log;
  qor::Driver driver{log};
};
}  // namespace

TEST_F(Navigator, AllWindowsOnAProductShowOneView) {
  EXPECT_FALSE(navigator::FindViewModel(Document())) << "nobody needed it";
  Play("start CreateCamera\nundo");
  QORBaseUnknown_var view = Window().GiveRootElement();
  EXPECT_EQ(view, navigator::FindViewModel(Document()));
  Play("start CreateCamera");
  Draw({10, 10, 30, 10});
  EXPECT_TRUE(IsWhite(80, 40));

  Play("start NewWindow");
  EXPECT_EQ(Window().GiveRootElement(), view);
  EXPECT_FALSE(IsWhite(80, 40)) << "it looks through no camera yet";
  Play("edit Frame\\Cameras\\Camera.1");
  EXPECT_TRUE(IsWhite(80, 40));
  qor::Turn::Get().Input([] { QORViewer::GetCurrentViewer()->TurnView(0.1f, 0); });
  EXPECT_FALSE(IsWhite(80, 40));
  qor::Turn::Get().Input([] { Window().DeleteWindow(); });
  EXPECT_TRUE(IsWhite(80, 40)) << "the first window still does";
  Play("undo");
  EXPECT_FALSE(IsWhite(80, 40));
}

// Texts in space need no camera.
TEST_F(Navigator, ViewsHoldWhatIsAddedToThem) {
  const std::vector<unsigned char> bare = Picture();
  QORI3DMarker_var note;
  qor::Turn::Get().Input([&] {
    note = qor::Take(QORIPersistent3DMarker_var(Document())->CreateMarker());
    note->SetText("burr");
    note->SetPosition({-58, -58, 442});  // before the eye: nothing else is there to come into view
    QORBaseUnknown_var view = Window().GiveRootElement();
    note->SetRoot(view);
    QORIVMKViewModel_var(view)->AddObject(nullptr);
    QORIVMKViewModel_var(view)->AddObject(note);
  });
  EXPECT_TRUE(Picture() != bare);
  Play("undo");
  EXPECT_TRUE(Picture() == bare);
  Play("redo");
  EXPECT_TRUE(Picture() != bare);
}

TEST_F(Navigator, SelectedCamerasAreTold) {
  struct Listener : QOREventSubscriber {
    void OnCamera(const char* event, void* camera, QORNotification*, void*, long) {
      heard += std::string(event).substr(strlen("QORFrmCameraEventsCAMERA_")) + " " +
               static_cast<QORICamera*>(camera)->GetCameraName().ToUtf8() + "\n";
    }

    std::string heard;
  } listener;

  for (const char* event :
       {QORFrmCameraEvents::CAMERA_SELECTED, QORFrmCameraEvents::CAMERA_ACTIVATED, QORFrmCameraEvents::CAMERA_DELETED,
        QORFrmCameraEvents::CAMERA_RENAMED, QORFrmCameraEvents::CAMERA_CREATED})
    listener.AddCallback(QORFrmLayout::GetCurrentLayout(), event, &Listener::OnCamera);
  Play(
      "start CreateCamera\nselect Frame\\Cameras\\Camera.1\nstart RenameCamera\n"
      "set RenameCameraDialog/CameraName \" \"\npress RenameCameraDialog/OK\n"
      "expect message \"A name is missing. Blanks alone are none.\"\n"
      "set RenameCameraDialog/CameraName Top\npress RenameCameraDialog/OK\nedit Frame\\Cameras\\Top");
  qor::Turn::Get().Input([] {
    QORIPersistentCamera_var cameras = Document();
    cameras->RemoveCamera(cameras->GetCameras()[1]);
  });
  EXPECT_EQ(listener.heard,
            "CREATEDEvt Camera.1\nSELECTEDEvt Camera.1\nRENAMEDEvt Top\nACTIVATEDEvt Top\nDELETEDEvt Top\n");
}
