// Pictures of the viewer and of what a user chooses on the screen.
#include <gtest/gtest.h>

#include "ReelCore/QORMMediaXGrab.h"
#include "scene/images/ScriptedScreen.h"

using qor::ScreenMouse;
using qor::ScreenRectangle;

struct Grabs : testing::Test {
  Grabs() { qor::SetScreen(&screen); }

  void Do(std::initializer_list<ScreenMouse> mouse) {
    for (const ScreenMouse& one : mouse) screen.Say(one);
  }

  // The area, upright, with the cursor where the mouse is, and without the frame that marks it.
  void ExpectPicture(const ScreenRectangle& area, const ScreenMouse& mouse) {
    std::unique_ptr<QORPixelImage> image(grab.GetXGrabPixelImage());
    ASSERT_TRUE(image);
    ASSERT_EQ(std::pair(image->GetWidth(), image->GetHeight()), std::pair(area.GetWidth(), area.GetHeight()));
    int wrong = 0;
    for (int y = area.top; y < area.bottom; ++y)
      for (int x = area.left; x < area.right; ++x) {
        unsigned char wanted[] = {255, 255, 255, 255};
        constexpr int size = qor::ScriptedScreen::CursorSize;
        bool cursor = x >= mouse.x && x < mouse.x + size && y >= mouse.y && y < mouse.y + size;
        if (!cursor) qor::ScriptedScreen::GetColour(x, y, wanted);
        wrong += !std::equal(wanted, wanted + 4, image->GetPixel(x - area.left, area.bottom - 1 - y));
      }
    EXPECT_EQ(wrong, 0);
  }

  QORInteractiveApplication application;
  const ScreenRectangle back{0, 0, 700, 500}, front{600, 400, 760, 550};
  qor::ScriptedScreen screen{700, 500, {back, front}};
  QORViewer viewer{nullptr, "viewer"};
  QORMMediaXGrab grab{&application, &viewer};
};

TEST_F(Grabs, AnAreaIsDraggedAndTakenAgain) {
  const ScreenRectangle area{199, 143, 300, 200};
  Do({{ScreenMouse::Moved, 310, 190},
      {ScreenMouse::LeftDown, 300, 200},
      {ScreenMouse::Moved, 250, 220},
      {ScreenMouse::LeftUp, 199, 143}});
  EXPECT_TRUE(grab.XGrab(GrabArea));
  const ScreenMouse left{ScreenMouse::LeftUp, 199, 143};
  ExpectPicture(area, left);
  EXPECT_FALSE(screen.GetFrame());

  for (int twice = 0; twice < 2; ++twice) {
    EXPECT_TRUE(grab.SetXGrabAreaVisible());
    EXPECT_EQ(screen.GetFrame(), area);
  }
  int width, height;
  EXPECT_TRUE(grab.GetXGrabAreaSize(width, height));
  EXPECT_EQ(std::pair(width, height), std::pair(101, 57));
  ExpectPicture(area, left);
  EXPECT_TRUE(grab.SetXGrabAreaHiden());
  EXPECT_FALSE(screen.GetFrame());

  EXPECT_FALSE(grab.XGrabAreaRectangle()) << "a right click chooses nothing";
  Do({{ScreenMouse::LeftDown, 9, 9}, {ScreenMouse::LeftUp, 9, 9}});
  EXPECT_FALSE(grab.XGrabAreaRectangle()) << "an empty area neither";
  EXPECT_TRUE(grab.XGrabFromLastSelection());
  ExpectPicture(area, {ScreenMouse::LeftUp, 9, 9});

  grab.SetGrabMode(GrabViewer);
  EXPECT_FALSE(grab.SetXGrabAreaVisible()) << "nothing of the screen is grabbed";
}

