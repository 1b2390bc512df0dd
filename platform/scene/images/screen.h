#pragma once
// The screen of a person, for grabbing pictures. The library of windows brings one; without a screen there is none.
#include "scene/images/QORPixelImage.h"
#include "system/text.h"

namespace qor {
struct ScreenRectangle {  // y grows downwards; right and bottom lie outside
  int left = 0, top = 0, right = 0, bottom = 0;

  int GetWidth() const { return right - left; }

  int GetHeight() const { return bottom - top; }

  bool IsEmpty() const { return right <= left || bottom <= top; }

  bool Has(int x, int y) const { return x >= left && x < right && y >= top && y < bottom; }

  bool operator==(const ScreenRectangle&) const = default;
};

struct ScreenMouse {
  enum Kind { Moved, LeftDown, LeftUp, RightDown, RightUp } kind = Moved;

  int x = 0, y = 0;
};

class Screen {
 public:
  using Window = const void*;  // null: none
  virtual ~Screen() = default;

  virtual ScreenRectangle GetSize() = 0;
  virtual Window GetFrontWindow() = 0;
  virtual Window GetWindowAt(int x, int y) = 0;
  virtual Window GetOwner(Window window) = 0;
  virtual ScreenRectangle GetRectangle(Window window) = 0;  // empty when it is gone
  virtual void RaiseWindow(Window window) = 0;              // and repaints it

  virtual QORPixelImage* Grab(const ScreenRectangle& area) = 0;  // new, for the caller
  // The picture of the cursor, new, and where its upper left corner lies; null when none is shown.
  virtual QORPixelImage* GrabCursor(int& x, int& y) = 0;

  // From the first to the last nobody else hears of the mouse, and its cursor is a cross.
  virtual void CaptureMouse() = 0;
  virtual ScreenMouse WaitForMouse() = 0;
  virtual void ReleaseMouse() = 0;

  // A frame around an area, with a text in its middle. There is one at a time. Pictures of the area do not show it,
  // only its text; nothing of it is left once it is hidden.
  static constexpr int FrameWidth = 3;
  virtual void ShowFrame(const ScreenRectangle& area, const QORUnicodeString& text) = 0;
  virtual void HideFrame() = 0;
};

Screen* GetScreen();
void SetScreen(Screen* screen);
}  // namespace qor
