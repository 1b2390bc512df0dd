// A graph: levels from left to right, each node once, with arcs from fathers to children.
#include <QIcon>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollArea>
#include <algorithm>
#include <functional>
#include <ranges>

#include "tree/QORNavigViewer.h"
#include "window/kinds/kinds.h"
#include "window/kinds/nodes.h"

namespace qor {
static constexpr int IconSize = 22;

namespace {
struct Place {
  const QORGraphNode* node = nullptr;  // null where only an arc passes
  int level = 0;
  QString text = {};
  QIcon icon = {};
  QColor ground = {};
  bool selected = false;
  QRect box = {};
  float line = 0;                                   // of the drawing, from above
  std::vector<size_t> fathers = {}, children = {};  // the places where arcs come from and lead to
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
  void PlaceLevels();
  void MakeWays();
  void PlaceLines();
  void PlaceBoxes();

  const QORGraphNode* Find(const QPoint& at) const {
    auto found = std::ranges::find_if(places, [&](const Place& place) { return place.box.contains(at); });
    return found == places.end() ? nullptr : found->node;
  }

  Mirror& mirror;
  QORGraph look;
  std::vector<Place> places;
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
    places.push_back({node, level, text, icon, GroundOf(*node), node->IsSelected() != 0, box});
  }
  for (size_t i = 0; i < rows.size(); ++i) {
    if (rows[i].node->IsClosed()) continue;
    for (const QORGraphNode* child : rows[i].node->GetChildren())
      if (auto found = std::ranges::find(places, child, &Place::node); found != places.end()) {
        places[i].children.push_back(found - places.begin());
        found->fathers.push_back(i);
      }
  }
}

// A father stands left of all his children, as far as they do not lead back to him; one without fathers right before
// the nearest child.
void Graph::PlaceLevels() {
  std::vector<size_t> order;  // fathers first
  std::vector<size_t> rank(places.size(), 0);
  std::vector<bool> entered(places.size());
  std::function<void(size_t)> walk = [&](size_t at) {
    entered[at] = true;
    for (size_t child : places[at].children)
      if (!entered[child]) walk(child);
    order.push_back(at);
  };
  for (size_t i = places.size(); i-- > 0;)
    if (!entered[i] && places[i].fathers.empty()) walk(i);
  for (size_t i = 0; i < places.size(); ++i)
    if (!entered[i]) walk(i);
  std::ranges::reverse(order);
  for (size_t i = 0; i < order.size(); ++i) rank[order[i]] = i;

  for (Place& place : places) place.level = 0;
  for (size_t at : order)
    for (size_t child : places[at].children)
      if (rank[child] > rank[at]) places[child].level = std::max(places[child].level, places[at].level + 1);
  for (Place& place : places) {
    if (!place.fathers.empty() || place.children.empty()) continue;
    auto levelOf = [this](size_t child) { return places[child].level; };
    place.level = std::max(0, std::ranges::min(place.children | std::views::transform(levelOf)) - 1);
  }
}

// An arc over several levels gets a line of its own in those between, so that it runs behind no other node.
void Graph::MakeWays() {
  for (size_t i = 0, count = places.size(); i < count; ++i)
    for (size_t j = 0; j < places[i].children.size(); ++j) {
      size_t end = places[i].children[j], from = i;
      for (int level = places[i].level + 1; level < places[end].level; ++level) {
        size_t way = places.size();
        places.push_back({.level = level, .fathers = {from}, .children = {end}});
        (from == i ? places[i].children[j] : places[from].children[0]) = way;
        std::ranges::replace(places[end].fathers, from, way);
        from = way;
      }
    }
}

// Each level in turn comes as near as it can to what its nodes lead to, then to what leads there.
void Graph::PlaceLines() {
  std::vector<std::vector<size_t>> levels;
  for (size_t i = 0; i < places.size(); ++i) {
    levels.resize(std::max(levels.size(), size_t(places[i].level) + 1));
    places[i].line = float(levels[places[i].level].size());
    levels[places[i].level].push_back(i);
  }
  auto arrange = [this](std::vector<size_t>& level, std::vector<size_t> Place::*neighbours) {
    auto wish = [&](size_t at) {
      const std::vector<size_t>& near = places[at].*neighbours;
      if (near.empty()) return places[at].line;
      if (!look.centred) return places[near[0]].line;
      float sum = 0;
      for (size_t one : near) sum += places[one].line;
      return sum / float(near.size());
    };
    std::vector<std::pair<float, size_t>> wanted;
    for (size_t at : level) wanted.emplace_back(wish(at), at);
    std::ranges::stable_sort(wanted, {}, &std::pair<float, size_t>::first);
    float free = wanted[0].first, tooFar = 0;
    for (size_t i = 0; i < wanted.size(); ++i) {
      auto [line, at] = wanted[i];
      level[i] = at;
      places[at].line = std::max(line, free);
      free = places[at].line + 1;
      tooFar += places[at].line - line;
    }
    for (size_t at : level) places[at].line -= tooFar / float(level.size());
  };
  constexpr int sweeps = 8;
  for (int sweep = 0; sweep < sweeps; ++sweep) {
    for (auto& level : levels) arrange(level, &Place::fathers);
    for (auto& level : levels | std::views::reverse) arrange(level, &Place::children);
  }
  if (places.empty()) return;
  float top = std::ranges::min_element(places, {}, &Place::line)->line;
  for (Place& place : places) place.line -= top;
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
  constexpr int arcs = 30;  // the least room for them
  QRect all;
  for (Place& place : places) {
    if (!place.node) place.box.setSize({widths[place.level], height});
    int left = look.depthMargin;
    for (int level = 0; level < place.level; ++level) left += widths[level] + arcs + 2 * look.depthMargin;
    place.box.moveTo(left, look.widthMargin + int(place.line * float(height + 2 * look.widthMargin)));
    all |= place.box;
  }
  setFixedSize(all.right() + look.depthMargin, all.bottom() + look.widthMargin);
}

void Graph::LayOut(QORNavigViewer& shown) {
  look = shown.GetGraph();
  ReadNodes(*shown.GetController());
  PlaceLevels();
  MakeWays();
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
    if (!place.node) {
      painter.drawLine(place.box.left(), place.box.center().y(), place.box.right(), place.box.center().y());
      continue;
    }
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
    QPoint center = graph->PlaceOf(shown.TakeCenter());
    if (!center.isNull()) area->ensureVisible(center.x(), center.y(), area->width() / 2, area->height() / 2);
  };
  return area;
}
}  // namespace qor
