// The specification tree. Items are changed in place, so that the place where the user looks stays.
#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QPointer>
#include <QScrollBar>
#include <QStyledItemDelegate>
#include <QTimer>
#include <QTreeWidget>
#include <algorithm>

#include "window/Desk.h"
#include "window/drags.h"
#include "window/keys_beside_panels.h"
#include "window/kinds/kinds.h"
#include "window/kinds/nodes.h"

namespace qor {
namespace {
struct Item : QTreeWidgetItem {
  const QORGraphNode* node = nullptr;
  QString icon;  // its name
};
}  // namespace

static void PaintItem(Item& item, QORGraphNode& node) {
  item.node = &node;
  item.setText(0, TextOf(node));
  // A new icon makes the widget measure the whole row again, also when it looks like the old one.
  if (QString icon = NameOfIcon(node); icon.isEmpty() || item.icon != icon) {
    item.icon = icon;
    item.setIcon(0, IconOf(node));
  }
  QFont font = item.font(0);
  font.setBold(node.GetCurrent());
  font.setUnderline(node.IsMarked());
  item.setFont(0, font);
  QColor ground = GroundOf(node);
  item.setBackground(0, ground.isValid() ? QBrush(ground) : QBrush());
  item.setForeground(0, ground.isValid() ? QBrush(Qt::white) : QBrush());
  item.setChildIndicatorPolicy(node.HasChildren() ? QTreeWidgetItem::ShowIndicator
                                                  : QTreeWidgetItem::DontShowIndicator);
  item.setExpanded(!node.IsClosed());
  item.setSelected(node.IsSelected());
}

// Rows come from above, each with its level.
static void PaintRows(QTreeWidget& tree, QORNavigBox& box) {
  std::vector<std::pair<QTreeWidgetItem*, int>> open{{tree.invisibleRootItem(), 0}};  // with children painted so far
  auto close = [&] {
    auto [item, painted] = open.back();
    while (item->childCount() > painted) delete item->takeChild(item->childCount() - 1);
    open.pop_back();
  };
  Item* center = nullptr;
  const QORGraphNode* asked = box.TakeCenter();
  for (auto [node, level] : box.GetController()->GetRows()) {
    while (int(open.size()) > level + 1) close();
    auto& [father, painted] = open.back();
    if (father->childCount() == painted) father->addChild(new Item);
    auto* item = static_cast<Item*>(father->child(painted++));
    PaintItem(*item, *node);
    if (node == asked) center = item;
    open.emplace_back(item, 0);
  }
  while (!open.empty()) close();
  if (center) tree.scrollToItem(center, QAbstractItemView::PositionAtCenter);
}

namespace {
// Without a frame around what has the keyboard, which would still look selected when nothing is.
struct Row : QStyledItemDelegate {
  using QStyledItemDelegate::QStyledItemDelegate;

  void initStyleOption(QStyleOptionViewItem* look, const QModelIndex& row) const override {
    QStyledItemDelegate::initStyleOption(look, row);
    look->state &= ~QStyle::State_HasFocus;
  }
};

// Arrows select, Enter edits; what the tree has no use for goes on to the program.
class Tree : public QTreeWidget {
 public:
  Tree(Mirror& mirror, QWidget* parent) : QTreeWidget(parent), mirror(mirror) {
    setHeaderHidden(true);
    header()->setStretchLastSection(false);
    header()->setSectionResizeMode(QHeaderView::ResizeToContents);  // else deep labels are cut off
    setExpandsOnDoubleClick(false);
    setSelectionMode(NoSelection);  // the program says what is selected
    setContextMenuPolicy(Qt::CustomContextMenu);
    setIconSize({22, 22});
    setItemDelegate(new Row(this));
    scrolling.setInterval(50);
    scrolling.callOnTimeout([this] { verticalScrollBar()->setValue(verticalScrollBar()->value() + rowsAhead); });
  }

  static const QORGraphNode* NodeOf(const QTreeWidgetItem* item) {
    return item ? static_cast<const Item*>(item)->node : nullptr;
  }

  void keyPressEvent(QKeyEvent* event) override {
    static const int moves[] = {Qt::Key_Up,     Qt::Key_Down,     Qt::Key_Left, Qt::Key_Right,
                                Qt::Key_PageUp, Qt::Key_PageDown, Qt::Key_Home, Qt::Key_End};
    bool enter = event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter;
    if (enter && !FindTaker(*event))
      return ActOn(mirror, NodeOf(currentItem()),
                   [](QORNavigBox& box, QORGraphNode& node) { box.UserDoubleClick(node); });
    if (!std::ranges::count(moves, event->key())) return event->ignore();
    const QTreeWidgetItem* before = currentItem();
    QTreeWidget::keyPressEvent(event);
    if (currentItem() != before)
      ActOn(mirror, NodeOf(currentItem()),
            [](QORNavigBox& box, QORGraphNode& node) { box.UserClick(node, PressedModifier()); });
  }

