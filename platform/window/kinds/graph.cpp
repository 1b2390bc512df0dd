// A graph: levels from left to right, each node once, with arcs from fathers to children.
#include <QIcon>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <algorithm>

#include "tree/QORNavigViewer.h"
#include "window/kinds/kinds.h"
#include "window/kinds/nodes.h"

namespace qor {
static constexpr int IconSize = 22;

namespace {
struct Place {
  const QORGraphNode* node;
  int level;
  QString text;
  QIcon icon;
  QColor ground;
  bool selected;
  QRect box;
  float line = 0;                // of the drawing, from above
  std::vector<size_t> children;  // the places that arcs lead to
};

class Graph : public QWidget {
 public:
  explicit Graph(Mirror& mirror) : mirror(mirror) {}

  void LayOut(QORNavigViewer& shown);

  QPoint PlaceOf(const QORGraphNode* node) const {
    auto found = std::ranges::find(places, node, &Place::node);
    return found == places.end() ? QPoint() : found->box.center();
  }

  void paintEvent(QPaintEvent*) override;

  void mousePressEvent(QMouseEvent* event) override {
    if (event->button() == Qt::LeftButton)
      ActOn(mirror, Find(event->pos()),
            [](QORNavigBox& box, QORGraphNode& node) { box.UserClick(node, PressedModifier()); });
  }

  void mouseDoubleClickEvent(QMouseEvent* event) override {
    ActOn(mirror, Find(event->pos()), [](QORNavigBox& box, QORGraphNode& node) { box.UserDoubleClick(node); });
  }

  void contextMenuEvent(QContextMenuEvent* event) override {
    if (auto* node = Find(event->pos())) OpenNodeMenu(mirror, node, event->globalPos());
  }

 private:
  void ReadNodes(QORNavigController& controller);
  void PlaceLines();
  void PlaceBoxes();

  const QORGraphNode* Find(const QPoint& at) const {
    auto found = std::ranges::find_if(places, [&](const Place& place) { return place.box.contains(at); });
    return found == places.end() ? nullptr : found->node;
  }

  Mirror& mirror;
  QORGraph look;
  std::vector<Place> places;  // a father before what lies below him
};
}  // namespace

void Graph::ReadNodes(QORNavigController& controller) {
  auto rows = controller.GetRows();
  places.clear();
  for (auto [node, level] : rows) {
    QString text = TextOf(*node);
    QIcon icon = IconOf(*node);
    QRect box({}, fontMetrics().size(0, text) + QSize(icon.isNull() ? 12 : 16 + IconSize, 8));
    if (!icon.isNull()) box.setHeight(std::max(box.height(), IconSize + 4));
    places.push_back({node, level, text, icon, GroundOf(*node), node->IsSelected() != 0, box, 0, {}});
  }
  for (size_t i = 0; i < rows.size(); ++i) {
    if (rows[i].node->IsClosed()) continue;
    for (const QORGraphNode* child : rows[i].node->GetChildren())
      if (auto found = std::ranges::find(places, child, &Place::node); found != places.end())
        places[i].children.push_back(found - places.begin());
  }
}

// From the last to the first: nodes without children take the next free line, others stand beside theirs.
void Graph::PlaceLines() {
  float free = 0;
  for (size_t i = places.size(); i-- > 0;) {
    const Place *first = nullptr, *last = nullptr;
    for (size_t j = i + 1; j < places.size() && places[j].level > places[i].level; ++j)
      if (places[j].level == places[i].level + 1) {
        last = &places[j];
        first = first ? first : last;
      }
    places[i].line = !first ? free-- : look.centred ? (first->line + last->line) / 2 : first->line;
  }
  for (Place& place : places) place.line -= free + 1;
}

// Packed levels are as wide as they need, others as the widest.
void Graph::PlaceBoxes() {
  std::vector<int> widths;
  int height = 0;
  for (const Place& place : places) {
    widths.resize(std::max(widths.size(), size_t(place.level) + 1));
    widths[place.level] = std::max(widths[place.level], place.box.width());
    height = std::max(height, place.box.height());
  }
  if (!look.packed && !widths.empty()) std::ranges::fill(widths, std::ranges::max(widths));
  QRect all;
  for (Place& place : places) {
    int left = look.depthMargin;
    for (int level = 0; level < place.level; ++level) left += widths[level] + 4 * look.depthMargin;
    place.box.moveTo(left, look.widthMargin + int(place.line * float(height + look.widthMargin)));
    all |= place.box;
  }
  setFixedSize(all.right() + look.depthMargin, all.bottom() + look.widthMargin);
}

void Graph::LayOut(QORNavigViewer& shown) {
  look = shown.GetGraph();
  ReadNodes(*shown.GetController());
  PlaceLines();
  PlaceBoxes();
  update();
}

void Graph::paintEvent(QPaintEvent*) {
  QPainter painter(this);
  for (const Place& father : places)
    for (size_t child : father.children) {
      QPoint from(father.box.right(), father.box.center().y());
      QPoint to(places[child].box.left(), places[child].box.center().y());
      int bend = to.x() - 2 * look.depthMargin;
      if (look.squareArcs)
        painter.drawPolyline(QPolygon({from, {bend, from.y()}, {bend, to.y()}, to}));
      else
        painter.drawLine(from, to);
    }
  for (const Place& place : places) {
    bool coloured = place.selected || place.ground.isValid();
    painter.setBrush(place.selected ? palette().highlight() : coloured ? QBrush(place.ground) : palette().base());
    painter.setPen(palette().color(QPalette::Text));
    painter.drawRect(place.box);
    painter.setPen(palette().color(coloured ? QPalette::HighlightedText : QPalette::Text));
    QRect label = place.box;
    if (!place.icon.isNull()) {
      label.setLeft(label.left() + IconSize + 4);
      place.icon.paint(&painter, place.box.left() + 4, place.box.center().y() - IconSize / 2, IconSize, IconSize);
    }
    painter.drawText(label, Qt::AlignCenter, place.text);
  }
}

QWidget* MakeGraph(QORNavigViewer& shown, Mirror& mirror, QWidget* parent) {
  auto* area = new QScrollArea(parent);
  auto* graph = new Graph(mirror);
  area->setWidget(graph);
  mirror.lineAt = [area, graph, &shown](int line) {
    QPoint place = graph->PlaceOf(shown.GetController()->GetRows()[line].node);
    area->ensureVisible(place.x(), place.y());
    return std::pair(static_cast<QWidget*>(graph), place);
  };
  mirror.paint = [area, graph, &shown] {
    graph->LayOut(shown);
    QPoint center = graph->PlaceOf(shown.GetCenter());
    if (!center.isNull()) area->ensureVisible(center.x(), center.y(), area->width() / 2, area->height() / 2);
  };
  return area;
}
}  // namespace qor
