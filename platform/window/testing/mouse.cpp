// The words of the mouse, as events that reach the windows the way a real mouse's do.
#include <QApplication>
#include <QComboBox>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QTabBar>
#include <QTabWidget>
#include <QTest>
#include <QToolBar>
#include <QTreeWidget>
#include <QWindow>
#include <algorithm>

#include "commands/dialogs/notifications.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/headers/QORCommandHeader.h"
#include "panels/QORDlgLines.h"
#include "scene/viewers/QORViewer.h"
#include "tree/QORNavigBox.h"
#include "window/testing/hands.h"

// One mouse, whose buttons and clock last from event to event. The clock tells double clicks from two clicks.
static struct {
  QWindow* window = nullptr;
  QPointF place;
  Qt::MouseButtons held;
  int time = 0;

  void Send(QEvent::Type type, const QPointF& at, Qt::MouseButton button, Qt::KeyboardModifiers keys) {
    if (type == QEvent::MouseButtonPress) held |= button;
    if (type == QEvent::MouseButtonRelease) held &= ~Qt::MouseButtons(button);
    place = at;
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

// As a desk does with a window that is clicked; a real one knows nothing of these clicks, and takes its time. Menus
// leave them where they are.
static void GiveKeysTo(QWidget& window) {
  if (QApplication::activePopupWidget()) return;
  if (QApplication::activeWindow() != &window) window.activateWindow();
  (void)QTest::qWaitFor([&] { return QApplication::activeWindow() == &window; }, 1000);
}

void Gesticulate(QWidget& widget, const QPointF& place, qor::Gesture gesture, Qt::KeyboardModifiers keys) {
  PointAt(widget);
  QPointF at = mouse.window->mapFromGlobal(widget.mapToGlobal(place));  // it may be another window that has the mouse
  auto send = [&](QEvent::Type type, Qt::MouseButton button) {
    if (type == QEvent::MouseButtonPress) GiveKeysTo(*widget.window());
    mouse.Send(type, at, button, keys);
  };
  auto click = [&](Qt::MouseButton button) {
    send(QEvent::MouseButtonPress, button);
    send(QEvent::MouseButtonRelease, button);
  };
  // The toolkit drops a move to where the mouse is already.
  if (gesture == qor::Gesture::Drag) mouse.Send(QEvent::MouseMove, at + QPointF(1, 1), Qt::NoButton, keys);
  if (gesture != qor::Gesture::Release) send(QEvent::MouseMove, Qt::NoButton);
  if (gesture == qor::Gesture::Click || gesture == qor::Gesture::DoubleClick) click(Qt::LeftButton);
  if (gesture == qor::Gesture::DoubleClick) click(Qt::LeftButton);
  if (gesture == qor::Gesture::Menu) click(Qt::RightButton);
  if (gesture == qor::Gesture::Press) send(QEvent::MouseButtonPress, Qt::LeftButton);
  // A hover before the button is released may have led it on.
  if (gesture == qor::Gesture::Release) mouse.Send(QEvent::MouseButtonRelease, mouse.place, Qt::LeftButton, keys);
}

// On its way to a page behind others, what is dragged rests on the tab.
static void RestOnTabs(QWidget* hidden) {
  for (QWidget* page = hidden; page && page->parentWidget(); page = page->parentWidget()) {
    auto* tabs = qobject_cast<QTabWidget*>(page->parentWidget()->parentWidget());
    int tab = tabs ? tabs->indexOf(page) : -1;
    if (tab < 0 || tab == tabs->currentIndex()) continue;
    Gesticulate(*tabs->tabBar(), tabs->tabBar()->tabRect(tab).center(), qor::Gesture::Drag);
    (void)QTest::qWaitFor([&] { return tabs->currentIndex() == tab; }, 2000);
  }
}

// A scenario may have asked for a larger picture than the window shows: the mouse would fall beside it.
static void MakeRoomFor(const QORViewer& viewer, QWidget& canvas) {
  float width, height;
  viewer.GetGraphicSize(&width, &height);
  const QSize picture{int(width), int(height)};
  if (canvas.size().expandedTo(picture) == canvas.size()) return;
  QWidget& window = *canvas.window();
  window.resize(window.size() + picture - canvas.size());
  Settle();
}

// Where a place of a scenario lies on its widget.
static QWidget* FindPlace(const qor::Spot& spot, QPointF& place) {
  auto* shown = static_cast<QORDialog*>(spot.widget.Get());
  qor::Mirror* known = qor::IsDragging() ? TheDesk().Find(shown) : nullptr;
  if (known && !known->widget->isVisible()) RestOnTabs(known->widget);
  QWidget& widget = OnScreen(*shown);
  if (auto* viewer = dynamic_cast<QORViewer*>(shown)) {
    MakeRoomFor(*viewer, widget);
    place = {spot.x, widget.height() - 1 - double(spot.y)};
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
  if (gesture == qor::Gesture::Release && !mouse.held) return true;
  QPointF place;
  QWidget* widget = FindPlace(spot, place);
  if (!widget) return false;
  Qt::KeyboardModifiers keys = modifier < 0 ? Qt::ShiftModifier : modifier > 0 ? Qt::ControlModifier : Qt::NoModifier;
  Gesticulate(*widget, place, gesture, keys);
  return true;
}

// A real screen takes the keyboard from a closed window a little later, which would close a menu that is open by then.
static void WaitForFocus() {
  auto settled = [] { return !QGuiApplication::focusWindow() || QGuiApplication::focusWindow()->isVisible(); };
  if (QGuiApplication::platformName() != "offscreen") (void)QTest::qWaitFor(settled, 1000);
}

QOR_AT_LOAD {
  qor::EnterMouse(TakeMouseByHand);
  qor::Driver::EnterCheck([] {  // windows follow each line
    TheDesk();
    WaitForFocus();
    return std::string();
  });
};

// ---- menus

static QAction* FindAction(const QWidget& bar, const std::string& item) {
  QString name = QString::fromStdString(item);
  for (QAction* action : bar.actions()) {
    auto* header = static_cast<QORCommandHeader*>(action->data().value<void*>());
    if (action->text() == name || action->objectName() == name || (header && header->GetIdentifier() == item.c_str()))
      return action;
  }
  return nullptr;
}

static void ClickAction(QMenu& menu, QAction& action) {
  if (!action.isEnabled()) throw qor::ScriptError("the item is grey");
  Gesticulate(menu, menu.actionGeometry(&action).center(), qor::Gesture::Click);
  QTest::qWait(1);  // menus tell that they have closed a little later
}

static void ChooseByHand(qor::Driver&, const qor::Driver::Words& words) {
  TheDesk();
  for (QWidget* top : QApplication::topLevelWidgets())
    if (auto* menu = top->isVisible() ? qobject_cast<QMenu*>(top) : nullptr)
      if (QAction* action = FindAction(*menu, words[0])) return ClickAction(*menu, *action);
  throw qor::ScriptError("no open menu has this item");
}
QOR_WORD(choose, "item: of the contextual menu that is open", ChooseByHand)

// Opens the menus above it one after the other. False: no menu has this command.
static bool ClickInMenus(QWidget& bar, const std::string& header) {
  for (QAction* above : bar.actions()) {
    QMenu* menu = above->menu();
    if (!menu) continue;
    QAction* action = FindAction(*menu, header);
    if (!action && !std::ranges::any_of(menu->findChildren<QMenu*>(), [&](auto* m) { return FindAction(*m, header); }))
      continue;
    auto* opened = qobject_cast<QMenu*>(&bar);
    QRect place = opened ? opened->actionGeometry(above) : static_cast<QMenuBar&>(bar).actionGeometry(above);
    Gesticulate(bar, place.center(), qor::Gesture::Click);
    if (!action) return ClickInMenus(*menu, header);
    ClickAction(*menu, *action);
    return true;
  }
  return false;
}

static bool ClickInToolbars(const QWidget& window, const std::string& header) {
  for (QToolBar* bar : window.findChildren<QToolBar*>()) {
    QAction* action = bar->isVisible() ? FindAction(*bar, header) : nullptr;
    QWidget* button = action ? bar->widgetForAction(action) : nullptr;
    if (!button || !button->isVisible()) continue;
    if (!action->isEnabled()) throw qor::ScriptError("the button is grey");
    Gesticulate(*button, button->rect().center(), qor::Gesture::Click);
    return true;
  }
  return false;
}

static void Escape() {
  QWidget* open = QApplication::activePopupWidget();
  QTest::keyClick(open ? open : TheDesk().GetMainWindow(), Qt::Key_Escape);
  QTest::qWait(1);
}

// With a text there is no gesture; without one the command must stand in a menu, or in a toolbar that is shown.
static const qor::Driver::Word startInMemory = qor::Driver::GetWord("start");

static void StartByHand(qor::Driver& driver, const qor::Driver::Words& words) {
  if (words.size() > 1 || !QORCommandHeader::GetHeaderFromList(words[0].c_str())) return startInMemory(driver, words);
  auto& main = static_cast<QMainWindow&>(*TheDesk().GetMainWindow());
  QORApplicationFrame::GetFrame()->SetMessage("");
  if (QApplication::activePopupWidget()) Escape();  // a click beside an open menu only closes it
  if (!ClickInMenus(*main.menuBar(), words[0]) && !ClickInToolbars(main, words[0])) {
    if (driver.IsStrict()) throw qor::ScriptError("no menu and no toolbar offers this");
    return startInMemory(driver, words);
  }
}
QOR_WORD(start, "command [text]: as its menu item does, or with a text in place of its panel", StartByHand)

// Whatever has the keys now: each of them may lead to another window.
static QWidget& FindTyped() {
  QWidget* main = TheDesk().GetMainWindow();
  if (!QApplication::activeWindow()) main->activateWindow();  // the window system gives keys to that one
  (void)QTest::qWaitFor([] { return QApplication::activeWindow(); });
  QWidget* typed = QApplication::focusWidget();
  return typed ? *typed : *QApplication::activeWindow();
}
QOR_WORD(key, "keys: to whatever has the keyboard, or starts the command that has them, such as \"Ctrl+Z\"",
         [](qor::Driver&, const qor::Driver::Words& words) {
           QTest::keySequence(&FindTyped(), QKeySequence(words[0].c_str()));
         })
QOR_WORD(type, "text: to whatever has the keyboard, key by key", [](qor::Driver&, const qor::Driver::Words& words) {
  for (QChar letter : QString::fromStdString(words[0])) TypeInto(FindTyped(), QString(letter).toStdString());
})
QOR_WORD(undo, ": takes the last step back",
         [](qor::Driver& driver, const qor::Driver::Words&) { StartByHand(driver, {"Undo"}); })
QOR_WORD(redo, ": does it again", [](qor::Driver& driver, const qor::Driver::Words&) { StartByHand(driver, {"Redo"}); })
QOR_WORD(escape, ": ends a drag, closes the contextual menu, ends the running command, or empties the selection",
         [](qor::Driver&, const qor::Driver::Words&) { Escape(); })

// ---- the selection

static const qor::Driver::Word selectInMemory = qor::Driver::GetWord("select");

// In the tree. What that does not show, a face for example, would need a view in which nothing hides it.
static void SelectByHand(qor::Driver& driver, const qor::Driver::Words& words) {
  TheDesk();
  if (words.empty()) return qor::MoveHand(qor::ReadSpot(driver, {}), qor::Gesture::Click);
  auto isShown = [&](const std::string& path) { return bool(qor::ReadSpot(driver, {path}).widget); };
  if (!std::ranges::all_of(words, isShown)) return selectInMemory(driver, words);
  for (const std::string& path : words)
    qor::MoveHand(qor::ReadSpot(driver, {path}), qor::Gesture::Click, &path == &words[0] ? 0 : 1);
}
QOR_WORD(select, "[object…]: these alone", SelectByHand)
