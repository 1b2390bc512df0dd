#pragma once
// Drag and drop on the screen. The widget where it began gets all events of the mouse; these find the one under it.
class QPoint;
class QWidget;

namespace qor {
void ShowDrag(QWidget& from, const QPoint& at);  // the cursor tells whether a drop is possible there
void DropAt(QWidget& from, const QPoint& at);
}  // namespace qor
