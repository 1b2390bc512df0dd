#pragma once
// What the frame offers at the moment, for windows and scenarios alike: menus and toolbars of its own, with what the
// workshop, its workbench and the current window add.
#include <string>
#include <vector>

#include "system/text.h"

class QORCmdAccess;
class QORCmdStarter;
class QORCommandHeader;

namespace qor {
struct MenuEntry {
  std::string name;
  QORUnicodeString title;
  char mnemonic = 0;
  // An entry of a command has these.
  QORCommandHeader* header = nullptr;
  QORUnicodeString icon = "";
  // A menu has entries below it. One with neither is a line between others.
  std::vector<MenuEntry> below = {};

  bool IsLine() const { return !header && below.empty(); }

  bool operator==(const MenuEntry&) const = default;
};

struct Toolbar {
  std::string name;
  QORUnicodeString title;
  int shown, side;  // as QORCmdContainer::AddView has them
  std::vector<MenuEntry> entries;

  bool operator==(const Toolbar&) const = default;
};

// Menus of the same name are one. What cannot start because nobody declared it, and empty menus, are left out.
std::vector<MenuEntry> ListMenus();
bool Offers(const std::vector<MenuEntry>& menus, const QORCommandHeader*);
std::vector<Toolbar> ListToolbars();

// A chain of entries as it stands in a menu. Titles that were not set are texts "name.Title" of the catalog.
std::vector<MenuEntry> ListEntries(const QORCmdAccess* first, const QORString& catalog);
std::vector<MenuEntry> ListEntry(const QORCmdAccess& one, const QORString& catalog);  // none when it cannot be offered
}  // namespace qor
