#pragma once
// The cells of a scope's body with the nodes that name them: built at the first resolution, then only looked up in.
#include <algorithm>
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpScope.h"
#include "naming/names.h"

namespace qor::naming {
template <class T>
void AddOnce(std::vector<T>& list, const T& value) {
  if (std::find(list.begin(), list.end(), value) == list.end()) list.push_back(value);
}

// What a cell is in its body. Faces, borders and the edges of wires have a node, the others are named by those around.
enum class CellType { Face, InnerEdge, InnerVertex, BorderEdge, BorderVertex, WireEdge, WireVertex };

struct IndexedCell {
  QORCell_var cell;
  short dimension = 0;
  CellType type = CellType::Face;
  std::vector<int> boundary, bounded;  // positions of cells one dimension lower and higher
  QORBrpObject* node = nullptr;
  const Joint* joint = nullptr;

  bool HasName() const { return type == CellType::Face || type == CellType::WireEdge || IsBorder(); }

  bool IsBorder() const { return type == CellType::BorderEdge || type == CellType::BorderVertex; }
};

class ScopeIndex {
 public:
  explicit ScopeIndex(const QORBrpScope& scope);
  void Enter(const QORBrpScope& scope);  // its nodes and joints, once they are all there

  const QORBrpScope& scope;
  QORBody_var body;  // empty for a scope that only lists cells
  std::vector<IndexedCell> cells;
  // Of faces, by which of their names they are asked for: whoever looks for a piece asks all results before.
  mutable std::map<std::pair<int, const Label*>, const Label*> pieceNames;

  const Names& GetNames() const;  // made when somebody asks by a label: most results are never asked

  int Find(const QORBaseUnknown_var& cell) const;  // its position, -1 when the scope does not hold it

  int CellOfNode(int position) const { return cellOfNode[std::size_t(position)]; }  // -1 without a cell

  // By which nodes a face is known beside one of its edges, or at one of its corners: a merged face bears several
  // names, but not everywhere.
  std::vector<QORBrpObject*> NodesBeside(int face, int edge) const;
  std::vector<QORBrpObject*> NodesAt(int face, int vertex) const;
  std::vector<int> FacesAround(int vertex) const;
  std::vector<int> Around(int cell) const;  // all that has a name and meets there: what an edge or vertex is named by
  // 1 when the border of the face runs along the edge that it lies beside, as seen from outside of the solid, -1
  // against it. 0 when there is no outside.
  int DirectionOutside(const QORBoundedCell& face) const;
  // The faces around a corner of a solid, anticlockwise as seen from outside. Empty where they have no such order.
  const std::vector<int>& OrderAround(int vertex) const;

 private:
  std::vector<int> FindOrderAround(int vertex) const;
  int Add(const QORCell_var& cell);
  void AddCells(const QORBrpScope& scope);
  CellType TypeOf(const IndexedCell& cell) const;

  std::unordered_map<const QORBaseUnknown*, int> positions;
  std::vector<int> cellOfNode;
  mutable std::optional<Names> names;
  mutable std::unordered_map<int, std::vector<int>> orders;  // around the vertices that were asked for
};
}  // namespace qor::naming
