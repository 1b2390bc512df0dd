#pragma once
// What people typed into a panel and did not confirm yet. Undo takes that back before any step of the model, and Redo
// does it again.
class QORDialog;
class QORDlgEditor;

namespace qor {
void KeepEntry(QORDlgEditor&);                // before it takes what was typed
void ConfirmEntries(const QORDialog& by);     // in its window, if what people do with this widget changes the model
void ForgetEntries(const QORDialog* window);  // they count from now on, though settings are no part of the model
}  // namespace qor
