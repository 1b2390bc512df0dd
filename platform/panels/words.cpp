// The words of a scenario for panels. Widgets are found by their names, "dialog/widget".
#include <algorithm>

#include "commands/scenarios/driver.h"
#include "panels/QORDlgDialog.h"

namespace qor {
namespace {
using Words = Driver::Words;

QORDialog& Find(const Words& words) {
  if (words.empty()) throw ScriptError("the name of a widget is missing");
  if (QORDialog* widget = QORDialog::FindAnywhere(words[0].c_str())) return *widget;
  throw ScriptError("there is no widget \"" + words[0] + "\"");
}

const std::string& Value(const Words& words) {
  if (words.size() < 2) throw ScriptError("the value is missing");
  return words[1];
}

// The widget may be gone afterwards.
void Do(QORDialog& widget, const std::function<int()>& action) {
  if (!widget.IsShown()) throw ScriptError("the widget is hidden");
  if (!widget.IsSensitive()) throw ScriptError("the widget is insensitive");
  if (!action()) throw ScriptError("the widget does not take this");
}

void Press(Driver&, const Words& words) {
  QORDialog& widget = Find(words);
  Do(widget, [&] { return widget.UserPress(); });
}

void Set(Driver&, const Words& words) {
  QORDialog& widget = Find(words);
  Do(widget, [&] { return widget.UserType(Value(words)); });
}

void Check(Driver&, const Words& words) {
  QORDialog& widget = Find(words);
  Do(widget, [&] { return widget.UserCheck(words.size() < 2 || Driver::ReadNumber(words[1]) != 0); });
}

// Lines are told by their texts, or by their numbers from 0.
void Line(Driver&, const Words& words) {
  QORDialog& widget = Find(words);
  auto choices = widget.GetChoices();
  std::vector<int> lines;
  for (size_t i = 1; i < words.size(); ++i) {
    auto found = std::find(choices.begin(), choices.end(), words[i].c_str());
    lines.push_back(found != choices.end() ? int(found - choices.begin()) : int(Driver::ReadNumber(words[i])));
  }
  Do(widget, [&] { return widget.UserChoose(lines); });
}
QOR_WORD(press, "dialog/button", Press)
QOR_WORD(set, "dialog/editor value", Set)
QOR_WORD(check, "dialog/button [1 | 0]", Check)
QOR_WORD(line, "dialog/list [line …]", Line)

// What a widget shows; without a name, which dialogs are open.
std::string Panel(Driver&, const Words& words) {
  if (!words.empty()) return Find(words).GetShownValue().ToUtf8();
  std::string names;
  for (const auto* dialog : QORDlgDialog::GetShownDialogs())
    names += (names.empty() ? "" : " ") + dialog->GetName().Characters();
  return names;
}
QOR_READING(panel, Panel)
QOR_READING(sensitive, [](Driver&, const Words& words) { return std::string(Find(words).IsSensitive() ? "1" : "0"); })
}  // namespace
}  // namespace qor
