// The specification tree. Items are changed in place, so that the place where the user looks stays.
#include <QTreeWidget>

#include "scene/QORColormap.h"
#include "scene/QORPixelImage.h"
#include "tree/QORNavigBox.h"
#include "window/Desk.h"
#include "window/kinds/kinds.h"
#include "window/menus.h"

namespace qor {
namespace {
struct Item : QTreeWidgetItem {
  features::Ref<QORGraphNode> node;
};
}  // namespace

static QColor ColorOf(int index) {
  static const QORColormap colors;
  const auto& color = colors.GetColor(index);
  return {color.red, color.green, color.blue};
}

static void PaintItem(Item& item, QORGraphNode& node) {
  item.node = &node;
  QStringList lines;
  for (const auto& line : node.GetIdentificators()) lines << ToScreen(line);
  item.setText(0, lines.join('\n'));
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
  item.setBackground(0, node.GetEmphasis() ? QBrush(ColorOf(node.GetColor())) : QBrush());
  item.setForeground(0, node.GetEmphasis() ? QBrush(Qt::white) : QBrush());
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
  auto act = [&mirror](QTreeWidgetItem* item, const std::function<void(QORGraphNode&)>& what) {
    features::Ref<QORGraphNode> node = static_cast<Item*>(item)->node;
    mirror.Act([&] {
      if (node->GetController()) what(*node);
    });
  };
  QObject::connect(tree, &QTreeWidget::itemClicked, [act, &shown](QTreeWidgetItem* item) {
    act(item, [&](QORGraphNode& node) { shown.UserClick(node, PressedModifier()); });
  });
  QObject::connect(tree, &QTreeWidget::itemDoubleClicked, [act, &shown](QTreeWidgetItem* item) {
    act(item, [&](QORGraphNode& node) { shown.UserDoubleClick(node); });
  });
  QObject::connect(tree, &QTreeWidget::itemExpanded, [act, &shown](QTreeWidgetItem* item) {
    act(item, [&](QORGraphNode& node) { shown.UserExpand(node, 1); });
  });
  QObject::connect(tree, &QTreeWidget::itemCollapsed, [act, &shown](QTreeWidgetItem* item) {
    act(item, [&](QORGraphNode& node) { shown.UserExpand(node, 0); });
  });
  QObject::connect(tree, &QWidget::customContextMenuRequested, [act, tree, &shown, &mirror](const QPoint& at) {
    QTreeWidgetItem* item = tree->itemAt(at);
    if (!item) return;
    act(item, [&](QORGraphNode& node) { shown.UserOpenMenu(node); });
    if (mirror.shown) ShowFrameMenu(tree->viewport()->mapToGlobal(at), shown.GetContextualMenu());
  });
  mirror.paint = [tree, &shown] { PaintRows(*tree, shown); };
  return tree;
}
}  // namespace qor
