// The specification tree. Items are changed in place, so that the place where the user looks stays.
#include <QTreeWidget>

#include "scene/images/QORPixelImage.h"
#include "window/kinds/kinds.h"
#include "window/kinds/nodes.h"

namespace qor {
namespace {
struct Item : QTreeWidgetItem {
  const QORGraphNode* node = nullptr;
};
}  // namespace

static void PaintItem(Item& item, QORGraphNode& node) {
  item.node = &node;
  item.setText(0, TextOf(node));
  if (const QORPixelImage* image = node.GetImage()) {
    QORPixelImage copy(*image);
    copy.ChangeFormat(QORPixelImage::RGBA);
    QImage rows(copy.GetPixels(), copy.GetWidth(), copy.GetHeight(), QImage::Format_RGBA8888);
    item.setIcon(0, QIcon(QPixmap::fromImage(rows.mirrored())));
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
  for (auto [node, level] : box.GetController()->GetRows()) {
    while (int(open.size()) > level + 1) close();
    auto& [father, painted] = open.back();
    if (father->childCount() == painted) father->addChild(new Item);
    auto* item = static_cast<Item*>(father->child(painted++));
    PaintItem(*item, *node);
    if (node == box.GetCenter()) center = item;
    open.emplace_back(item, 0);
  }
  while (!open.empty()) close();
  if (center) tree.scrollToItem(center, QAbstractItemView::PositionAtCenter);
}

QWidget* MakeTree(QORNavigBox& shown, Mirror& mirror, QWidget* parent) {
  auto* tree = new QTreeWidget(parent);
  tree->setHeaderHidden(true);
  tree->setExpandsOnDoubleClick(false);
  tree->setSelectionMode(QAbstractItemView::MultiSelection);  // as the program says
  tree->setContextMenuPolicy(Qt::CustomContextMenu);
  using Action = void (*)(QORNavigBox&, QORGraphNode&);
  auto connect = [tree, &mirror](auto signal, Action action) {
    QObject::connect(tree, signal, [&mirror, action](QTreeWidgetItem* item) {
      ActOn(mirror, static_cast<Item*>(item)->node, action);
    });
  };
  connect(&QTreeWidget::itemClicked,
          [](QORNavigBox& box, QORGraphNode& node) { box.UserClick(node, PressedModifier()); });
  connect(&QTreeWidget::itemDoubleClicked, [](QORNavigBox& box, QORGraphNode& node) { box.UserDoubleClick(node); });
  connect(&QTreeWidget::itemExpanded, [](QORNavigBox& box, QORGraphNode& node) { box.UserExpand(node, 1); });
  connect(&QTreeWidget::itemCollapsed, [](QORNavigBox& box, QORGraphNode& node) { box.UserExpand(node, 0); });
  QObject::connect(tree, &QWidget::customContextMenuRequested, [tree, &mirror](const QPoint& at) {
    if (QTreeWidgetItem* item = tree->itemAt(at))
      OpenNodeMenu(mirror, static_cast<Item*>(item)->node, tree->viewport()->mapToGlobal(at));
  });
  mirror.paint = [tree, &shown] { PaintRows(*tree, shown); };
  mirror.lineAt = [tree](int line) {  // all that is shown stands in one row below the other
    QTreeWidgetItemIterator item(tree);
    item += line;
    tree->scrollToItem(*item);
    return std::pair(tree->viewport(), tree->visualItemRect(*item).center());
  };
  return tree;
}
}  // namespace qor
