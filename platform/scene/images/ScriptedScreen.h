#pragma once
// The screen of a person who is not there. Each of its pixels tells by its colour where it lies, windows are mere
// areas, and the mouse does what a script told before.
#include <deque>
#include <optional>
#include <vector>

#include "scene/images/screen.h"

namespace qor {
class ScriptedScreen : public Screen {
 public:
  ScriptedScreen(int width, int height, const std::vector<ScreenRectangle>& windows = {});  // the foremost last
  ~ScriptedScreen() override;

  void Say(const ScreenMouse& next) { coming.push_back(next); }

  const std::optional<ScreenRectangle>& GetFrame() const { return frame; }  // that is shown

  static void GetColour(int x, int y, unsigned char* rgb);  // without frame and cursor

  ScreenRectangle GetSize() override { return size; }

  Window GetFrontWindow() override { return windows.empty() ? nullptr : &windows.back(); }

  Window GetWindowAt(int x, int y) override;

  Window GetOwner(Window) override { return nullptr; }

  ScreenRectangle GetRectangle(Window window) override;

  void RaiseWindow(Window) override {}

  QORPixelImage* Grab(const ScreenRectangle& area) override;

  static constexpr int CursorSize = 8;  // a white square
  QORPixelImage* GrabCursor(int& x, int& y) override;

  void CaptureMouse() override {}

  ScreenMouse WaitForMouse() override;  // who has no more to do gives up with a right click

  void ReleaseMouse() override {}

  void ShowFrame(const ScreenRectangle& area, const QORUnicodeString&) override { frame = area; }

  void HideFrame() override { frame.reset(); }

 private:
  ScreenRectangle size;
  std::vector<ScreenRectangle> windows;
  std::deque<ScreenMouse> coming;
  ScreenMouse last;
  std::optional<ScreenRectangle> frame;
};
}  // namespace qor
