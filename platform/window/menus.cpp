#include "window/menus.h"

#include <QAction>
#include <QMenu>
#include <QTimer>

#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdStarterRep.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/selection/mouse.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgSeparatorItem.h"
#include "window/Desk.h"
#include "window/icons.h"

namespace qor {
// ---- commands of the frame

static QAction* AddSeparator(QWidget* menu) {
  auto* line = new QAction(menu);
  line->setSeparator(true);
  menu->addAction(line);
  return line;
}

// A letter to press is marked with "&", which is otherwise written twice.
static QString TextOf(const MenuEntry& entry) {
  QString text = ToScreen(entry.title);
  text.replace('&', "&&");
  if (qsizetype at = text.indexOf(QChar(entry.mnemonic)); entry.mnemonic && at >= 0) text.insert(at, '&');
  return text;
}

// They work from panels too, which stand in front of the window as long as people work with them. A letter or Delete
// alone means what the panel makes of it.
static void SetKeys(QAction& action, const QString& text) {
  QKeySequence keys(text);
  action.setShortcut(keys);
  if (!keys.isEmpty() && keys[0].keyboardModifiers() & (Qt::ControlModifier | Qt::AltModifier))
    action.setShortcutContext(Qt::ApplicationShortcut);
}

// The name and the keys, and below them what the command does.
static QString TipOf(const QAction& action, const MenuEntry& entry) {
  QString tip = ToScreen(entry.title), help = ToScreen(entry.header->GetDialogShortHelp());
  if (!action.shortcut().isEmpty()) tip += " (" + action.shortcut().toString(QKeySequence::NativeText) + ")";
  return help.isEmpty() || help == ToScreen(entry.title) ? tip : tip + "\n" + help;
}

static QAction* ActionOf(const MenuEntry& entry, QWidget* mainWindow) {
  QORCommandHeader& header = *entry.header;
  auto own = QVariant::fromValue<void*>(&header);
  for (QAction* known : mainWindow->findChildren<QAction*>(QString(), Qt::FindDirectChildrenOnly))
    if (known->data() == own) return known;
  auto* action = new QAction(mainWindow);
  action->setObjectName(QString::fromUtf8(header.GetIdentifier().Characters()));
  action->setData(own);
  action->setText(TextOf(entry));
  action->setIcon(FindIcon(entry.icon));
  SetKeys(*action, ToScreen(header.GetAccelerator()));
  action->setToolTip(TipOf(*action, entry));
  action->setEnabled(header.IsAvailable());
  QObject::connect(action, &QAction::triggered, [&header] { Desk::Get()->Act([&] { header.UserStart(); }); });
  return action;
}

// It may be the very action that is being carried out.
static void Drop(QAction* action) {
  action->setData({});
  action->setShortcut({});
  action->deleteLater();
}

// Those of a contextual menu go with it, as their headers may go any time later.
void UpdateActions(QWidget* mainWindow) {
  for (QAction* action : mainWindow->findChildren<QAction*>(QString(), Qt::FindDirectChildrenOnly))
    if (auto* header = static_cast<QORCommandHeader*>(action->data().value<void*>()))
      action->associatedObjects().isEmpty() ? Drop(action) : action->setEnabled(header->IsAvailable());
}

void DropActions(QWidget* mainWindow) {
  for (QAction* action : mainWindow->findChildren<QAction*>(QString(), Qt::FindDirectChildrenOnly))
    if (action->data().value<void*>()) Drop(action);
}

void AddEntries(QWidget* menu, const std::vector<MenuEntry>& entries, QWidget* mainWindow) {
  for (const MenuEntry& entry : entries) {
    if (entry.header) {
      menu->addAction(ActionOf(entry, mainWindow));
    } else if (entry.IsLine()) {
      AddSeparator(menu);
    } else {
      auto* below = new QMenu(TextOf(entry), menu);
      AddEntries(below, entry.below, mainWindow);
      menu->addAction(below->menuAction());
    }
  }
}

// ---- menus of panels

static void AddItems(QMenu& menu, const QORDialog& from) {
  for (QORDialog* item : from.GetWidgets()) {
    if (dynamic_cast<QORDlgSeparatorItem*>(item)) {
      AddSeparator(&menu);
    } else if (!item->GetWidgets().empty()) {
      AddItems(*menu.addMenu(ToScreen(item->GetTitle())), *item);
    } else if (item->IsShown()) {
      QAction* action = menu.addAction(ToScreen(item->GetTitle()));
      action->setObjectName(QString::fromUtf8(item->GetName().Characters()));
      action->setEnabled(item->IsSensitive());
      QObject::connect(action, &QAction::triggered, [pressed = Weak<QORDialog>(item)] {
        Desk::Get()->Act([&] {
          if (pressed) pressed->UserPress();
        });
      });
    }
  }
}

// A menu hides before it tells what was chosen, so what follows waits for that.
static void PopUp(QMenu* menu, const QPoint& at, const std::function<void()>& closed) {
  menu->setAttribute(Qt::WA_DeleteOnClose);
  QObject::connect(menu, &QMenu::aboutToHide, [closed] { QTimer::singleShot(0, closed); });
  menu->popup(at);
}

void OpenMenu(QORDlgContextualMenu& menu, const QPoint& at) {
  Weak<QORDlgContextualMenu> opened = &menu;
  Desk::Get()->Act([&] { menu.UserPress(); });
  if (!opened || !menu.IsOpen()) return;
  auto* shown = new QMenu(Desk::Get()->GetMainWindow());
  AddItems(*shown, menu);
  PopUp(shown, at, [opened] {
    if (opened) opened->SetOpen(0);
  });
}

// Some headers make the items that stand for them: answers the starters of those.
static std::vector<QORCmdStarter*> AddFrameEntries(QMenu* menu, const std::vector<QORCmdAccess*>& entries,
                                                   QORDialog* items) {
  std::vector<QORCmdStarter*> represented;
  for (QORCmdAccess* entry : entries) {
    auto* starter = dynamic_cast<QORCmdStarter*>(entry);
    QORCommandHeader* header = starter ? starter->GetHeader() : nullptr;
    if (header && items) header->CreateCtxMenuRep(starter, items);
    if (auto* own = starter ? dynamic_cast<QORCmdStarterRep*>(starter->GetRep()) : nullptr) {
      own->Build();
      represented.push_back(starter);
      continue;
    }
    AddEntries(menu, ListEntry(*entry, ""), Desk::Get()->GetMainWindow());
  }
  return represented;
}

void ShowFrameMenu(const QPoint& at, QORDlgContextualMenu* more) {
  const ContextualMenu* opened = GetContextualMenu();
  if (!opened && (!more || more->GetWidgets().empty())) return;
  auto* shown = new QMenu(Desk::Get()->GetMainWindow());
  auto* items = opened ? dynamic_cast<QORDialog*>(opened->items.Get()) : nullptr;
  std::vector<QORCmdStarter*> represented;
  if (opened) represented = AddFrameEntries(shown, opened->entries, items);
  for (const QORDialog* from : std::initializer_list<const QORDialog*>{items, more})
    if (from && !from->GetWidgets().empty()) {
      if (!shown->isEmpty()) shown->addSeparator();
      AddItems(*shown, *from);
    }
  auto closed = [represented, more = Weak<QORDlgContextualMenu>(more)] {
    for (QORCmdStarter* starter : represented) starter->GetHeader()->DestroyCtxMenuRep(starter);
    if (more) more->SetOpen(0);
    if (GetContextualMenu()) Desk::Get()->Act(CloseContextualMenu);
  };
  if (!shown->isEmpty()) return PopUp(shown, at, closed);
  delete shown;
  closed();
}
}  // namespace qor
