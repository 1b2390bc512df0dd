// Pictures of the screen and of what lies on it.
#include "window/screen.h"

#include <QApplication>
#include <QCursor>
#include <QEventLoop>
#include <QImage>
#include <QMouseEvent>
#include <QPainter>
#include <QPolygon>
#include <QRubberBand>
#include <QScreen>
#include <QWindow>
#include <map>
#include <memory>
#include <tuple>

namespace qor {
namespace {
ScreenRectangle FromToolkit(const QRect& area) {
  return {area.left(), area.top(), area.left() + area.width(), area.top() + area.height()};
}

QRect ToToolkit(const ScreenRectangle& area) {
  return {area.left, area.top, area.right - area.left, area.bottom - area.top};
}

// With rows from the bottom up.
QORPixelImage* Copy(const QImage& picture) {
  QImage rows = picture.convertToFormat(QImage::Format_RGBA8888).mirrored();
  auto* copy = new QORPixelImage(rows.width(), rows.height());
  for (int y = 0; y < rows.height(); ++y)
    std::copy_n(rows.constScanLine(y), std::size_t(rows.width()) * 4, copy->GetPixel(0, y));
  return copy;
}

// Takes the mouse from all others until it did something.
struct MouseWaiter : QWidget {
  MouseWaiter() : QWidget(nullptr, Qt::ToolTip | Qt::FramelessWindowHint) {
    setAttribute(Qt::WA_TranslucentBackground);
    setMouseTracking(true);
    setGeometry(0, 0, 1, 1);
    show();
    grabMouse(Qt::CrossCursor);
  }

  ~MouseWaiter() override { releaseMouse(); }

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
    did = {found->second, at.x(), at.y()};
    loop.quit();
    return true;
  }

  ScreenMouse did;
  QEventLoop loop;
};

struct RealScreen : Screen {
  static QWindow* Find(Window window) {
    for (QWindow* one : QGuiApplication::topLevelWindows())
      if (one == window) return one;
    return nullptr;
  }

  ScreenRectangle GetSize() override { return FromToolkit(QGuiApplication::primaryScreen()->geometry()); }

  Window GetFrontWindow() override { return QGuiApplication::focusWindow(); }

  Window GetWindowAt(int x, int y) override { return QGuiApplication::topLevelAt({x, y}); }

  Window GetOwner(Window window) override {
    QWindow* found = Find(window);
    return found ? found->transientParent() : nullptr;
  }

  ScreenRectangle GetRectangle(Window window) override {
    QWindow* found = Find(window);
    return found ? FromToolkit(found->frameGeometry()) : ScreenRectangle();
  }

  void RaiseWindow(Window window) override {
    QWindow* found = Find(window);
    if (!found) return;
    found->raise();
    found->requestActivate();
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
  }

  QORPixelImage* Grab(const ScreenRectangle& area) override {
    QRect part = ToToolkit(area);
    return Copy(
        QGuiApplication::primaryScreen()->grabWindow(0, part.x(), part.y(), part.width(), part.height()).toImage());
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

  ScreenMouse WaitForMouse() override {
    MouseWaiter waiter;
    waiter.loop.exec();
    return waiter.did;
  }

  // Nothing may draw into the windows of others, so a band lies over them.
  void Invert(const ScreenRectangle& area) override {
    std::tuple place{area.left, area.top, area.right, area.bottom};
    if (bands.erase(place)) return;
    bands[place] = std::make_unique<QRubberBand>(QRubberBand::Rectangle);
    auto& band = bands[place];
    band->setGeometry(ToToolkit(area));
    band->show();
  }

  std::map<std::tuple<int, int, int, int>, std::unique_ptr<QRubberBand>> bands;
};
}  // namespace

Screen& GetRealScreen() {
  static RealScreen screen;
  return screen;
}
}  // namespace qor
