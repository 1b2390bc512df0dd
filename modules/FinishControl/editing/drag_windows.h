#pragma once
// Between which windows a material is being dragged. Within one window it moves, elsewhere it is copied.
class QORCommand;

namespace materials {
extern QORCommand *dragSourceWindow, *dropTargetWindow;  // null while nothing is dragged; compared, never followed

QORCommand* WindowOf(QORCommand* widget);  // the widget itself when it lies in none
}  // namespace materials
