#include "ReelCore/QORMMediaXGrab.h"

#include <algorithm>
#include <optional>

#include "ReelCore/pixels.h"
#include "movies/records.h"
#include "scene/images/screen.h"

using qor::Screen;
using qor::ScreenMouse;
using qor::ScreenRectangle;

namespace {
// What all grabbers share: the last picture of the screen, what was chosen for it, and how that is marked there.
struct Choice {
  Screen::Window window = nullptr;
  std::unique_ptr<QORPixelImage> bitmap;
  std::optional<ScreenRectangle> rectangle;
  // One of these at most.
  std::optional<ScreenRectangle> band;
  Screen::Window framed = nullptr;
};

Choice& LastChoice() {
  static Choice choice;
  return choice;
}

// ---- marks

// Without a rectangle the band stays where it is, and tells no size.
void DrawSelect(Screen& screen, bool visible, const ScreenRectangle* rectangle = nullptr) {
  Choice& choice = LastChoice();
  choice.framed = nullptr;
  if (rectangle) choice.band = *rectangle;
  if (!visible || !choice.band || choice.band->IsEmpty()) return screen.HideFrame();
  std::string size = std::to_string(choice.band->GetWidth()) + "x" + std::to_string(choice.band->GetHeight());
  screen.ShowFrame(*choice.band, rectangle ? size.c_str() : "");
}

void FrameWindow(Screen& screen, Screen::Window window, bool visible) {
  if (!window) return;
  Choice& choice = LastChoice();
  choice.band.reset();
  choice.framed = window;
  ScreenRectangle around = screen.GetRectangle(window);
  visible && !around.IsEmpty() ? screen.ShowFrame(around, "") : screen.HideFrame();
}

// ---- pictures

void DrawCursor(Screen& screen, QORPixelImage& image, const ScreenRectangle& area) {
  int left = 0, top = 0;
  std::unique_ptr<QORPixelImage> cursor(screen.GrabCursor(left, top));
  if (!cursor) return;
  for (int y = 0; y < cursor->GetHeight(); ++y)
    for (int x = 0; x < cursor->GetWidth(); ++x) {
      int atX = left + x, atY = top + cursor->GetHeight() - 1 - y;
      if (!area.Has(atX, atY)) continue;
      const unsigned char* from = cursor->GetPixel(x, y);
      unsigned char* to = image.GetPixel(atX - area.left, area.bottom - 1 - atY);
      for (int i = 0; i < 3; ++i)
        to[i] = static_cast<unsigned char>((from[i] * from[3] + to[i] * (255 - from[3])) / 255);
    }
}

QORPixelImage* CaptureScreenArea(Screen& screen, const ScreenRectangle& wanted) {
  ScreenRectangle size = screen.GetSize();
  ScreenRectangle area{std::max(wanted.left, size.left), std::max(wanted.top, size.top),
                       std::min(wanted.right, size.right), std::min(wanted.bottom, size.bottom)};
  if (area.IsEmpty()) return nullptr;
  QORPixelImage* image = screen.Grab(area);
  if (image) DrawCursor(screen, *image, area);
  return image;
}

// The active window is taken with the dialogs over it.
QORPixelImage* CaptureWindow(Screen& screen, Screen::Window window, GrabMode kind) {
  if (!window) return nullptr;
  if (kind == GrabWindow) screen.RaiseWindow(window);
  return CaptureScreenArea(screen, screen.GetRectangle(window));
}

// ---- the user

struct MouseCapture {
  explicit MouseCapture(Screen& screen) : screen(screen) { screen.CaptureMouse(); }

  ~MouseCapture() { screen.ReleaseMouse(); }

  MouseCapture(const MouseCapture&) = delete;