TEST_F(Grabs, AWindowIsPicked) {
  Do({{ScreenMouse::Moved, 10, 10},
      {ScreenMouse::LeftDown, 10, 10},
      {ScreenMouse::Moved, 620, 420},
      {ScreenMouse::LeftUp, 620, 420}});
  EXPECT_TRUE(grab.XGrab(GrabWindow));
  EXPECT_FALSE(screen.GetFrame());
  const ScreenRectangle seen{600, 400, 700, 500};  // the rest lies beside the screen
  ExpectPicture(seen, {ScreenMouse::LeftUp, 620, 420});
  EXPECT_TRUE(grab.SetXGrabAreaVisible());
  EXPECT_EQ(screen.GetFrame(), front);
  EXPECT_TRUE(grab.SetXGrabAreaHiden());

  Do({{ScreenMouse::LeftDown, 10, 10}, {ScreenMouse::Moved, 11, 11}, {ScreenMouse::RightDown, 11, 11}});
  EXPECT_FALSE(grab.XGrab(GrabWindow));
  EXPECT_FALSE(screen.GetFrame());
  EXPECT_FALSE(grab.XGrabWindowFromLastSelection()) << "none is chosen any more";
  ExpectPicture(seen, {ScreenMouse::LeftUp, 620, 420});  // the last picture stays

  EXPECT_TRUE(grab.XGrab(GrabActiveWindow));  // the one in front
  EXPECT_TRUE(grab.XGrabCurrentViewer());
  EXPECT_TRUE(grab.XGrabFullScreen());
  ExpectPicture(back, {ScreenMouse::RightDown, 11, 11});
  EXPECT_TRUE(grab.XGrabWindowFromLastSelection());
  ExpectPicture(seen, {ScreenMouse::RightDown, 11, 11});
}

TEST_F(Grabs, TheViewerNeedsNoScreen) {
  qor::SetScreen(nullptr);
  viewer.SetGraphicSize(64.7f, 48.2f);
  for (GrabMode mode : {GrabViewer, GrabMode(1), GrabMode(6)}) EXPECT_TRUE(grab.XGrab(mode));
  int width, height;
  EXPECT_TRUE(grab.GetXGrabAreaSize(width, height));
  EXPECT_EQ(std::pair(width, height), std::pair(64, 48));
  std::unique_ptr<QORPixelImage> image(grab.GetImageGrabFromLastSelection());
  ASSERT_TRUE(image);
  EXPECT_EQ(image->GetHeight(), 48);
  EXPECT_EQ(std::vector(image->GetPixel(0, 0), image->GetPixel(0, 0) + 4),
            (std::vector<unsigned char>{128, 128, 128, 255}));  // as on the screen
  for (GrabMode mode : {GrabWindow, GrabActiveWindow, GrabArea, GrabFullScreen}) EXPECT_FALSE(grab.XGrab(mode));
  EXPECT_FALSE(grab.SetXGrabAreaHiden());
}

TEST(GrabbedPictures, ConvertToOpaquePixels) {
  QORMMediaXGrabImage picture;
  picture.SetSize(1, 2);
  const unsigned char rows[] = {30, 20, 10, 0, 60, 50, 40, 0};
  picture.SetData(rows, sizeof rows);
  QORMMediaXGrabImage copy = picture;
  unsigned char* pixels = QORMMediaXGrab::ConvertToRGBA(picture);
  EXPECT_EQ(std::vector(pixels, pixels + 8), (std::vector<unsigned char>{10, 20, 30, 255, 40, 50, 60, 255}));
  pixels = QORMMediaXGrab::ConvertToRGB(copy);
  EXPECT_EQ(std::vector(pixels, pixels + 6), (std::vector<unsigned char>{10, 20, 30, 40, 50, 60}));

  QORMMediaXGrabImage mapped;
  std::array<unsigned char, 256> red{}, green{}, blue{};
  red[7] = 1;
  green[7] = 2;
  blue[7] = 3;
  mapped.SetType(ColorMapped);
  mapped.SetColorMap(red.data(), green.data(), blue.data());
  mapped.SetSize(2, 1);
  const unsigned char indices[] = {7, 0};
  mapped.SetData(indices, sizeof indices);
  pixels = QORMMediaXGrab::ConvertToRGBA(mapped);
  EXPECT_EQ(std::vector(pixels, pixels + 8), (std::vector<unsigned char>{1, 2, 3, 255, 0, 0, 0, 255}));
}
