#include "panels/entries.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "commands/history/turn.h"
#include "features/journal/Journal.h"
#include "panels/QORDlgEditor.h"
#include "system/at_load.h"

namespace qor {
namespace {
struct Entry {
  Weak<QORDlgEditor> editor;
  QORDlgEditor::Content before, after;
};
}  // namespace

static std::vector<Entry> typed, takenBack;  // the last one at the end

// What became a step of the model at once goes back as one.
void KeepEntry(QORDlgEditor& editor) {
  Turn::Get().AtEnd([kept = Weak<QORDlgEditor>(&editor), before = editor.GetContent(),
                     transaction = features::Journal::Get().Current()] {
    if (!kept || kept->GetText() == before.text || !QORHistory::FindStep(transaction).empty()) return;
    std::erase_if(typed, [](const Entry& one) { return !one.editor; });
    typed.push_back({kept, before, kept->GetContent()});
    takenBack.clear();
  });
}

static const QORDialog* WindowAround(const QORDialog* widget) {
  while (widget && !widget->IsWindow()) widget = widget->GetParent();
  return widget;
}

void ForgetEntries(const QORDialog* window) {
  for (auto* entries : {&typed, &takenBack})
    std::erase_if(*entries, [&](const Entry& one) { return WindowAround(one.editor) == window; });
}

void ConfirmEntries(const QORDialog& by) {
  Turn::Get().AtEnd([window = WindowAround(&by), transaction = features::Journal::Get().Current()] {
    if (!features::Journal::Get().IsEmpty(transaction)) ForgetEntries(window);
  });
}

// Of what people see in front of them. The program may have put something else there since.
static std::vector<Entry>::iterator FindLast(std::vector<Entry>& entries, QORDlgEditor::Content Entry::*present) {
  auto isThere = [&](const Entry& one) {
    return one.editor && one.editor->IsShown() && one.editor->IsSensitive() && one.editor->IsOwnDocumentShown() &&
           one.editor->GetContent() == one.*present;
  };
  auto last = std::find_if(entries.rbegin(), entries.rend(), isThere);
  return last == entries.rend() ? entries.end() : std::prev(last.base());
}

static bool TurnEntry(bool isBack, bool isAsked) {
  auto& from = isBack ? typed : takenBack;
  auto last = FindLast(from, isBack ? &Entry::after : &Entry::before);
  if (last == from.end() && isBack && !isAsked) takenBack.clear();  // a step of the model goes, and comes back first
  if (last == from.end() || isAsked) return last != from.end();
  Entry turned = *last;
  from.erase(last);
  (isBack ? takenBack : typed).push_back(turned);
  turned.editor->PutBack(isBack ? turned.before : turned.after);
  return true;
}

QOR_AT_LOAD { QORHistory::EnterBefore(TurnEntry); };
}  // namespace qor
