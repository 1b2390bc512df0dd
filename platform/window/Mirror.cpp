#include "window/Mirror.h"

#include <QAbstractScrollArea>
#include <QFileDialog>
#include <QGuiApplication>
#include <QLineEdit>
#include <QScreen>
#include <QSignalBlocker>
#include <QStackedWidget>
#include <QString>
#include <QWidget>
#include <algorithm>
#include <utility>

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
  mirror.widget->setObjectName(QString::fromUtf8(mirror.shown->GetName().Characters()));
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
  widget->setEnabled(shown->GetSensitivity() == QORDialog::Sensitive);
  widget->setToolTip(ToScreen(shown->GetShortHelp()));
  if (MenuOf(*shown)) widget->setContextMenuPolicy(Qt::CustomContextMenu);  // else it is up to the widgets around
  auto* control = dynamic_cast<QORDlgControl*>(shown.Get());
  QFontMetrics letters = widget->fontMetrics();
  if (control && control->GetVisibleTextWidth())
    widget->setMinimumWidth((control->GetVisibleTextWidth() + 2) * letters.averageCharWidth());
  if (control && control->GetVisibleTextHeight() > 1 && qobject_cast<QAbstractScrollArea*>(widget))
    widget->setMinimumHeight((control->GetVisibleTextHeight() + 1) * letters.lineSpacing());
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

// From the first entry to the last button, whichever was made first. The user can type at once.
static void OrderFocus(QWidget& window) {
  QWidget* last = nullptr;
  QLineEdit* entry = nullptr;
  for (QWidget* widget : window.findChildren<QWidget*>()) {
    bool reached = widget->focusPolicy() & Qt::TabFocus && !widget->focusProxy() && widget->isEnabled();
    if (!reached || widget->window() != &window) continue;  // lists of combos are windows of their own
    last ? QWidget::setTabOrder(last, widget) : widget->setFocus();
    last = widget;
    auto* line = qobject_cast<QLineEdit*>(widget);
    if (line && !line->isReadOnly() && !entry) entry = line;
  }
  if (!entry) return;
  entry->setFocus();
  int length = int(entry->text().size());
  entry->setSelection(length, -length);  // all, and where it is too narrow its beginning is seen
}

constexpr QMargins deskBorder(2, 32, 2, 2);  // what the desk adds to a window

// What frames within frames need reaches the window only bit by bit, as the toolkit finds time. It may take the whole
// screen: "adjustSize" would stop at two thirds and cut texts off.
static void Fit(QWidget& window) {
  for (QWidget* widget : window.findChildren<QWidget*>()) widget->updateGeometry();
  window.adjustSize();
  QSize room = window.screen()->availableGeometry().marginsRemoved(deskBorder).size();
  window.resize(window.size().expandedTo(window.sizeHint()).boundedTo(room));
}

// A panel leaves the middle to what people look at and pick: it opens in the first corner that is free. A high one
// would cover the tree on the left.
static void PutAside(QWidget& panel) {
  QWidget* main = panel.parentWidget();
  if (panel.testAttribute(Qt::WA_Moved) || !main || !main->isVisible()) return;
  QRect place = panel.rect().marginsAdded(deskBorder), room = main->geometry().marginsRemoved({10, 90, 10, 30});
  bool high = panel.height() > main->height() / 2;
  for (auto [right, bottom] : {std::pair(true, true), std::pair(false, true), std::pair(true, false)}) {
    if (high && !right) continue;
    place.moveLeft(right ? room.right() - place.width() : room.left());
    place.moveTop(bottom ? std::max(room.bottom() - place.height(), room.top()) : room.top());
    bool free = true;
    for (QWidget* other : main->findChildren<QWidget*>(Qt::FindDirectChildrenOnly))
      free &= !other->isWindow() || !other->isVisible() || !other->frameGeometry().intersects(place);
    if (free) break;
  }
  QRect screen = panel.screen()->availableGeometry();
  place.moveTop(std::max(std::min(place.top(), screen.bottom() - place.height()), screen.top()));
  place.moveLeft(std::max(place.left(), screen.left()));
  panel.move(place.topLeft());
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
  bool refits = std::exchange(refit, false), open = widget->isVisible();
  if ((refits || !open) && shown->GetRectDimensions() == std::pair(0, 0)) Fit(*widget);
  if (open) return refits ? KeepOnScreen(*widget) : void();
  if (!dynamic_cast<QORDlgNotify*>(shown.Get()) && !qobject_cast<QFileDialog*>(widget)) PutAside(*widget);
  widget->show();
  widget->raise();
  widget->activateWindow();
  if (!qobject_cast<QFileDialog*>(widget)) OrderFocus(*widget);
}

void Mirror::Act(const std::function<void()>& action) {
  Desk::Get()->Act([&] {
    painted = -1;
    if (shown) action();
  });
}
}  // namespace qor
