// The words of a scenario for panels and menus. Widgets are found by their names, "dialog/widget".
#include <algorithm>

#include "commands/scenarios/spots.h"
#include "panels/QORCkeParamFrame.h"
#include "panels/QORDlgDialog.h"
#include "panels/QORDlgLabel.h"
#include "panels/QORDlgMultiList.h"
#include "panels/QORDlgNotify.h"
#include "panels/QORDlgPushButton.h"
#include "panels/QORDlgPushItem.h"
#include "panels/QORDlgStateButton.h"
#include "panels/QORDlgTabPage.h"
#include "system/drawings.h"

namespace qor {
namespace {
using Words = Driver::Words;

QORDialog& Find(const std::string& name) {
  if (QORDialog* widget = QORDialog::FindAnywhere(name.c_str())) return *widget;
  throw ScriptError("there is no widget \"" + name + "\"");
}

// The widget may be gone afterwards.
void Do(QORDialog& widget, const std::function<int()>& action) {
  if (!widget.IsShown()) throw ScriptError("the widget is hidden");
  if (!widget.IsSensitive()) throw ScriptError("the widget is insensitive");
  if (!action()) throw ScriptError("the widget does not take this");
}

void Press(Driver&, const Words& words) {
  QORDialog& widget = Find(words[0]);
  Do(widget, [&] { return widget.UserPress(); });
}

void Set(Driver&, const Words& words) {
  QORDialog& widget = Find(words[0]);
  Do(widget, [&] { return widget.UserType(words[1]); });
}

void Check(Driver&, const Words& words) {
  QORDialog& widget = Find(words[0]);
  Do(widget, [&] { return widget.UserCheck(words.size() < 2 || Driver::ReadNumber(words[1]) != 0); });
}

// Lines are told by their texts, or by their numbers from 0.
int LineOf(const QORDialog& widget, const std::string& text) {
  auto choices = widget.GetChoices();
  auto found = std::find(choices.begin(), choices.end(), text.c_str());
  return found != choices.end() ? int(found - choices.begin()) : int(Driver::ReadNumber(text));
}

void Line(Driver&, const Words& words) {
  QORDialog& widget = Find(words[0]);
  std::vector<int> lines;
  for (size_t i = 1; i < words.size(); ++i) lines.push_back(LineOf(widget, words[i]));
  Do(widget, [&] { return widget.UserChoose(lines); });
}
QOR_WORD(press, "dialog/button: presses it, or an item of a menu; activates the line of a list", Press)
QOR_WORD(set, "dialog/editor value: types it", Set)
QOR_WORD(check, "dialog/button [1|0]: checks it, or not", Check)
QOR_WORD(line, "dialog/list [line …]: selects these lines, or chooses one of a combo or a tab", Line)

// ---- the mouse on the lines of a list

std::optional<Spot> ReadLineSpot(Driver&, const Words& words) {
  if (words.size() != 3 || words[1] != "of") return std::nullopt;
  QORDialog& widget = Find(words[2]);
  if (!dynamic_cast<QORDlgLines*>(&widget)) throw ScriptError("\"" + words[2] + "\" has no lines");
  return Spot{&widget, 0, 0, LineOf(widget, words[0])};
}

// As extended selections have it: a plain click selects one line, with ctrl it adds or removes it, with shift it
// selects all up to there.
std::vector<int> LinesAfterClick(std::vector<int> lines, int line, int modifier) {
  if (!modifier || lines.empty()) return {line};
  if (modifier == QORInteractiveNotification::Toggle) {
    if (!std::erase(lines, line)) lines.push_back(line);
    return lines;
  }
  std::vector<int> range;
  for (int one = lines[0]; one != line; one += line > lines[0] ? 1 : -1) range.push_back(one);
  range.push_back(line);
  return range;
}

bool TakeMouse(const Spot& spot, Gesture gesture, int modifier) {
  auto* list = dynamic_cast<QORDlgLines*>(spot.widget.Get());
  if (!list) return false;
  bool selected = std::ranges::count(list->GetSelectedLines(), spot.line);
  if (gesture == Gesture::Click || (gesture == Gesture::Menu && !selected) || gesture == Gesture::DoubleClick)
    Do(*list, [&] { return list->UserChoose(LinesAfterClick(list->GetSelectedLines(), spot.line, modifier)); });
  if (!spot.widget) return true;
  if (gesture == Gesture::DoubleClick) list->UserPress();
  if (gesture == Gesture::Menu)
    for (QORDialog* below : QORDialog::Widgets(list->GetWidgets()))
      if (auto* menu = dynamic_cast<QORDlgContextualMenu*>(below)) menu->UserPress();
  return gesture < Gesture::Press;
}

QOR_AT_LOAD {
  EnterSpots(ReadLineSpot);
  EnterMouse(TakeMouse);
};

// ---- menus

void AddItems(std::vector<MenuItem>& items, const QORDialog& from) {
  for (QORDialog* item : from.GetWidgets()) {
    AddItems(items, *item);
    if (item->GetWidgets().empty() && item->IsShown() && dynamic_cast<QORDlgPushItem*>(item))
      items.push_back({item->GetTitle().ToUtf8(), item->GetName().Characters(), item->IsSensitive(),
                       [item] { item->UserPress(); }});
  }
}

void AddOpenMenus(std::vector<MenuItem>& items) {
  for (QORDialog* widget : QORDialog::GetAll())
    if (auto* menu = dynamic_cast<QORDlgContextualMenu*>(widget); menu && menu->IsOpen()) AddItems(items, *menu);
}

QOR_AT_LOAD { EnterMenuItems(AddOpenMenus); };

// ---- what panels show

// Without a name, which dialogs are open.
std::string Panel(Driver&, const Words& words) {
  if (!words.empty()) return Find(words[0]).GetShownValue().ToUtf8();
  std::string names;
  for (const auto* dialog : QORDlgDialog::GetShownDialogs())
    names += (names.empty() ? "" : " ") + dialog->GetName().Characters();
  return names;
}

std::string Lines(Driver&, const Words& words) {
  QORDialog& widget = Find(words[0]);
  auto* columns = dynamic_cast<QORDlgMultiList*>(&widget);
  std::string text;
  int number = 0;
  for (const QORUnicodeString& line : widget.GetChoices()) {
    text += number ? "\n" : "";
    if (!columns) text += line.ToUtf8();
    for (int column = 0; columns && column < columns->GetColumnCount(); ++column)
      text += (column ? " | " : "") + columns->GetColumnItem(column, number).ToUtf8();
    ++number;
  }
  return text;
}
QOR_READING(panel, "[dialog/widget]: what the widget shows, or which dialogs are open", Panel)
QOR_READING(lines, "dialog/list: all its lines, with \" | \" between columns", Lines)
QOR_READING(sensitive, "dialog/widget: 1 or 0",
            [](Driver&, const Words& words) { return std::string(Find(words[0]).IsSensitive() ? "1" : "0"); })

// A widget that shows its name to people has lost its text.
bool HasCaption(QORDialog* widget) {
  if (dynamic_cast<QORDlgWindowButton*>(widget)) return false;  // these are named as they read: OK, Apply, Cancel
  return dynamic_cast<QORDlgPushButton*>(widget) || dynamic_cast<QORDlgStateButton*>(widget) ||
         dynamic_cast<QORDlgLabel*>(widget) || dynamic_cast<QORDlgTabPage*>(widget) ||
         dynamic_cast<QORDlgPushItem*>(widget) || dynamic_cast<QORDlgDialog*>(widget) ||
         dynamic_cast<QORCkeParamFrame*>(widget);
}

std::string FindBareName() {
  for (QORDialog* widget : QORDialog::GetAll())
    if (HasCaption(widget) && widget->IsShown() && !widget->HasTitle())
      return "a person sees the bare name \"" + widget->GetName().Characters() + "\": " + widget->WhereTitleBelongs();
  return "";
}

std::string FindMissingIcon() {
  for (QORDialog* widget : QORDialog::GetAll()) {
    std::string icon = widget->IsShown() ? widget->GetIconName().ToUtf8() : "";
    if (!icon.empty() && !FindDrawing(icon))
      return "the widget \"" + widget->GetName().Characters() + "\" has no icon: no file resources/*.icons draws " +
             icon;
  }
  return "";
}

// Errors that a script makes on purpose it reads and closes.
std::string FindUnreadError() {
  for (QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs())
    if (auto* box = dynamic_cast<QORDlgNotify*>(dialog); box && box->GetStyle() & QORDlgNotify::Error)
      return "nobody closed the box with the error \"" + box->GetText().ToUtf8() + "\"";
  return "";
}

QOR_AT_LOAD {
  Driver::EnterCheck(FindBareName);
  Driver::EnterCheck(FindMissingIcon);
  Driver::EnterLastCheck(FindUnreadError);
};
}  // namespace
}  // namespace qor
