#include "window/menus.h"

#include <QAction>
#include <QMenu>
#include <QTimer>

#include "commands/frame/QORApplication.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCmdStarterRep.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/scenarios/mouse.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgSeparatorItem.h"
#include "window/Desk.h"

namespace qor {
static QString TitleOf(const QORCmdAccess& access) {
  return ToScreen(access.GetTitle().IsEmpty() ? QORUnicodeString(access.GetName().Characters()) : access.GetTitle());
}

// ---- commands of the frame

static QAction* AddSeparator(QWidget* menu) {
  auto* line = new QAction(menu);
  line->setSeparator(true);
  menu->addAction(line);
  return line;
}

static QAction* ActionOf(QORCommandHeader& header, const QORCmdStarter& starter, QWidget* mainWindow) {
  auto own = QVariant::fromValue<void*>(&header);
  for (QAction* known : mainWindow->findChildren<QAction*>(QString(), Qt::FindDirectChildrenOnly))
    if (known->data() == own) return known;
  auto* action = new QAction(mainWindow);
  action->setData(own);
  action->setText(ToScreen(starter.GetTitle().IsEmpty() ? header.GetTitle() : starter.GetTitle()));
  action->setToolTip(ToScreen(header.GetDialogShortHelp()));
  action->setShortcut(QKeySequence(ToScreen(header.GetAccelerator())));
  action->setEnabled(header.IsAvailable());
  QObject::connect(action, &QAction::triggered, [&header] {
    Desk::Get()->Act([&] { QORApplication::MainApplication()->Input([&] { header.StartCommand(); }); });
  });
  return action;
}

void UpdateActions(QWidget* mainWindow) {
  for (QAction* action : mainWindow->findChildren<QAction*>(QString(), Qt::FindDirectChildrenOnly))
    if (auto* header = static_cast<QORCommandHeader*>(action->data().value<void*>()))
      action->setEnabled(header->IsAvailable());
}

void AddEntries(QWidget* menu, QORCmdAccess* first, QWidget* mainWindow) {
  for (QORCmdAccess* access = first; access; access = access->GetNext()) {
    if (auto* container = dynamic_cast<QORCmdContainer*>(access)) {
      if (container->HasView()) continue;  // a toolbar of its own
      auto* below = new QMenu(TitleOf(*access), menu);
      AddEntries(below, container->GetChild(), mainWindow);
      menu->addAction(below->menuAction());
    } else if (auto* starter = dynamic_cast<QORCmdStarter*>(access)) {
      if (QORCommandHeader* header = starter->GetHeader()) menu->addAction(ActionOf(*header, *starter, mainWindow));
    } else {
      AddSeparator(menu);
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
    QORCmdAccess* next = entry->GetNext();
    entry->SetNext(nullptr);  // the others come by themselves
    AddEntries(menu, entry, Desk::Get()->GetMainWindow());
    entry->SetNext(next);
  }
  return represented;
}

void ShowFrameMenu(const QPoint& at, QORDlgContextualMenu* more) {
  const ContextualMenu* opened = GetContextualMenu();
  if (!opened) return;
  auto* shown = new QMenu(Desk::Get()->GetMainWindow());
  auto* items = dynamic_cast<QORDialog*>(opened->items.Get());
  auto represented = AddFrameEntries(shown, opened->entries, items);
  for (const QORDialog* from : std::initializer_list<const QORDialog*>{items, more})
    if (from && !from->GetWidgets().empty()) {
      if (!shown->isEmpty()) shown->addSeparator();
      AddItems(*shown, *from);
    }
  PopUp(shown, at, [represented, more = Weak<QORDlgContextualMenu>(more)] {
    for (QORCmdStarter* starter : represented) starter->GetHeader()->DestroyCtxMenuRep(starter);
    if (more) more->SetOpen(0);
    if (GetContextualMenu()) Desk::Get()->Act(CloseContextualMenu);
  });
}
}  // namespace qor
