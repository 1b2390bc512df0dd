#include "window/Mirror.h"

#include <QAbstractScrollArea>
#include <QFileDialog>
#include <QGuiApplication>
#include <QLineEdit>
#include <QScreen>
#include <QSignalBlocker>
#include <QStackedWidget>
#include <QString>
#include <QVariant>
#include <QWidget>
#include <algorithm>
#include <map>
#include <utility>

#include "commands/frame/QORFrmLayout.h"
#include "commands/frame/QORFrmWindow.h"
#include "panels/QORDlgCombo.h"
#include "panels/QORDlgContextualMenu.h"
#include "panels/QORDlgControl.h"
#include "panels/QORDlgFile.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgNotify.h"
#include "panels/QORDlgProgress.h"
#include "panels/QORDlgScrollBar.h"
#include "panels/QORDlgSeparator.h"
#include "panels/QORDlgSpinner.h"
#include "panels/QORDlgStateButton.h"
#include "panels/QORDlgTabContainer.h"
#include "scene/viewers/QORViewer.h"
#include "tree/QORNavigViewer.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"
#include "window/menus.h"

namespace qor {
int WidthForTitle(const QWidget& window) {
  constexpr int buttons = 130;  // beside the title
  QFont letters = window.font();
  letters.setBold(true);
  return QFontMetrics(letters).horizontalAdvance(window.windowTitle()) + buttons;
}

int WidthForDigits(const QWidget& widget, int digits) {
  constexpr int border = 16;
  return widget.fontMetrics().horizontalAdvance('0') * digits + border;
}

QString ToScreen(const QORUnicodeString& text) { return QString::fromStdU16String(text.Characters()); }

QORUnicodeString FromScreen(const QString& text) { return QORUnicodeString(text.toStdU16String()); }

int PressedModifier() {
  Qt::KeyboardModifiers keys = QGuiApplication::keyboardModifiers();
  if (keys & Qt::ControlModifier) return QORInteractiveNotification::Toggle;
  return keys & Qt::ShiftModifier ? QORInteractiveNotification::Add : QORInteractiveNotification::Replace;
}

// ---- kinds

template <class W, QWidget* (*make)(W&, Mirror&, QWidget*)>
static QWidget* MakeIf(Mirror& mirror, QWidget* parent) {
  W* shown = dynamic_cast<W*>(mirror.shown.Get());
  return shown ? make(*shown, mirror, parent) : nullptr;
}

// The first that fits: special kinds stand before those that they derive from.
static QWidget* (*const kinds[])(Mirror&, QWidget*) = {
    MakeIf<QORViewer, MakeCanvas>,
    MakeIf<QORNavigViewer, MakeGraph>,
    MakeIf<QORNavigBox, MakeTree>,
    MakeIf<QORDlgFile, MakeFileDialog>,
    MakeIf<QORDlgDialog, MakeDialog>,
    MakeIf<QORDlgTabContainer, MakeTabs>,
    MakeIf<QORDlgSpinner, MakeSpinner>,
    MakeIf<QORDlgEditor, MakeEditor>,
    MakeIf<QORDlgCombo, MakeCombo>,
    MakeIf<QORDlgSelectorList, MakeList>,
    MakeIf<QORDlgStateButton, MakeStateButton>,
    MakeIf<QORDlgPushButton, MakePushButton>,
    MakeIf<QORDlgProgress, MakeProgress>,
    MakeIf<QORDlgScrollBar, MakeScrollBar>,
    MakeIf<QORDlgSeparator, MakeSeparator>,
    MakeIf<QORDlgLabel, MakeLabel>,
    MakeIf<QORDialog, MakeFrame>,
};

static QORDlgContextualMenu* MenuOf(const QORDialog& widget) {
  for (QORDialog* below : widget.GetWidgets())
    if (auto* menu = dynamic_cast<QORDlgContextualMenu*>(below)) return menu;
  return nullptr;
}

void MakeWidget(Mirror& mirror, QWidget* parent) {
  for (auto* make : kinds)
    if ((mirror.widget = make(mirror, parent))) break;
  if (dynamic_cast<QORNavigBox*>(mirror.shown.Get())) return;  // a tree opens the menus of its nodes
  QObject::connect(mirror.widget, &QWidget::customContextMenuRequested, [&mirror](const QPoint& at) {
    if (QORDlgContextualMenu* menu = mirror.shown ? MenuOf(*mirror.shown) : nullptr)
      OpenMenu(*menu, mirror.widget->mapToGlobal(at));
  });
}

// ---- painting and acting

Mirror::~Mirror() { Desk::Get()->Forget(this); }

// What all kinds have in common.
void Mirror::Repaint() {
  painted = shown->GetRevision();
  QSignalBlocker silent(widget);
  widget->setObjectName(QString::fromUtf8(shown->GetName().Characters()));
  widget->setEnabled(shown->GetSensitivity() == QORDialog::Sensitive);
  widget->setToolTip(ToScreen(shown->GetShortHelp()));
  if (MenuOf(*shown)) widget->setContextMenuPolicy(Qt::CustomContextMenu);  // else it is up to the widgets around
  auto* control = dynamic_cast<QORDlgControl*>(shown.Get());
  if (control && control->GetVisibleTextWidth())
    widget->setMinimumWidth(WidthForDigits(*widget, control->GetVisibleTextWidth()));
  if (control && control->GetVisibleTextHeight() > 1 && qobject_cast<QAbstractScrollArea*>(widget))
    widget->setMinimumHeight((control->GetVisibleTextHeight() + 1) * widget->fontMetrics().lineSpacing());
  paint();
  if (auto [width, height] = shown->GetRectDimensions(); width && height && !shown->IsWindow() && !widget->layout())
    widget->setMinimumSize(width, height);
  bool visible = shown->GetVisibility() == QORDialog::Shown;
  if (widget->isWindow() && visible) return;                   // it opens when all in it is painted
  if (!qobject_cast<QStackedWidget*>(widget->parentWidget()))  // that shows one page at a time
    SetVisible(visible);
}

void Mirror::SetVisible(bool visible) {
  if (widget->isHidden() != visible) return;
  widget->setVisible(visible);
  QORDialog* around = shown;
  while (around && !around->IsWindow()) around = around->GetParent();
  if (Mirror* window = around ? Desk::Get()->Find(around) : nullptr) window->refit = true;
}

void Mirror::TakeKeys() {
  static int times = 0;
  typedIn = ++times;
  picksBefore = CountPicks();
}

// In the order of the Tab key: from the first entry to the last button, whichever was made first.
static std::vector<QWidget*> ListByTab(const QWidget& window) {
  std::vector<QWidget*> reached;
  for (QWidget* widget : window.findChildren<QWidget*>()) {
    bool isReached = widget->focusPolicy() & Qt::TabFocus && !widget->focusProxy();
    if (isReached && widget->window() == &window)
      reached.push_back(widget);  // lists of combos are windows of their own
  }
  return reached;
}

void OrderTabs(const QWidget& window) {
  QWidget* last = nullptr;
  for (QWidget* widget : ListByTab(window)) {
    if (last) QWidget::setTabOrder(last, widget);
    last = widget;
  }
}

// The user can type at once.
static void OrderFocus(QWidget& window, bool typesBehind) {
  std::vector<QWidget*> usable = ListByTab(window);
  std::erase_if(usable, [](const QWidget* widget) { return !widget->isEnabled(); });
  QWidget* field = FindFirstField(window);
  if (!field && !usable.empty()) return usable.front()->setFocus();
  if (field) field->setFocus();
  auto* entry = qobject_cast<QLineEdit*>(field);
  if (!entry) return;
  if (typesBehind) return entry->end(false);
  int length = int(entry->text().size());
  entry->setSelection(length, -length);  // all, and where it is too narrow its beginning is seen
}

constexpr QMargins deskBorder(2, 32, 2, 2);  // what the desk adds to a window

static constexpr char FittedTo[] = "fittedTo";  // a property of windows

// What frames within frames need reaches the window only bit by bit, as the toolkit finds time. It may take the whole
// screen: "adjustSize" would stop at two thirds and cut texts off. A window that people made larger stays so, or a
// click that brings something new would take what is under the mouse away from it.
static void Fit(QWidget& window) {
  for (QWidget* widget : window.findChildren<QWidget*>()) widget->updateGeometry();
  const bool isEnlarged = window.isVisible() && window.size() != window.property(FittedTo).toSize();
  if (!isEnlarged) window.adjustSize();
  QSize room = window.screen()->availableGeometry().marginsRemoved(deskBorder).size();
  window.resize(window.size().expandedTo(window.sizeHint()).boundedTo(room));
  if (!isEnlarged) window.setProperty(FittedTo, window.size());
}

// What people look at and pick: the picture of the model, or all of the main window without one.
static QRect FindView(QWidget& main) {
  QORFrmWindow* window = QORFrmLayout::GetCurrentLayout()->GetCurrentWindow();
  Mirror* viewer = window ? Desk::Get()->Find(window->GetViewer()) : nullptr;
  QWidget& seen = viewer && viewer->widget->isVisible() ? *viewer->widget : main;
  return {seen.mapToGlobal(QPoint()), seen.size()};
}

// The first corner that no other panel of the main window covers.
static QPoint FindFreeCorner(const QRect& room, QSize size, const QWidget& main) {
  QRect place({}, size);
  for (auto [right, bottom] : {std::pair(true, true), std::pair(false, true), std::pair(true, false)}) {
    place.moveLeft(right ? std::max(room.right() - size.width(), room.left()) : room.left());
    place.moveTop(bottom ? std::max(room.bottom() - size.height(), room.top()) : room.top());
    bool free = true;
    for (QWidget* other : main.findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
      free &= !other->isWindow() || !other->isVisible() || !other->frameGeometry().intersects(place);
    if (free) break;
  }
  return place.topLeft();
}

// Where people dragged panels, by their names. A command that starts over opens a new panel each time.
static std::map<QString, QPoint> draggedTo;
static constexpr char OpenedAt[] = "openedAt";  // a property of panels

static QPoint FindPlace(const QWidget& panel, QSize size, std::pair<int, int> wanted) {
  if (auto dragged = draggedTo.find(panel.objectName()); dragged != draggedTo.end()) return dragged->second;
  QRect view = FindView(*panel.parentWidget());
  auto [x, y] = wanted;
  if (x || y) return view.topLeft() + QPoint(x, y);
  return FindFreeCorner(view.marginsRemoved({10, 10, 10, 10}), size, *panel.parentWidget());
}

// Panels leave menus, the tree and the middle of the picture open to the mouse. One that is too large reaches beyond
// the main window first.
static void PutAside(QWidget& panel, std::pair<int, int> wanted) {
  QWidget* main = panel.parentWidget();
  if (panel.testAttribute(Qt::WA_Moved) || !main || !main->isVisible()) return;
  QRect screen = panel.screen()->availableGeometry();
  QSize size = panel.rect().marginsAdded(deskBorder).size();
  QPoint place = FindPlace(panel, size, wanted);
  panel.move(std::max(std::min(place.x(), screen.right() - size.width()), screen.left()),
             std::max(std::min(place.y(), screen.bottom() - size.height()), screen.top()));
  panel.setProperty(OpenedAt, panel.pos());
}

void Mirror::Close() {
  QVariant opened = widget->property(OpenedAt);
  const int border = deskBorder.left() + deskBorder.top();  // by which the desk may have moved it
  if (opened.isValid() && (widget->pos() - opened.toPoint()).manhattanLength() > border)
    draggedTo[widget->objectName()] = widget->pos();
  widget->hide();
  widget->deleteLater();  // one of its own events may have ended it
}

// It may have grown.
static void KeepOnScreen(QWidget& window) {
  QRect room = window.screen()->availableGeometry(), place = window.frameGeometry();
  int left = std::max(room.left(), std::min(place.left(), room.right() - place.width()));
  int top = std::max(room.top(), std::min(place.top(), room.bottom() - place.height()));
  if (place.topLeft() != QPoint(left, top)) window.move(left, top);
}

void Mirror::OpenWindow() {
  if (!shown || !widget->isWindow() || shown->GetVisibility() != QORDialog::Shown) return;
  const bool open = widget->isVisible(), isFileDialog = qobject_cast<QFileDialog*>(widget);
  if (std::exchange(refit, false) || !open) {
    if (shown->GetRectDimensions() == std::pair(0, 0)) Fit(*widget);
    if (!isFileDialog) OrderTabs(*widget);
    if (open) KeepOnScreen(*widget);
  }
  auto* dialog = dynamic_cast<QORDlgDialog*>(shown.Get());
  bool isCalled = dialog && std::exchange(calls, dialog->GetCalls()) != dialog->GetCalls();
  if (open && !isCalled) return;
  bool waits = dynamic_cast<QORDlgNotify*>(shown.Get()) || isFileDialog;
  if (!open && !waits) PutAside(*widget, shown->GetRectPosition());
  widget->show();
  widget->raise();
  widget->activateWindow();
  TakeKeys();  // those that are typed before the desk has followed
  if (!isFileDialog) OrderFocus(*widget, open && dialog && dialog->GoesOn());
}

void Mirror::Act(const std::function<void()>& action) {
  Desk::Get()->Act([&] {
    painted = -1;
    if (shown) action();
  });
}

void Mirror::Look(const std::function<void()>& action) {
  Desk::Get()->Look([&] {
    painted = -1;
    if (shown) action();
  });
}
}  // namespace qor
