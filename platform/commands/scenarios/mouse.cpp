#include "commands/scenarios/mouse.h"

#include <optional>

#include "commands/dialogs/notifications.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/history/turn.h"
#include "commands/workshops/QORIContextualSubMenu.h"
#include "commands/workshops/QORIUIActivate.h"
#include "features/QORISpecObject.h"

namespace qor {
static QORCommand& Mouse() {
  static auto* mouse = new QORCommand(nullptr, "Mouse");
  return *mouse;
}

static Weak<QORCommand> menu;
static std::optional<ContextualMenu> opened;
static MenuMaker makeMenu = nullptr;

template <class N>
static void Tell(const Pointed& at, QORCommand* withMenu = nullptr) {
  Turn::Get().Input([&] {
    auto* notification = new N(at.path, -1);
    notification->SetModifier(at.modifier);
    if (at.placed) notification->SetPoint(at.point, at.sight);
    if constexpr (std::is_same_v<N, QORContext>) notification->SetContextualMenu(withMenu);
    Mouse().SendNotification(nullptr, notification);
  });
}

void MoveMouse(const Pointed& at) { Tell<QORMove>(at); }

void EnterObject(const Pointed& at) { Tell<QORPreactivate>(at); }

void LeaveObject(const Pointed& at) { Tell<QOREndPreactivate>(at); }

void Click(const Pointed& at) {
  if (at.path) EnterObject(at);
  Tell<QORActivate>(at);
  if (at.path) LeaveObject(at);
}

void DoubleClick(const Pointed& at) {
  Tell<QOREdition>(at);
  Tell<QOREndEdition>(at);
}

void Trap(const std::vector<QORPathElement_var>& paths) {
  Turn::Get().Input([&] { Mouse().SendNotification(nullptr, new QORMultiSel(paths)); });
}

void SetContextualMenuMaker(MenuMaker make) { makeMenu = make; }

std::vector<QORCmdAccess*> OpenContextualMenu(const Pointed& at) {
  std::vector<QORCmdAccess*> entries;
  auto add = [&](QORCmdAccess* first) {
    for (; first; first = first->GetNext()) entries.push_back(first);
  };
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return entries;
  if (makeMenu) menu = makeMenu();
  Tell<QORContext>(at, menu);
  if (QORIUIActivate_var active = QORBaseUnknown_var(editor->GetUIActiveObject().GetLeafElement()); active)
    if (auto* container = active->GetContextualMenu()) add(container->GetChild());
  QORIContextualSubMenu_var own = at.path ? Take(at.path->SearchObject(QORIContextualSubMenu::ClassName())) : nullptr;
  if (own) add(own->GetContextualSubMenu());
  opened = {entries, menu};
  return entries;
}

const ContextualMenu* GetContextualMenu() { return opened ? &*opened : nullptr; }

void CloseContextualMenu() {
  opened.reset();
  if (menu) menu->RequestDelayedDestruction();  // at the end of this turn
  Tell<QOREndContext>({});
}
}  // namespace qor
