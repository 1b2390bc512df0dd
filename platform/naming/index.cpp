#include "naming/index.h"

#include <algorithm>
#include <map>

#include "naming/QORBrpGraph.h"

namespace qor::naming {
ScopeIndex::ScopeIndex(const QORBrpScope& scope) : scope(scope), body(scope.GetAssociatedObject(1)) {
  AddCells(scope);
  for (int i = 0; i < int(cells.size()); ++i)
    for (int bounding : cells[std::size_t(i)].boundary) cells[std::size_t(bounding)].bounded.push_back(i);
  for (auto& cell : cells) cell.type = TypeOf(cell);
  Enter(scope);
}

void ScopeIndex::Enter(const QORBrpScope& scope) {
  names.reset();
  cellOfNode.clear();
  for (auto* node : scope.Nodes()) {
    cellOfNode.push_back(-1);
    for (int i = node->GetNbAssociatedObjects(); i >= 1; --i)
      if (int at = Find(node->GetAssociatedObject(i)); at >= 0) {
        cellOfNode.back() = at;
        if (auto& known = cells[std::size_t(at)].node; !known) known = node;
      }
  }
  for (auto& joint : scope.Joints())
    if (int at = Find(joint.edge.object ? joint.edge.object : scope.GetGraph()->FindObject(joint.edge.tag)); at >= 0)
      cells[std::size_t(at)].joint = &joint;
}

const Names& ScopeIndex::GetNames() const { return names ? *names : names.emplace(scope.Nodes()); }

void ScopeIndex::AddCells(const QORBrpScope& scope) {
  if (body) {
    auto all = body->cells(-1);
    cells.reserve(std::size_t(all.Size()));
    positions.reserve(cells.capacity());
    for (auto& cell : all)
      if (cell->GetDimension() < 3) Add(cell);
  } else {
    for (auto* node : scope.Nodes())
      for (int i = 1; i <= node->GetNbAssociatedObjects(); ++i)
        if (QORCell_var cell = node->GetAssociatedObject(i)) Add(cell);
  }
  for (std::size_t i = 0; i < cells.size(); ++i)  // grows with what bounds the cells of a scope without body
    for (auto& bounding : cells[i].cell->boundary()) {
      int at = Add(bounding);
      cells[i].boundary.push_back(at);
    }
}

int ScopeIndex::Add(const QORCell_var& cell) {
  auto [known, isNew] = positions.emplace(cell->GetImpl(), int(cells.size()));
  if (isNew) {
    cells.emplace_back();
    cells.back().cell = cell;
    cells.back().dimension = cell->GetDimension();
  }
  return known->second;
}

int ScopeIndex::Find(const QORBaseUnknown_var& cell) const {
  auto found = cell ? positions.find(cell->GetImpl()) : positions.end();
  return found == positions.end() ? -1 : found->second;
}

CellType ScopeIndex::TypeOf(const IndexedCell& cell) const {
  if (cell.dimension == 2) return CellType::Face;
  // An edge that begins and ends in the same vertex uses it twice.
  int uses = int(cell.bounded.size());
  if (uses == 1 && body) uses = cell.cell->bounded(body).Size();
  if (cell.dimension == 1) {
    return uses == 0 ? CellType::WireEdge : uses == 1 ? CellType::BorderEdge : CellType::InnerEdge;
  }
  if (uses <= 1) return CellType::BorderVertex;
  bool isWire = std::all_of(cell.bounded.begin(), cell.bounded.end(),
                            [&](int edge) { return cells[std::size_t(edge)].bounded.empty(); });
  return isWire ? CellType::WireVertex : CellType::InnerVertex;
}

std::vector<QORBrpObject*> ScopeIndex::NodesBeside(int face, int edge) const {
  auto* node = cells[std::size_t(face)].node;
  auto* joint = cells[std::size_t(edge)].joint;
  if (!joint) return {node};
  std::vector<QORBrpObject*> nodes;
  for (auto& pair : joint->pairs) nodes.push_back(pair[node != joint->sides[0]]);
  return nodes;
}

std::vector<QORBrpObject*> ScopeIndex::NodesAt(int face, int vertex) const {
  std::vector<QORBrpObject*> nodes;
  for (int edge : cells[std::size_t(vertex)].bounded) {
    auto& bounded = cells[std::size_t(edge)].bounded;
    if (std::find(bounded.begin(), bounded.end(), face) == bounded.end()) continue;
    for (auto* node : NodesBeside(face, edge)) AddOnce(nodes, node);
  }
  if (nodes.empty()) nodes.push_back(cells[std::size_t(face)].node);
  return nodes;
}

std::vector<int> ScopeIndex::FacesAround(int vertex) const {
  std::vector<int> faces;
  for (int edge : cells[std::size_t(vertex)].bounded)
    for (int face : cells[std::size_t(edge)].bounded) AddOnce(faces, face);
  return faces;
}

int ScopeIndex::DirectionOutside(const QORBoundedCell& face) const {
  auto solids = face.cell->bounded(body);
  if (solids.Size() != 1 || std::abs(solids[1].side) != 1) return 0;
  return face.side * solids[1].side < 0 ? 1 : -1;  // material lies below a face of side -1
}

const std::vector<int>& ScopeIndex::OrderAround(int vertex) const {
  auto known = orders.find(vertex);
  return known != orders.end() ? known->second : orders.emplace(vertex, FindOrderAround(vertex)).first->second;
}

// Along its border, seen from outside, a face arrives at the vertex on the edge that leads to the next face.
std::vector<int> ScopeIndex::FindOrderAround(int vertex) const {
  std::map<int, int> next;
  if (!body) return {};
  for (auto& [edge, side] : cells[std::size_t(vertex)].cell->bounded(body)) {
    auto faces = edge->bounded(body);
    if (faces.Size() != 2) return {};
    bool beginsHere = side > 0;
    for (int i : {1, 2}) {
      int direction = DirectionOutside(faces[i]);
      if (!direction) return {};
      if ((direction > 0) == beginsHere) continue;
      if (!next.emplace(Find(faces[i].cell), Find(faces[3 - i].cell)).second) return {};
    }
  }
  std::vector<int> order;
  for (int face = next.empty() ? -1 : next.begin()->first; order.size() < next.size(); face = next[face]) {
    if (!next.count(face) || (!order.empty() && face == order.front())) return {};
    order.push_back(face);
  }
  return order;
}

std::vector<int> ScopeIndex::Around(int cell) const {
  auto& bounded = cells[std::size_t(cell)].bounded;
  auto around = cells[std::size_t(cell)].dimension ? bounded : FacesAround(cell);
  if (!cells[std::size_t(cell)].dimension)
    std::copy_if(bounded.begin(), bounded.end(), std::back_inserter(around),
                 [&](int edge) { return cells[std::size_t(edge)].HasName(); });
  return around;
}
}  // namespace qor::naming