  Screen& screen;
};

// The one over which he presses and releases the left button; null after a right click.
Screen::Window PickWindow(Screen& screen) {
  MouseCapture capture(screen);
  Screen::Window framed = nullptr;
  for (bool tracking = false;;) {
    ScreenMouse mouse = screen.WaitForMouse();
    Screen::Window under = screen.GetWindowAt(mouse.x, mouse.y);
    if (mouse.kind == ScreenMouse::LeftDown) tracking = true;
    if (tracking && mouse.kind == ScreenMouse::Moved && under != framed) {
      FrameWindow(screen, under ? under : framed, under);
      framed = under;
    }
    bool chosen = tracking && mouse.kind == ScreenMouse::LeftUp;
    if (!chosen && mouse.kind != ScreenMouse::RightDown) continue;
    Screen::Window picked = chosen ? under : nullptr;
    FrameWindow(screen, picked ? picked : framed, false);
    LastChoice().framed = picked;
    return picked;
  }
}

ScreenRectangle NormalizeRect(int x1, int y1, int x2, int y2) {
  return {std::min(x1, x2), std::min(y1, y2), std::max(x1, x2), std::max(y1, y2)};
}

// From where he presses the left button to where he releases it.
std::optional<ScreenRectangle> TrackRubberBand(Screen& screen) {
  MouseCapture capture(screen);
  std::optional<ScreenMouse> anchor;
  ScreenRectangle band;
  for (bool done = false; !done;) {
    ScreenMouse mouse = screen.WaitForMouse();
    if (mouse.kind == ScreenMouse::LeftDown) anchor = mouse;
    done = mouse.kind == ScreenMouse::LeftUp || mouse.kind == ScreenMouse::RightUp;
    if (!anchor) continue;
    band = NormalizeRect(anchor->x, anchor->y, mouse.x, mouse.y);
    DrawSelect(screen, true, &band);
  }
  if (!anchor) return std::nullopt;
  DrawSelect(screen, false, &band);
  return band.IsEmpty() ? std::nullopt : std::optional(band);
}

// ---- grabs of the screen

int Keep(QORPixelImage* bitmap) {
  if (!bitmap) return 0;
  LastChoice().bitmap.reset(bitmap);
  return 1;
}

// Null without a screen.
Screen* GetReadyScreen() {
  Screen* screen = qor::GetScreen();
  if (screen && !LastChoice().window) LastChoice().window = screen->GetFrontWindow();
  return screen;
}

// The dialogs from which he records belong to the window that he means, or to one that belongs to it.
Screen::Window OwnerOfOwner(Screen& screen, Screen::Window window) {
  for (int i = 0; i < 2; ++i)
    if (Screen::Window owner = window ? screen.GetOwner(window) : nullptr) window = owner;
  return window;
}

int GrabNewSelection(GrabMode kind) {
  Screen* screen = GetReadyScreen();
  if (!screen) return 0;
  Choice& choice = LastChoice();
  if (screen->GetRectangle(choice.window).IsEmpty()) choice.window = screen->GetFrontWindow();  // it has closed
  if (kind == GrabFullScreen) return Keep(CaptureScreenArea(*screen, screen->GetSize()));
  if (kind == GrabArea) {
    auto chosen = TrackRubberBand(*screen);
    if (chosen) choice.rectangle = chosen;
    return chosen && Keep(CaptureScreenArea(*screen, *chosen));
  }
  choice.window = kind == GrabWindow ? PickWindow(*screen) : OwnerOfOwner(*screen, choice.window);
  return Keep(CaptureWindow(*screen, choice.window, kind));
}

int GrabLastSelection(GrabMode kind) {
  Screen* screen = GetReadyScreen();
  if (!screen) return 0;
  Choice& choice = LastChoice();
  if (kind == GrabFullScreen) return Keep(CaptureScreenArea(*screen, screen->GetSize()));
  if (kind == GrabArea) return choice.rectangle && Keep(CaptureScreenArea(*screen, *choice.rectangle));
  return Keep(CaptureWindow(*screen, choice.window, kind));
}

std::unique_ptr<QORMMediaXGrabImage> GetXgrabImage() {
  const QORPixelImage* bitmap = LastChoice().bitmap.get();
  if (!bitmap) return nullptr;
  auto picture = std::make_unique<QORMMediaXGrabImage>();
  int width = bitmap->GetWidth(), height = bitmap->GetHeight();
  std::unique_ptr<unsigned char[]> rows(RGBA2BGR(bitmap->GetPixels(), width, height));
  if (!rows) return nullptr;
  picture->SetSize(width, height);
  picture->SetData(rows.get(), int(qor::PaddedRowSize(width)) * height);
  return picture;
}
}  // namespace

// The picture of the viewer would hide the new one.
int QORMMediaXGrab::GrabScreen(int (*grab)(GrabMode), GrabMode kind) {
  stored.reset();
  return grab(kind);
}

int QORMMediaXGrab::XGrabWindow() {
  mode = GrabWindow;
  return GrabScreen(GrabNewSelection, mode);
}

int QORMMediaXGrab::XGrabActiveWindow() {
  mode = GrabActiveWindow;
  return GrabScreen(GrabNewSelection, mode);
}

int QORMMediaXGrab::XGrabAreaRectangle() {
  mode = GrabArea;
  return GrabScreen(GrabNewSelection, mode);
}

int QORMMediaXGrab::XGrabFullScreen() {
  mode = GrabFullScreen;
  return GrabScreen(GrabNewSelection, mode);
}

int QORMMediaXGrab::XGrab(GrabMode wanted) {
  stored.reset();
  switch (wanted) {
    case GrabWindow:
      return XGrabWindow();
    case GrabActiveWindow:
      return XGrabActiveWindow();
    case GrabArea:
      return XGrabAreaRectangle();
    case GrabFullScreen:
      return XGrabFullScreen();
    default:
      return XGrabCurrentViewer();
  }
}

