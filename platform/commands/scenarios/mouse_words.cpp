// The words of the mouse. They are the same for all widgets; a place is told by what is there:
//
//   click Part\PartBody\Pad.1            an object, at its node in the tree
//   click 50 30 20                       a point of the model, as the viewer shows it now
//   click pixel 320 240                  of the viewer, from its lower left corner
//   click middle 40 -40                  the same, from the middle of the viewer
//   click corner -56 -56                 the same, from its upper right corner, where the compass rests
//   click through 50 30 90 0 0 -1        what a ray from that point meets first; only in memory
//   click "Steel" of Materials/List      a line of a list, a node of another tree or graph
//   click                                empty space
#include <algorithm>

#include "commands/dialogs/notifications.h"
#include "commands/frame/menus.h"
#include "commands/headers/QORCmdContainer.h"
#include "commands/headers/QORCmdStarter.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "commands/scenarios/spots.h"
#include "system/drawings.h"

namespace qor {
using Words = Driver::Words;

static std::vector<SpotReader>& SpotReaders() {
  static std::vector<SpotReader> readers;
  return readers;
}

static std::vector<MouseTaker>& MouseTakers() {
  static std::vector<MouseTaker> takers;
  return takers;
}

void EnterSpots(SpotReader reader) { SpotReaders().insert(SpotReaders().begin(), reader); }

void EnterMouse(MouseTaker taker) { MouseTakers().insert(MouseTakers().begin(), taker); }

// Without widgets there are still objects and points.
Spot ReadSpot(Driver& driver, const Words& words) {
  for (SpotReader read : SpotReaders())
    if (auto spot = read(driver, words)) return *spot;
  Spot spot;
  if (words.size() == 3) {
    spot.at.placed = true;
    for (size_t i = 0; i < 3; ++i) spot.at.point[i] = Driver::ReadNumber(words[i]);
  } else if (words.size() == 1) {
    spot.at.path = driver.ReadPath(words[0]);
  } else if (!words.empty()) {
    throw ScriptError(
        "a place is an object, \"x y z\", \"pixel x y\", or what a widget shows: \"line of dialog/list\"");
  }
  return spot;
}

static Spot* release = nullptr;  // of the drag that lines are played in

void MoveHand(const Spot& spot, Gesture gesture, int modifier) {
  if (release && gesture == Gesture::Hover) *release = spot;
  if (gesture == Gesture::Hover && IsDragging()) gesture = Gesture::Drag;
  for (MouseTaker take : MouseTakers())
    if (take(spot, gesture, modifier)) return;
  if (spot.widget) throw ScriptError("the mouse does nothing there");
  Pointed at = spot.at;
  at.modifier = modifier;
  if (gesture == Gesture::Hover && at.path) EnterObject(at);
  if (gesture == Gesture::Hover) MoveMouse(at);
  if (gesture == Gesture::Click || gesture == Gesture::DoubleClick) Click(at);
  if (gesture == Gesture::DoubleClick) DoubleClick(at);
  if (gesture == Gesture::Menu) OpenContextualMenu(at);
  if (gesture >= Gesture::Press) throw ScriptError("nothing can be dragged there");
}

// Takes what begins with this word off the end of the line.
static Words TakeBehind(Words& words, const char* keyword) {
  auto at = std::ranges::find(words, keyword);
  Words behind(at == words.end() ? at : at + 1, words.end());
  words.erase(at, words.end());
  return behind;
}

static int TakeModifier(Words& words) {
  Words keys = TakeBehind(words, "with");
  if (keys.empty()) return QORInteractiveNotification::Replace;
  if (keys == Words{"shift"}) return QORInteractiveNotification::Add;
  if (keys == Words{"ctrl"}) return QORInteractiveNotification::Toggle;
  throw ScriptError("the mouse works with \"shift\" or \"ctrl\"");
}

template <Gesture gesture>
static void Gesticulate(Driver& driver, const Words& words) {
  Words place = words;
  int modifier = TakeModifier(place);
  MoveHand(ReadSpot(driver, place), gesture, modifier);
}
QOR_WORD(hover, "place…: moves the mouse there", Gesticulate<Gesture::Hover>)
QOR_WORD(click,
         "[place…] [with shift|ctrl]: an object, x y z of the model or of a component, pixel x y, middle x y, corner x "
         "y, or line of dialog/list",
         Gesticulate<Gesture::Click>)
QOR_WORD(doubleclick, "place…: edits what is there", Gesticulate<Gesture::DoubleClick>)
QOR_WORD(menu, "[place…]: opens the contextual menu, for \"choose\"", Gesticulate<Gesture::Menu>)

// As a hand does it: what follows the mouse sees it pass. Over another widget it moves too: the first move of all only
// tells that something is being dragged.
static Spot Between(const Spot& from, const Spot& to, double share) {
  if (share >= 1) return to;
  Spot spot = to;
  if (from.widget.Get() != to.widget.Get()) {
    if (share >= 0.5) return to;
    spot = from;
    spot.x += float(GetDragDistance());
    return spot;
  }
  spot.x = float(from.x + share * (to.x - from.x));
  spot.y = float(from.y + share * (to.y - from.y));
  if (to.line >= 0) spot.line = from.line;
  return spot;
}

static void Drag(Driver& driver, const Words& words) {
  Words from = words;
  int modifier = TakeModifier(from);
  Words meanwhile = TakeBehind(from, "before");
  Words steps = TakeBehind(from, "in"), place = TakeBehind(from, "to");
  if (place.empty()) throw ScriptError("what follows \"to\" is missing");
  double count = steps.empty() ? 5 : Driver::ReadNumber(steps[0]);
  ReadSpot(driver, place);  // which may unfold a tree and so move the start
  Spot start = ReadSpot(driver, from), end = ReadSpot(driver, place);
  bool held = true;
  MoveHand(start, Gesture::Press, modifier);
  for (int step = 1; step <= count; ++step) MoveHand(Between(start, end, step / count), Gesture::Drag, modifier);
  release = &end;
  for (const std::string& line : meanwhile) held &= driver.Do(line);
  release = nullptr;
  MoveHand(end, Gesture::Release, modifier);
  if (start.widget.Get() != end.widget.Get()) MoveHand(start, Gesture::Release, modifier);  // it was pressed there
  if (!held) throw ScriptError("a line failed before the button was released");
}
QOR_WORD(drag,
         "place… to place… [in steps] [before line…] [with shift|ctrl]: with the left button held; lines such as "
         "\"escape\" are played before it is released",
         Drag)

// ---- contextual menus

static std::vector<MenuItems>& ItemSources() {
  static std::vector<MenuItems> sources;
  return sources;
}

void EnterMenuItems(MenuItems source) { ItemSources().push_back(source); }

static void AddEntries(std::vector<MenuItem>& items, QORCmdAccess& access) {
  if (auto* container = dynamic_cast<QORCmdContainer*>(&access))
    for (QORCmdAccess* below = container->GetChild(); below; below = below->GetNext()) AddEntries(items, *below);
  auto* starter = dynamic_cast<QORCmdStarter*>(&access);
  QORCommandHeader* header = starter ? starter->GetHeader() : nullptr;
  if (!header) return;
  QORUnicodeString title = access.GetTitle().IsEmpty() ? header->GetTitle() : access.GetTitle();
  items.push_back({title.ToUtf8(), access.GetName().Characters(), header->IsAvailable() != 0,
                   [header] { Turn::Get().Input([header] { header->StartCommand(); }); }});
}

std::vector<MenuItem> GetOpenItems() {
  std::vector<MenuItem> items;
  if (const ContextualMenu* menu = GetContextualMenu())
    for (QORCmdAccess* entry : menu->entries) AddEntries(items, *entry);
  for (MenuItems add : ItemSources()) add(items);
  return items;
}

static std::string TitlesOf(const std::vector<MenuItem>& items) {
  std::string text;
  for (const MenuItem& item : items)
    text += (text.empty() ? "" : " | ") + (item.available ? item.title : "(" + item.title + ")");
  return text;
}

static void Choose(Driver&, const Words& words) {
  auto items = GetOpenItems();
  auto item = std::ranges::find(items, words[0], &MenuItem::title);
  if (item == items.end()) item = std::ranges::find(items, words[0], &MenuItem::name);
  if (item == items.end())
    throw ScriptError(items.empty() ? "no menu is open" : "the open menu has " + TitlesOf(items));
  if (!item->available) throw ScriptError("the item is grey");
  item->choose();
  if (GetContextualMenu()) Turn::Get().Input(CloseContextualMenu);
}
QOR_WORD(choose, "item: of the contextual menu that is open", Choose)
QOR_READING(menu, ": the items of the contextual menu, in parentheses those that are grey",
            [](Driver&, const Words&) { return TitlesOf(GetOpenItems()); })

// The first entry that shows people its name, for want of a text.
static std::string FindBareTitle(const std::vector<MenuEntry>& entries) {
  for (const MenuEntry& entry : entries) {
    std::string title = entry.title.ToUtf8();
    if (!entry.IsLine() && title == entry.name && !(entry.header && entry.header->HasTitle()))
      return "a menu shows the bare name \"" + title + "\"" +
             (entry.header ? ": " + entry.header->WhereTitleBelongs() : "");
    if (std::string below = FindBareTitle(entry.below); !below.empty()) return below;
  }
  return "";
}

// The first button that has no icon.
static std::string FindBareButton() {
  for (const Toolbar& bar : ListToolbars())
    for (const MenuEntry& entry : bar.entries)
      if (entry.header && !FindDrawing(entry.icon.ToUtf8()))
        return "the toolbar \"" + bar.title.ToUtf8() + "\" has no icon for \"" + entry.title.ToUtf8() +
               "\": no file resources/*.icons draws " + entry.icon.ToUtf8();
  return "";
}

QOR_AT_LOAD {
  Driver::EnterCheck([] { return FindBareTitle(ListMenus()); });
  Driver::EnterCheck(FindBareButton);
};
}  // namespace qor
