#include "scene/images/ScriptedScreen.h"

#include <algorithm>

#include "commands/scenarios/driver.h"

namespace qor {
ScriptedScreen::ScriptedScreen(int width, int height, const std::vector<ScreenRectangle>& windows)
    : size{0, 0, width, height}, windows(windows) {}

ScriptedScreen::~ScriptedScreen() {
  if (GetScreen() == this) SetScreen(nullptr);
}

void ScriptedScreen::GetColour(int x, int y, unsigned char* rgb) {
  rgb[0] = static_cast<unsigned char>(x);
  rgb[1] = static_cast<unsigned char>(y);
  rgb[2] = static_cast<unsigned char>(x / 256 * 16 + y / 256);
}

Screen::Window ScriptedScreen::GetWindowAt(int x, int y) {
  auto found = std::find_if(windows.rbegin(), windows.rend(), [&](const auto& one) { return one.Has(x, y); });
  return found == windows.rend() ? nullptr : &*found;
}

ScreenRectangle ScriptedScreen::GetRectangle(Window window) {
  for (const ScreenRectangle& one : windows)
    if (&one == window) return one;
  return {};
}

static bool IsOnFrame(const ScreenRectangle& frame, int x, int y) {
  constexpr int width = Screen::FrameWidth;
  ScreenRectangle outside{frame.left - width, frame.top - width, frame.right + width, frame.bottom + width};
  return outside.Has(x, y) && !frame.Has(x, y);
}

QORPixelImage* ScriptedScreen::Grab(const ScreenRectangle& area) {
  auto* image = new QORPixelImage(area.GetWidth(), area.GetHeight());
  for (int y = area.top; y < area.bottom; ++y)
    for (int x = area.left; x < area.right; ++x) {
      unsigned char* pixel = image->GetPixel(x - area.left, area.bottom - 1 - y);
      GetColour(x, y, pixel);
      if (frame && IsOnFrame(*frame, x, y))
        for (int i = 0; i < 3; ++i) pixel[i] ^= 255;
      pixel[3] = 255;
    }
  return image;
}

QORPixelImage* ScriptedScreen::GrabCursor(int& x, int& y) {
  x = last.x;
  y = last.y;
  auto* cursor = new QORPixelImage(CursorSize, CursorSize);
  std::fill_n(cursor->GetPixels(), CursorSize * CursorSize * 4, 255);
  return cursor;
}

ScreenMouse ScriptedScreen::WaitForMouse() {
  if (coming.empty()) {
    Say({ScreenMouse::RightDown, last.x, last.y});
    Say({ScreenMouse::RightUp, last.x, last.y});
  }
  last = coming.front();
  coming.pop_front();
  return last;
}

// ---- words

static std::unique_ptr<ScriptedScreen> scripted;

static ScriptedScreen& GetScripted() {
  if (!scripted) throw ScriptError("there is no such screen; \"screen\" makes one");
  return *scripted;
}

static void MakeScreen(Driver&, const Driver::Words& words) {
  std::vector<int> numbers;
  for (const std::string& word : words) numbers.push_back(int(Driver::ReadNumber(word)));
  if (numbers.size() % 4 != 2) throw ScriptError("a window has four edges");
  std::vector<ScreenRectangle> windows;
  for (std::size_t i = 2; i < numbers.size(); i += 4)
    windows.push_back({numbers[i], numbers[i + 1], numbers[i + 2], numbers[i + 3]});
  scripted = std::make_unique<ScriptedScreen>(numbers[0], numbers[1], windows);
  SetScreen(scripted.get());
}

static void MovePointer(Driver&, const Driver::Words& words) {
  static constexpr const char* kinds[] = {"moves", "presses", "releases", "presses-right", "releases-right"};
  auto kind = std::ranges::find(kinds, words[0]);
  if (kind == std::end(kinds)) throw ScriptError("the mouse cannot do this");
  GetScripted().Say(
      {ScreenMouse::Kind(kind - kinds), int(Driver::ReadNumber(words[1])), int(Driver::ReadNumber(words[2]))});
}

static std::string ReadFrame(Driver&, const Driver::Words&) {
  auto frame = GetScripted().GetFrame();
  if (!frame) return "";
  std::string text;
  for (int edge : {frame->left, frame->top, frame->right, frame->bottom})
    text += (text.empty() ? "" : " ") + std::to_string(edge);
  return text;
}
QOR_WORD(screen,
         "width height [left top right bottom …]: a screen for grabs, with windows; each colour tells its place",
         MakeScreen)
QOR_WORD(mouse, "moves|presses|releases|presses-right|releases-right x y: what the user does next when asked on it",
         MovePointer)
QOR_READING(marked, ": edges of the area that is marked on the screen", ReadFrame)
}  // namespace qor
