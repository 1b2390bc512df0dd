#pragma once
// Drags on the screen. The widget where one began gets all events of the mouse; these find the one under it.
class QPoint;
class QWidget;

namespace qor {
void ShowDrag(QWidget& from, const QPoint& at);  // the cursor tells whether a drop is possible there
void DropAt(QWidget& from, const QPoint& at);

// Ends drags in the name of the user, wherever the keyboard is, and those whose release went to somebody else.
void WatchMouse();
void CheckButton();  // as WatchMouse does with each event; for times without any
}  // namespace qor
