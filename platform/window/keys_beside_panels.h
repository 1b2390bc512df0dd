#pragma once
// Who picks something for a panel, or clicks beside it, and types on means that panel, though the main window has the
// keyboard then: of those that wait and can take the key the one that had the keyboard last.
class QKeyEvent;
class QWidget;

namespace qor {
QWidget* FindTaker(const QKeyEvent& key);  // what takes it in that panel; null when no panel does
}  // namespace qor
