#pragma once
// What people see of panels and trees, as lines of scenarios name it.
#include <string>
#include <vector>

#include "commands/dialogs/QORCommandStack.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"
#include "panels/QORDlgDialog.h"
#include "tree/QORGraphNode.h"

// "dialog/widget", with #2 for the second of a name.
inline std::string PathOf(const QORDialog& widget) {
  std::string name = widget.GetName().Characters();
  const QORDialog* parent = widget.GetParent();
  if (!parent) return name;
  int number = 0;
  for (const QORDialog* sister : parent->GetWidgets()) {
    number += sister->GetName() == widget.GetName();
    if (sister == &widget) break;
  }
  return PathOf(*parent) + "/" + name + (number > 1 ? "#" + std::to_string(number) : "");
}

inline std::string LabelOf(QORGraphNode& node) {
  std::string label;
  for (const QORUnicodeString& text : node.GetIdentificators()) label += (label.empty() ? "" : " / ") + text.ToUtf8();
  return label;
}

inline std::string Quoted(const std::string& text) { return '"' + text + '"'; }

template <class Kind>
std::vector<QORDialog*> ShownWidgets() {
  std::vector<QORDialog*> widgets;
  for (QORDialog* widget : QORDialog::GetAll())
    if (dynamic_cast<Kind*>(widget) && widget->IsShown() && widget->IsSensitive()) widgets.push_back(widget);
  return widgets;
}

// No command waits for anything, and no panel is open.
inline bool IsIdle() {
  QORCommandHeader* running = qor::CurrentCommands().GetRunningHeader();
  return running && running->GetIdentifier() == "SelectHeader" && QORDlgDialog::GetShownDialogs().empty();
}