  void mousePressEvent(QMouseEvent* event) override {
    if (IsMouseHeld()) return;  // another button in the middle of a drag
    dragged = false;
    pressedAt = event->pos();
    bool isOnRow = event->button() == Qt::LeftButton && mirror.shown;
    pressed = isOnRow ? FindNode(static_cast<QORNavigBox&>(*mirror.shown), NodeOf(itemAt(pressedAt))) : nullptr;
    if (pressed)
      HoldMouse([self = QPointer<Tree>(this)](LetGo) {
        if (self) self->LetGoOf();
      });
    QTreeWidget::mousePressEvent(event);
  }

  void mouseMoveEvent(QMouseEvent* event) override {
    bool starts = !IsDragging() && event->buttons() & Qt::LeftButton && pressed &&
                  (event->pos() - pressedAt).manhattanLength() >= QApplication::startDragDistance();
    dragged |= starts;
    if (starts)
      ActOn(mirror, std::exchange(pressed, {}),
            [](QORNavigBox& box, QORGraphNode& node) { box.UserStartDrag(node, PressedModifier()); });
    if (IsDragging()) ShowDrag(*this, event->globalPosition().toPoint());  // one move may lead far away
  }

  void mouseReleaseEvent(QMouseEvent* event) override {
    if (event->button() == Qt::LeftButton) FreeMouse();
    pressed = nullptr;
    if (!dragged) return QTreeWidget::mouseReleaseEvent(event);
    if (event->button() != Qt::LeftButton) return;
    if (IsDragging()) DropAt(*this, event->globalPosition().toPoint());
    dragged = false;
    setState(NoState);
  }

  // While something is dragged at the upper or lower border, the rows beyond it come.
  void ScrollFor(const QPoint& dragged) {
    constexpr int border = 8;  // less than half a row: who points at the middle of the last one means that
    bool isAbove = dragged.y() < border, isBelow = dragged.y() >= viewport()->height() - border;
    rowsAhead = isBelow - isAbove;
    if (!rowsAhead) return scrolling.stop();
    if (!scrolling.isActive()) scrolling.start();
  }

 private:
  void LetGoOf() {
    pressed = nullptr;
    dragged = true;
  }

  Mirror& mirror;
  QTimer scrolling;
  int rowsAhead = 0;  // of each step
  QPoint pressedAt;
  features::Ref<QORGraphNode> pressed;  // the wheel may bring another row there before the drag starts
  bool dragged = false;                 // or given up since the button was pressed: its release is no click
};
}  // namespace

static unsigned DragOverTree(QORNavigBox& box, const QORGraphNode* drawn, DragStep step) {
  if (step == DragStep::Leave) return AskDropTarget(&box, nullptr, step, 0);
  return box.UserDrag(FindNode(box, drawn), step == DragStep::Drop);
}

QWidget* MakeTree(QORNavigBox& shown, Mirror& mirror, QWidget* parent) {
  auto* tree = new Tree(mirror, parent);
  using Action = void (*)(QORNavigBox&, QORGraphNode&);
  auto connect = [tree, &mirror](auto signal, Action action) {
    // A double click on the white beside a label comes without an item.
    QObject::connect(tree, signal,
                     [&mirror, action](QTreeWidgetItem* item) { ActOn(mirror, Tree::NodeOf(item), action); });
  };
  connect(&QTreeWidget::itemClicked,
          [](QORNavigBox& box, QORGraphNode& node) { box.UserClick(node, PressedModifier()); });
  connect(&QTreeWidget::itemDoubleClicked, [](QORNavigBox& box, QORGraphNode& node) { box.UserDoubleClick(node); });
  connect(&QTreeWidget::itemExpanded, [](QORNavigBox& box, QORGraphNode& node) { box.UserExpand(node, 1); });
  connect(&QTreeWidget::itemCollapsed, [](QORNavigBox& box, QORGraphNode& node) { box.UserExpand(node, 0); });
  QObject::connect(tree, &QWidget::customContextMenuRequested, [tree, &mirror](const QPoint& at) {
    if (QTreeWidgetItem* item = IsMouseHeld() ? nullptr : tree->itemAt(at))
      OpenNodeMenu(mirror, Tree::NodeOf(item), tree->viewport()->mapToGlobal(at));
  });
  mirror.paint = [tree, &shown] { PaintRows(*tree, shown); };
  mirror.lineAt = [tree](int line) {  // all that is shown stands in one row below the other
    QTreeWidgetItemIterator item(tree);
    item += line;
    tree->scrollToItem(*item);
    return std::pair(tree->viewport(), tree->visualItemRect(*item).center());
  };
  mirror.drag = [tree, &shown](const QPoint& at, DragStep step) {
    QPoint inside = tree->viewport()->mapFrom(tree, at);
    tree->ScrollFor(step == DragStep::Over ? inside : tree->viewport()->rect().center());
    return DragOverTree(shown, Tree::NodeOf(tree->itemAt(inside)), step);
  };
  return tree;
}
}  // namespace qor
