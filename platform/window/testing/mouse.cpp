// The words of the mouse, as events that reach the windows the way a real mouse's do.
#include <QApplication>
#include <QComboBox>
#include <QMainWindow>
#include <QMenu>
#include <QTest>
#include <QTreeWidget>
#include <QWindow>

#include "commands/dialogs/notifications.h"
#include "commands/scenarios/spots.h"
#include "panels/QORDlgLines.h"
#include "scene/viewers/QORViewer.h"
#include "tree/QORNavigBox.h"
#include "window/testing/hands.h"

// One mouse, whose buttons and clock last from event to event. The clock tells double clicks from two clicks.
static struct {
  QWindow* window = nullptr;
  Qt::MouseButtons held;
  int time = 0;

  void Send(QEvent::Type type, const QPointF& at, Qt::MouseButton button, Qt::KeyboardModifiers keys) {
    if (type == QEvent::MouseButtonPress) held |= button;
    if (type == QEvent::MouseButtonRelease) held &= ~Qt::MouseButtons(button);
    qt_handleMouseEvent(window, at, window->mapToGlobal(at), held, button, type, keys, time += 10);
    QCoreApplication::processEvents();
  }
} mouse;

static void PointAt(QWidget& widget) {
  QWidget* top = widget.window();
  if (mouse.held) return;  // the window that was pressed keeps the mouse
  mouse.window = top->windowHandle();
  mouse.time += 1000;
}

void Gesticulate(QWidget& widget, const QPointF& place, qor::Gesture gesture, Qt::KeyboardModifiers keys) {
  PointAt(widget);
  QPointF at = widget.mapTo(widget.window(), place);
  auto send = [&](QEvent::Type type, Qt::MouseButton button) { mouse.Send(type, at, button, keys); };
  auto click = [&](Qt::MouseButton button) {
    send(QEvent::MouseButtonPress, button);
    send(QEvent::MouseButtonRelease, button);
  };
  if (gesture != qor::Gesture::Release) send(QEvent::MouseMove, Qt::NoButton);
  if (gesture == qor::Gesture::Click || gesture == qor::Gesture::DoubleClick) click(Qt::LeftButton);
  if (gesture == qor::Gesture::DoubleClick) click(Qt::LeftButton);
  if (gesture == qor::Gesture::Menu) click(Qt::RightButton);
  if (gesture == qor::Gesture::Press) send(QEvent::MouseButtonPress, Qt::LeftButton);
  if (gesture == qor::Gesture::Release) send(QEvent::MouseButtonRelease, Qt::LeftButton);
}

// Where a place of a scenario lies on its widget.
static QWidget* FindPlace(const qor::Spot& spot, QPointF& place) {
  auto* shown = static_cast<QORDialog*>(spot.widget.Get());
  QWidget& widget = OnScreen(*shown);
  if (dynamic_cast<QORViewer*>(shown)) {
    place = {spot.x, widget.height() - double(spot.y)};
    return &widget;
  }
  qor::Mirror* mirror = TheDesk().Find(shown);
  if (!mirror->lineAt) return nullptr;
  auto [surface, at] = mirror->lineAt(spot.line);
  place = at;
  return surface;
}

static bool TakeMouseByHand(const qor::Spot& spot, qor::Gesture gesture, int modifier) {
  TheDesk();
  if (!spot.widget) throw qor::ScriptError("nothing on the screen shows this");
  QPointF place;
  QWidget* widget = FindPlace(spot, place);
  if (!widget) return false;
  Qt::KeyboardModifiers keys = modifier < 0 ? Qt::ShiftModifier : modifier > 0 ? Qt::ControlModifier : Qt::NoModifier;
  Gesticulate(*widget, place, gesture, keys);
  return true;
}

QOR_AT_LOAD { qor::EnterMouse(TakeMouseByHand); };
