// Pictures of the screen and of what lies on it.
#include "window/screen.h"

#include <QApplication>
#include <QCursor>
#include <QEventLoop>
#include <QImage>
#include <QMouseEvent>
#include <QPainter>
#include <QPolygon>
#include <QScreen>
#include <QTimer>
#include <QWidget>
#include <QWindow>
#include <cstdint>
#include <cstdlib>
#include <deque>
#include <map>
#include <memory>

#include <xcb/xcb.h>

#include "window/Desk.h"
#include "window/Mirror.h"

namespace qor {
namespace {
ScreenRectangle FromToolkit(const QRect& area) {
  return {area.left(), area.top(), area.left() + area.width(), area.top() + area.height()};
}

QRect ToToolkit(const ScreenRectangle& area) {
  return {area.left, area.top, area.right - area.left, area.bottom - area.top};
}

// The copy has its rows from the bottom up.
QORPixelImage* Copy(const QImage& picture) {
  QImage rows = picture.convertToFormat(QImage::Format_RGBA8888).mirrored();
  auto* copy = new QORPixelImage(rows.width(), rows.height());
  for (int y = 0; y < rows.height(); ++y)
    std::copy_n(rows.constScanLine(y), std::size_t(rows.width()) * 4, copy->GetPixel(0, y));
  return copy;
}

// Takes mouse and keys from all others while it lives, and keeps what the mouse did until somebody asks.
struct MouseCapture : QWidget {
  MouseCapture() : QWidget(nullptr, Qt::ToolTip | Qt::FramelessWindowHint) {
    setAttribute(Qt::WA_TranslucentBackground);
    setMouseTracking(true);
    setGeometry(0, 0, 1, 1);
    show();
    grabMouse(Qt::CrossCursor);
    grabKeyboard();  // Escape must not close the window that asks
  }

  ~MouseCapture() override {
    releaseKeyboard();
    releaseMouse();
  }

  bool event(QEvent* event) override {
    static const std::map<std::pair<QEvent::Type, Qt::MouseButton>, ScreenMouse::Kind> kinds{
        {{QEvent::MouseMove, Qt::NoButton}, ScreenMouse::Moved},
        {{QEvent::MouseButtonPress, Qt::LeftButton}, ScreenMouse::LeftDown},
        {{QEvent::MouseButtonRelease, Qt::LeftButton}, ScreenMouse::LeftUp},
        {{QEvent::MouseButtonPress, Qt::RightButton}, ScreenMouse::RightDown},
        {{QEvent::MouseButtonRelease, Qt::RightButton}, ScreenMouse::RightUp}};
    auto* mouse = dynamic_cast<QMouseEvent*>(event);
    auto found = mouse ? kinds.find({mouse->type(), mouse->button()}) : kinds.end();
    if (found == kinds.end()) return QWidget::event(event);
    QPoint at = mouse->globalPosition().toPoint();
    done.push_back({found->second, at.x(), at.y()});
    loop.quit();
    return true;
  }

  ScreenMouse Wait() {
    while (done.empty()) loop.exec();
    ScreenMouse first = done.front();
    done.pop_front();
    return first;
  }

  std::deque<ScreenMouse> done;
  QEventLoop loop;
};

// Nothing may draw into the windows of others, so a frame lies over them, around the area: pictures of that show
// nothing of it. The mouse goes through it.
struct FrameOnTop : QWidget {
  FrameOnTop() : QWidget(nullptr, Qt::ToolTip | Qt::FramelessWindowHint | Qt::WindowTransparentForInput) {}

  void Surround(const QRect& area, const QString& told) {
    text = told;
    constexpr int width = Screen::FrameWidth;
    QRect inside(QPoint(width, width), area.size());
    place = text.isEmpty() ? QRect() : fontMetrics().boundingRect(text).adjusted(-4, -2, 4, 2);
    place.moveCenter(inside.center());
    setGeometry(area.adjusted(-width, -width, width, width));
    setMask(QRegion(rect()) - inside + place);
    show();
    raise();
    update();
  }

  void paintEvent(QPaintEvent*) override {
    QPainter painter(this);
    painter.fillRect(rect(), Qt::black);
    painter.setPen(Qt::white);
    painter.drawRect(rect().adjusted(1, 1, -2, -2));
    painter.fillRect(place, Qt::black);
    painter.drawText(place, Qt::AlignCenter, text);
  }