int QORMMediaXGrab::XGrabWindowFromLastSelection() {
  return LastChoice().window && GrabScreen(GrabLastSelection, GrabWindow);
}

int QORMMediaXGrab::XGrabActiveWindowFromLastSelection() { return GrabScreen(GrabLastSelection, GrabActiveWindow); }

int QORMMediaXGrab::XGrabAreaRectangleFromLastSelection() {
  return LastChoice().window && GrabScreen(GrabLastSelection, GrabArea);
}

int QORMMediaXGrab::XGrabFullScreenFromLastSelection() {
  return LastChoice().window && GrabScreen(GrabLastSelection, GrabFullScreen);
}

int QORMMediaXGrab::XGrabFromLastSelection() {
  stored.reset();
  switch (mode) {
    case GrabWindow:
      return XGrabWindowFromLastSelection();
    case GrabActiveWindow:
      return XGrabActiveWindowFromLastSelection();
    case GrabArea:
      return XGrabAreaRectangleFromLastSelection();
    case GrabFullScreen:
      return XGrabFullScreenFromLastSelection();
    default:
      return XGrabCurrentViewer();
  }
}

// Nobody is told of this drawing: a recorder that takes a picture at each one would never end.
int QORMMediaXGrab::XGrabCurrentViewer() {
  if (!viewer) return 0;
  float width, height;
  viewer->GetGraphicSize(&width, &height);
  auto image = std::make_unique<QORPixelImage>(int(width), int(height));
  std::unique_ptr<QORSupport> support(createSupport(viewer->GetSupport(), image.get()));
  support->Draw();
  stored = std::move(image);
  return 1;
}

// ---- what was grabbed

QORPixelImage* QORMMediaXGrab::GetXGrabPixelImage() {
  if (stored) return stored->Duplicate();
  auto picture = GetXgrabImage();
  if (!picture) return nullptr;
  unsigned char* pixels = ConvertToRGBA(*picture);
  return QORPixelImage(picture->GetWidth(), picture->GetHeight(), QORPixelImage::RGBA, pixels).Duplicate();
}

QORPixelImage* QORMMediaXGrab::GetImageGrabFromLastSelection() {
  return application && XGrabFromLastSelection() ? GetXGrabPixelImage() : nullptr;
}

int QORMMediaXGrab::GetXGrabAreaSize(int& width, int& height) {
  width = height = -1;
  if (mode == GrabViewer && viewer) {
    float w, h;
    viewer->GetGraphicSize(&w, &h);
    width = int(w);
    height = int(h);
  } else if (mode != GrabViewer && (stored || XGrabFromLastSelection())) {
    std::unique_ptr<QORPixelImage> image(GetXGrabPixelImage());
    if (image) image->GetSize(width, height);
  }
  return width > 0 && height > 0;
}

// Only what this grabber takes is marked: the area of another one would mislead the user.
int QORMMediaXGrab::SetXGrabAreaVisible() {
  Screen* screen = qor::GetScreen();
  const Choice& choice = LastChoice();
  if (!screen || (mode == GrabArea ? !choice.band : mode != GrabWindow || !choice.framed)) return 0;
  mode == GrabArea ? DrawSelect(*screen, true) : FrameWindow(*screen, choice.framed, true);
  return 1;
}

int QORMMediaXGrab::SetXGrabAreaHiden() {
  Screen* screen = qor::GetScreen();
  const Choice& choice = LastChoice();
  if (!screen || (!choice.band && !choice.framed)) return 0;
  screen->HideFrame();
  return 1;
}

// ---- conversion

static unsigned char* ConvertTo(QORMMediaXGrabImage& picture, std::size_t bytesPerPixel) {
  int width = picture.GetWidth(), height = picture.GetHeight();
  unsigned char *from, *maps[3] = {};
  if (picture.GetData(from) == 0 || width <= 0 || height <= 0) return from;
  bool mapped = picture.GetColorMap(&maps[0], &maps[1], &maps[2]);
  std::vector<unsigned char> converted(std::size_t(width) * std::size_t(height) * bytesPerPixel, 255);  // opaque
  unsigned char* to = converted.data();
  std::size_t padding = mapped ? 0 : qor::PaddedRowSize(width) - std::size_t(width) * 3;
  for (int y = 0; y < height; ++y, from += padding)
    for (int x = 0; x < width; ++x, to += bytesPerPixel, from += mapped ? 1 : 3)
      for (int i = 0; i < 3; ++i) to[i] = mapped ? maps[i][*from] : from[2 - i];
  picture.SetData(converted.data(), int(converted.size()));
  picture.GetData(from);
  return from;
}

unsigned char* QORMMediaXGrab::ConvertToRGBA(QORMMediaXGrabImage& picture) { return ConvertTo(picture, 4); }

unsigned char* QORMMediaXGrab::ConvertToRGB(QORMMediaXGrabImage& picture) { return ConvertTo(picture, 3); }
