#pragma once
// The screen of a person, for grabbing pictures. The library of windows brings one; without a screen there is none.
#include "scene/images/QORPixelImage.h"

namespace qor {
struct ScreenRectangle {  // y grows downwards; right and bottom lie outside
  int left = 0, top = 0, right = 0, bottom = 0;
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
  virtual ScreenMouse WaitForMouse() = 0;
  virtual void Invert(const ScreenRectangle& area) = 0;  // twice: as before
};

Screen* GetScreen();
void SetScreen(Screen* screen);
}  // namespace qor
