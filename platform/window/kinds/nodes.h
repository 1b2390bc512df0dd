#pragma once
// How nodes of trees and graphs look, and what the user does with them.
#include "tree/QORNavigBox.h"
#include "window/Mirror.h"

class QColor;
class QIcon;
class QPoint;

namespace qor {
QString TextOf(QORGraphNode& node);
QColor GroundOf(QORGraphNode& node);  // invalid without emphasis
// Its icon or image with the masks over it; a null one when it has none.
QIcon IconOf(QORGraphNode& node);
// Nodes whose icons have one name look alike; empty for those with an image of their own.
QString NameOfIcon(QORGraphNode& node);

// The picture of a node keeps no hold on it: the node, and what it stands for, may be gone before it is painted again.
QORGraphNode* FindNode(QORNavigBox& box, const QORGraphNode* drawn);  // null when it is gone
void ActOn(Mirror& mirror, const QORGraphNode* drawn, const std::function<void(QORNavigBox&, QORGraphNode&)>& action);
void OpenNodeMenu(Mirror& mirror, const QORGraphNode* drawn, const QPoint& at);
}  // namespace qor
