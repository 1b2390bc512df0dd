#pragma once
// Who picks something for a panel, or clicks beside it, and types on means that panel, though the main window has the
// keyboard then: of those that wait and can take the key the one that had the keyboard last.
//
// Some panels are left open beside the work, as to look something up (QORDlgDialog::IsLeftOpen). Once people have
// picked something since they left such a panel, Delete, Backspace and Escape mean the model, and what they type is for
// any other panel in which they work.
class QKeyEvent;
class QWidget;

namespace qor {
QWidget* FindTaker(const QKeyEvent& key);  // what takes it in that panel; null when no panel does
}  // namespace qor
