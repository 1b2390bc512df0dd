#include "window/drags.h"

#include <QApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>
#include <QTabBar>
#include <QTabWidget>
#include <QTimer>
#include <QWidget>
#include <utility>

#include "commands/frame/boxes.h"
#include "window/Desk.h"

namespace qor {
static Weak<QORDialog> over;      // the one that was dragged over last
static QPointer<QWidget> source;  // whose cursor tells of the drop

static Mirror* TakerAt(const QPoint& at) {
  for (QWidget* widget = QApplication::widgetAt(at); widget; widget = widget->parentWidget())
    if (Mirror* mirror = Desk::Get()->FindByWidget(widget); mirror && mirror->drag) return mirror;
  return nullptr;
}

// Tells the widget under the mouse, after the one that it left.
static unsigned Pass(const QPoint& at, DragStep step) {
  Mirror *taker = TakerAt(at), *former = Desk::Get()->Find(over);
  if (former && former != taker) former->drag({}, DragStep::Leave);
  over = taker ? taker->shown.Get() : nullptr;
  if (!taker) return 0;
  DragTo(over, at.x(), at.y(), PressedModifier());
  return taker->drag(taker->widget->mapFromGlobal(at), step);
}

// What is behind a tab can be reached, too: the page comes to the front once the mouse has rested on it. On the way to
// somewhere else, it merely passes others.
namespace {
struct TabUnderMouse {
  QPointer<QTabBar> bar;
  int place = -1;
  QTimer resting;

  TabUnderMouse() {
    resting.setSingleShot(true);
    resting.setInterval(500);
    QObject::connect(&resting, &QTimer::timeout, [this] {
      CheckButton();
      if (bar && IsDragging()) bar->setCurrentIndex(place);
    });
  }

  void Follow(QTabBar* now, const QPoint& at) {
    int tab = now ? now->tabAt(now->mapFromGlobal(at)) : -1;
    if (now == bar && tab == place) return;
    bar = now;
    place = tab;
    tab >= 0 ? resting.start() : resting.stop();
  }
};
}  // namespace

static TabUnderMouse& Tab() {
  static auto* tab = new TabUnderMouse;  // timers cannot outlive the application, which ends before static objects
  return *tab;
}

// All pages that it lies on come to the front.
static void RaisePagesOf(QWidget& widget) {
  for (QWidget* page = &widget; page->parentWidget(); page = page->parentWidget())
    if (auto* tabs = qobject_cast<QTabWidget*>(page->parentWidget()->parentWidget())) tabs->setCurrentWidget(page);
}

void ShowDrag(QWidget& from, const QPoint& at) {
  source = &from;
  Tab().Follow(qobject_cast<QTabBar*>(QApplication::widgetAt(at)), at);
  Desk::Get()->Act([&] { from.setCursor(Pass(at, DragStep::Over) ? Qt::DragMoveCursor : Qt::ForbiddenCursor); });
}

void DropAt(QWidget& from, const QPoint& at) {
  Tab().Follow(nullptr, {});
  source = nullptr;
  from.unsetCursor();
  const bool isBeside = !TakerAt(at);  // then people are back where they began, as after Escape
  Desk::Get()->Act([&] { EndDrag([&] { return Pass(at, DragStep::Drop); }); });
  over = nullptr;
  if (isBeside) RaisePagesOf(from);
}

// ---- drags that end without their release

// Nothing has happened, so people are back where they began.
static void Lose(LetGo how) {
  Tab().Follow(nullptr, {});
  Desk::Get()->Act([how] {
    LoseMouse(how);
    if (Mirror* left = Desk::Get()->Find(over)) left->drag({}, DragStep::Leave);
    over = nullptr;
  });
  QWidget* began = std::exchange(source, nullptr);
  if (!began) return;
  began->unsetCursor();
  RaisePagesOf(*began);
}

void CheckButton() {
  if (IsMouseHeld() && !(QGuiApplication::mouseButtons() & Qt::LeftButton)) Lose(LetGo::Lost);
}

namespace {
struct Watch : QObject {
  using QObject::QObject;

  bool eventFilter(QObject*, QEvent* event) override {
    // A drop may ask something: until that is answered, mouse and keys are for the box.
    if (!Desk::Get() || !IsMouseHeld() || BlockingBox::IsOpen()) return false;
    // The toolkit itself still believes in a button that came up over the window of another program.
    if (event->type() == QEvent::MouseMove && !(static_cast<QMouseEvent*>(event)->buttons() & Qt::LeftButton))
      Lose(LetGo::Lost);
    bool escapes = event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(event)->key() == Qt::Key_Escape;
    if (escapes) Lose(LetGo::PutBack);
    return escapes;
  }
};
}  // namespace

void WatchMouse() {
  static QObject* watch = new Watch(qApp);
  qApp->installEventFilter(watch);
}
}  // namespace qor
