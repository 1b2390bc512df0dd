// A part of the screen becomes a movie, seen by a player.
#include "FrameGrab/dialogs/FrameGrabDialog2.h"
#include "commands/scenarios/driver.h"
#include "movies/testing/Studio.h"
#include "panels/main_window.h"
#include "scene/images/ScriptedScreen.h"

struct ScreenMovie : Studio {
  ScreenMovie() { qor::SetScreen(&screen); }

  void Play(const std::string& script) {
    std::istringstream lines(script);
    EXPECT_TRUE(driver.Play(lines, "test")) << log.str();
  }

  std::ostringstream log;
  qor::Driver driver{log};
  qor::ScriptedScreen screen{700, 500, {{0, 0, 700, 500}}};
  QORViewer* viewer = new QORViewer(qor::MainWindow(), "View", 0, 64, 48);
};

TEST_F(ScreenMovie, AnAreaDraggedFromRightToLeft) {
  NEEDS_PLAYER();
  using qor::ScreenMouse;
  (new FrameGrabDialog2(qor::MainWindow(), "Recorder", viewer))->SetVisibility(QORDialog::Shown);
  for (const ScreenMouse& mouse : std::initializer_list<ScreenMouse>{
           {ScreenMouse::LeftDown, 300, 200}, {ScreenMouse::Moved, 250, 220}, {ScreenMouse::LeftUp, 199, 143}})
    screen.Say(mouse);
  Play(
      "press Recorder/Record\ncheck VideoConfigureDialog/TimerEvent 0\ncheck VideoConfigureDialog/Area\npress "
      "VideoConfigureDialog/Select");
  Play(
      "line VideoConfigureDialog/VideoFileTypeCombo 0\ncheck VideoConfigureDialog/SeqNumberMode 0\nset "
      "VideoConfigureDialog/Editor " +
      Path("area.avi"));
  Play("press VideoConfigureDialog/OK");
  for (int frame = 0; frame < 3; ++frame) QORApplication::MainApplication()->Input([&] { viewer->Draw(); });
  Play("press Recorder/Stop");
  EXPECT_FALSE(screen.GetFrame());

  constexpr int width = 101, height = 57, cursor = qor::ScriptedScreen::CursorSize;
  std::string shown =
      Output("ffmpeg -nostdin -v error -xerror -i '" + Path("area.avi") + "' -f rawvideo -pix_fmt rgb24 -");
  ASSERT_EQ(shown.size(), 3u * width * height * 3);
  int wrong = 0;
  for (int frame = 0; frame < 3; ++frame)
    for (int y = 0; y < height; ++y)
      for (int x = 0; x < width; ++x) {
        unsigned char wanted[] = {255, 255, 255};
        if (x >= cursor || y >= cursor) qor::ScriptedScreen::GetColour(199 + x, 143 + y, wanted);
        const char* pixel = &shown[std::size_t((frame * height + y) * width + x) * 3];
        wrong += !std::equal(wanted, wanted + 3, reinterpret_cast<const unsigned char*>(pixel));
      }
  EXPECT_EQ(wrong, 0);
}
