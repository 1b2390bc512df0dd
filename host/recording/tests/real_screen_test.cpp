// Choosing an area of a real screen with a real mouse. The test starts a screen that nobody sees, and itself on it.
#include <gtest/gtest.h>

#include <QApplication>
#include <QLabel>
#include <QTimer>
#include <cstdlib>
#include <filesystem>
#include <sstream>

#include "ReelCore/QORMMediaXGrab.h"
#include "commands/scenarios/driver.h"
#include "scene/images/ScriptedScreen.h"
#include "window/Desk.h"

static int ShowMyselfElsewhere() {
  std::string itself = std::filesystem::read_symlink("/proc/self/exe");
  return std::system(("ON_REAL_SCREEN=1 QT_QPA_PLATFORM=xcb xvfb-run -a -s '-screen 0 800x600x24' '" + itself +
                      "' --gtest_filter=RealScreen.*")
                         .c_str());
}

// A window in which each colour tells its place on the screen.
static void ShowPlaces(QLabel& label) {
  QImage places(700, 500, QImage::Format_RGB888);
  for (int y = 0; y < places.height(); ++y)
    for (int x = 0; x < places.width(); ++x) qor::ScriptedScreen::GetColour(x, y, places.scanLine(y) + 3 * x);
  label.setPixmap(QPixmap::fromImage(places));
  label.setWindowFlag(Qt::FramelessWindowHint);
  label.setGeometry(0, 0, places.width(), places.height());
  label.show();
}

static void LetPaint() {
  QEventLoop moment;
  QTimer::singleShot(300, &moment, &QEventLoop::quit);
  moment.exec();
}

// How many pixels of the area differ from what the window shows; the cursor hides some in a corner.
static int CountOthers(QORMMediaXGrab& grab) {
  constexpr int left = 199, top = 143, width = 101, height = 57, cursor = 25;
  std::unique_ptr<QORPixelImage> image(grab.GetXGrabPixelImage());
  if (image->GetWidth() != width || image->GetHeight() != height) return -1;
  int others = 0;
  for (int y = 0; y < height; ++y)
    for (int x = y < cursor ? cursor : 0; x < width; ++x) {
      unsigned char colour[3];
      qor::ScriptedScreen::GetColour(left + x, top + y, colour);
      others += !std::equal(colour, colour + 3, image->GetPixel(x, height - 1 - y));
    }
  return others;
}

// The frame lies around the area, so that pictures of that show nothing of it.
static bool IsFramed() {
  std::unique_ptr<QORPixelImage> above(qor::GetScreen()->Grab({250, 142, 251, 143}));
  unsigned char colour[3];
  qor::ScriptedScreen::GetColour(250, 142, colour);
  return !std::equal(colour, colour + 3, above->GetPixel(0, 0));
}

TEST(RealScreen, AnAreaIsDraggedWithTheMouse) {
  if (!std::getenv("ON_REAL_SCREEN")) {
    if (std::system("command -v Xvfb xvfb-run >/dev/null && command -v xdotool >/dev/null") != 0)
      GTEST_SKIP() << "xvfb or xdotool is not installed";
    EXPECT_EQ(ShowMyselfElsewhere(), 0);
    return;
  }
  std::ostringstream log;
  qor::Driver driver(log);
  qor::Desk desk;
  QLabel places;
  ShowPlaces(places);
  LetPaint();
  ASSERT_EQ(std::system("(sleep 1; xdotool mousemove 300 200 mousedown 1; sleep 0.2; xdotool mousemove 250 220;"
                        " sleep 0.2; xdotool mousemove 199 143; sleep 0.2; xdotool mouseup 1) &"),
            0);
  QORMMediaXGrab grab;
  ASSERT_TRUE(grab.XGrabAreaRectangle());
  EXPECT_EQ(CountOthers(grab), 0);

  EXPECT_TRUE(grab.SetXGrabAreaVisible());
  LetPaint();
  EXPECT_TRUE(IsFramed());
  EXPECT_TRUE(grab.XGrabAreaRectangleFromLastSelection());
  EXPECT_EQ(CountOthers(grab), 0);
  EXPECT_TRUE(grab.SetXGrabAreaHiden());
  LetPaint();
  EXPECT_FALSE(IsFramed());
  EXPECT_TRUE(grab.XGrabAreaRectangleFromLastSelection());
  EXPECT_EQ(CountOthers(grab), 0);
}
