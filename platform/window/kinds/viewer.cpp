// A viewer: shows the picture that it has drawn, and forwards the mouse. The middle button shifts the view, the right
// one turns it, the wheel comes nearer.
#include <QApplication>
#include <QImage>
#include <QMouseEvent>
#include <QPainter>
#include <QWheelEvent>
#include <QWidget>
#include <cmath>

#include "commands/clipboard/QORCCPDropSource.h"
#include "commands/history/turn.h"
#include "commands/selection/mouse.h"
#include "scene/viewers/QORViewer.h"
#include "window/Desk.h"
#include "window/drags.h"
#include "window/kinds/kinds.h"
#include "window/menus.h"

namespace qor {
namespace {
// The pixels of a viewer count from the bottom up, also from 0.
QPointF SpotOf(const QWidget& canvas, const QPointF& at) { return {at.x(), canvas.height() - 1 - at.y()}; }

class Canvas : public QWidget {
 public:
  Canvas(QORViewer& viewer, Mirror& mirror, QWidget* parent) : QWidget(parent), viewer(viewer), mirror(mirror) {
    setMouseTracking(true);
    setFocusPolicy(Qt::ClickFocus);
    setAttribute(Qt::WA_OpaquePaintEvent);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
  }

  QSize sizeHint() const override { return mirror.shown ? GraphicSize() : QSize(); }

  void paintEvent(QPaintEvent*) override {
    if (!mirror.shown) return;
    Guarded([this] {
      TurnUpright(viewer.GetImage());
      QPainter(this).drawImage(0, 0, upright);
      PaintTrap();
    });
  }

  void resizeEvent(QResizeEvent*) override {
    if (mirror.shown) viewer.SetGraphicSize(float(width()), float(height()));
  }

  // The button that was pressed first has the mouse until it is up.
  void mousePressEvent(QMouseEvent* event) override {
    if (event->buttons() != event->button()) return;
    pressed = event->button();
    last = event->position();
    start = last;
    dragged = false;
    if (pressed == Qt::LeftButton) Tell<&QORViewer::PressButton>(start);
  }

  void mouseMoveEvent(QMouseEvent* event) override {
    QPointF now = event->position(), step = now - last;
    last = now;
    dragged |= (now - start).manhattanLength() >= QApplication::startDragDistance();
    if (!(event->buttons() & pressed)) pressed = Qt::NoButton;  // somebody else got the release
    if (pressed == Qt::MiddleButton)
      mirror.Act([&] { viewer.ShiftView(float(step.x()), float(-step.y())); });
    else if (pressed == Qt::RightButton && dragged)
      mirror.Act([&] { viewer.TurnView(float(step.x()) / 100, float(-step.y()) / 100); });
    else if (IsDragging())
      ShowDrag(*this, event->globalPosition().toPoint());
    else
      MovePointer(now);
  }

  void leaveEvent(QEvent*) override {
    mirror.Look([&] { viewer.LeavePointer(); });
  }

  void mouseReleaseEvent(QMouseEvent* event) override {
    QPointF at = event->position();
    if (event->button() != pressed) return;
    pressed = Qt::NoButton;
    if (event->button() == Qt::LeftButton) {
      if (IsDragging()) DropAt(*this, event->globalPosition().toPoint());
      Tell<&QORViewer::ReleaseButton>(at);
    }
    if (event->button() != Qt::LeftButton && dragged) MovePointer(at);  // it is over something else now
    if (event->button() != Qt::RightButton || dragged) return;
    Tell<&QORViewer::OpenMenu>(at);
    ShowFrameMenu(event->globalPosition().toPoint());
  }

  void mouseDoubleClickEvent(QMouseEvent* event) override {
    if (event->button() != Qt::LeftButton) return mousePressEvent(event);  // it may begin to move the view
    Tell<&QORViewer::DoubleClick>(event->position());
  }

  void wheelEvent(QWheelEvent* event) override {
    if (!IsDragging()) MovePointer(event->position());  // it may have come with a menu that closed
    mirror.Look([&] { viewer.ZoomView(std::pow(1.2f, float(event->angleDelta().y()) / 120)); });
  }

 private:
  // Rows of the viewer run from the bottom up.
  void TurnUpright(const QORPixelImage& image) {
    auto format = image.GetFormat() == QORPixelImage::RGBA ? QImage::Format_RGBA8888 : QImage::Format_RGB888;
    QSize size(image.GetWidth(), image.GetHeight());
    if (upright.size() != size || upright.format() != format) upright = QImage(size, format);
    for (int y = 0; y < size.height(); ++y)
      std::copy_n(image.GetPixel(0, size.height() - 1 - y), size.width() * image.GetBytesPerPixel(),
                  upright.scanLine(y));
  }

  QSize GraphicSize() const {
    float w, h;
    viewer.GetGraphicSize(&w, &h);
    return {int(w), int(h)};
  }

  template <void (QORViewer::*what)(float, float, int)>
  void Tell(const QPointF& at) {
    QPointF spot = SpotOf(*this, at);
    mirror.Act([&] { (viewer.*what)(float(spot.x()), float(spot.y()), PressedModifier()); });
  }

  void MovePointer(const QPointF& at) {
    QPointF spot = SpotOf(*this, at);
    mirror.Look([&] { viewer.MovePointer(float(spot.x()), float(spot.y()), PressedModifier()); });
  }

  void PaintTrap() {
    auto [left, bottom, right, top] = viewer.GetTrap();
    if (left == right && bottom == top) return;
    QPainter painter(this);
    painter.setPen(QPen(Qt::white, 1, Qt::DashLine));
    painter.drawRect(QRectF(QPointF(left, height() - top), QPointF(right, height() - bottom)));
  }

  QORViewer& viewer;
  Mirror& mirror;
  QImage upright;  // kept: it takes megabytes
  QPointF start, last;
  Qt::MouseButton pressed = Qt::NoButton;
  bool dragged = false;
};
}  // namespace

QWidget* MakeCanvas(QORViewer& shown, Mirror& mirror, QWidget* parent) {
  auto* canvas = new Canvas(shown, mirror, parent);
  mirror.paint = [canvas] { canvas->update(); };
  mirror.drag = [canvas, &shown](const QPoint& at, DragStep step) -> unsigned {
    constexpr unsigned all = QORDropCopy | QORDropMove | QORDropLink;
    QPointF spot = SpotOf(*canvas, at);
    if (step == DragStep::Over) return shown.DragOver(float(spot.x()), float(spot.y()), 0, all);
    if (step == DragStep::Drop) return shown.Drop(float(spot.x()), float(spot.y()), 0, all);
    shown.DragLeave();
    return QORDropNone;
  };
  return canvas;
}
}  // namespace qor