  QRect place;  // of the text
  QString text;
};

// Windows of other programs too, where the desk shows them to everybody. They are told by their identifiers.
namespace others {
using Handle = std::uintptr_t;

xcb_connection_t* GetConnection() {
  auto* desk = qApp->nativeInterface<QNativeInterface::QX11Application>();
  return desk ? desk->connection() : nullptr;
}

// Asks the desk and waits for the answer; null when there is none.
template <class Answer, class Cookie, class... Arguments>
std::unique_ptr<Answer, void (*)(void*)> Ask(Cookie (*ask)(xcb_connection_t*, Arguments...),
                                             Answer* (*wait)(xcb_connection_t*, Cookie, xcb_generic_error_t**),
                                             std::type_identity_t<Arguments>... arguments) {
  xcb_generic_error_t* error = nullptr;
  Answer* answer = wait(GetConnection(), ask(GetConnection(), arguments...), &error);
  std::free(error);
  return {answer, std::free};
}

xcb_window_t GetRoot() { return xcb_setup_roots_iterator(xcb_get_setup(GetConnection())).data->root; }

Screen::Window At(int x, int y) {
  if (!GetConnection()) return nullptr;
  auto found = Ask(xcb_translate_coordinates, xcb_translate_coordinates_reply, GetRoot(), GetRoot(), std::int16_t(x),
                   std::int16_t(y));
  return found ? reinterpret_cast<Screen::Window>(Handle(found->child)) : nullptr;
}

ScreenRectangle GetRectangle(Screen::Window window) {
  if (!GetConnection() || !window) return {};
  auto area = Ask(xcb_get_geometry, xcb_get_geometry_reply, xcb_drawable_t(Handle(window)));
  if (!area) return {};
  return {area->x, area->y, area->x + area->width + 2 * area->border_width,
          area->y + area->height + 2 * area->border_width};
}

void Raise(Screen::Window window) {
  if (!GetConnection() || !window) return;
  const std::uint32_t above[] = {XCB_STACK_MODE_ABOVE};
  xcb_configure_window(GetConnection(), xcb_window_t(Handle(window)), XCB_CONFIG_WINDOW_STACK_MODE, above);
  xcb_flush(GetConnection());
}
}  // namespace others

struct RealScreen : Screen {
  static QWindow* Find(Window window) {
    for (QWindow* one : QGuiApplication::topLevelWindows())
      if (one == window) return one;
    return nullptr;
  }

  ScreenRectangle GetSize() override { return FromToolkit(QGuiApplication::primaryScreen()->geometry()); }

  // Where none has the keyboard, any that the user sees.
  Window GetFrontWindow() override {
    if (QWindow* front = QGuiApplication::focusWindow()) return front;
    for (QWindow* one : QGuiApplication::topLevelWindows())
      if (one->isVisible()) return one;
    return nullptr;
  }

  Window GetWindowAt(int x, int y) override {
    Window own = QGuiApplication::topLevelAt({x, y});
    return own ? own : others::At(x, y);
  }

  Window GetOwner(Window window) override {
    QWindow* found = Find(window);
    return found ? found->transientParent() : nullptr;
  }

  ScreenRectangle GetRectangle(Window window) override {
    QWindow* found = Find(window);
    return found ? FromToolkit(found->frameGeometry()) : others::GetRectangle(window);
  }

  void RaiseWindow(Window window) override {
    QWindow* found = Find(window);
    found ? found->raise() : others::Raise(window);
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
    WakeForInput();
  }

  QORPixelImage* Grab(const ScreenRectangle& area) override {
    QRect part = ToToolkit(area);
    QImage picture =
        QGuiApplication::primaryScreen()->grabWindow(0, part.x(), part.y(), part.width(), part.height()).toImage();
    if (picture.isNull()) return nullptr;  // the desk forbids it
    return Copy(picture.size() == part.size() ? picture
                                              : picture.scaled(part.size()));  // where a point has more pixels
  }

  // The desk does not tell how its own cursors look, so an arrow stands for them.
  QORPixelImage* GrabCursor(int& x, int& y) override {
    const QCursor* own = QGuiApplication::overrideCursor();
    if (own && own->shape() == Qt::BlankCursor) return nullptr;
    QPoint at = QCursor::pos();
    x = at.x();
    y = at.y();
    if (own && own->shape() == Qt::BitmapCursor) {
      x -= own->hotSpot().x();
      y -= own->hotSpot().y();
      return Copy(own->pixmap().toImage());
    }
    QImage arrow(13, 20, QImage::Format_ARGB32);
    arrow.fill(Qt::transparent);
    QPainter painter(&arrow);
    painter.setBrush(Qt::white);
    painter.drawPolygon(QPolygon({{0, 0}, {0, 16}, {4, 12}, {7, 18}, {9, 17}, {6, 11}, {11, 11}}));
    painter.end();
    return Copy(arrow);
  }

  void CaptureMouse() override { mouse = std::make_unique<MouseCapture>(); }

  ScreenMouse WaitForMouse() override { return mouse->Wait(); }

  void ReleaseMouse() override { mouse.reset(); }

  void ShowFrame(const ScreenRectangle& area, const QORUnicodeString& text) override {
    if (!frame) frame = std::make_unique<FrameOnTop>();
    frame->Surround(ToToolkit(area), ToScreen(text));
  }

  // The windows below need a moment to repaint what it covered.
  void HideFrame() override {
    if (!frame) return;
    frame.reset();
    QEventLoop moment;
    QTimer::singleShot(50, &moment, &QEventLoop::quit);
    moment.exec(QEventLoop::ExcludeUserInputEvents);
    WakeForInput();
  }

  std::unique_ptr<MouseCapture> mouse;
  std::unique_ptr<FrameOnTop> frame;
};
}  // namespace

Screen& GetRealScreen() {
  static RealScreen screen;
  return screen;
}
}  // namespace qor
