#pragma once
// All cells between the faces that a label names, whatever bounds them.
#include <optional>
#include <vector>

#include "naming/resolve.h"

namespace qor::naming {
using Nodes = std::vector<QORBrpObject*>;

// Nothing when it is gone or cannot be decided.
std::vector<Match> Find(const ScopeIndex& index, const Label* label);
// Where two faces meet and no third one, their edge is only divided.
bool IsDivision(const Label& corner);
// The seam of a round face ends at a corner that is nothing else.
bool IsSeam(const Label& corner);

class Search {
 public:
  // What bounds a piece may have been rounded: then the fillet stands for the faces that it joins, if these met there.
  enum Meaning { Itself, InItsPlace };

  Search(const ScopeIndex& index, const Label* label, Meaning meaning = Itself);

  std::vector<Match> Run() const;
  // Two pieces of a face may touch in one corner. Each lies beside others there, at least on one of its sides.
  bool IsCornerOf(int face, int vertex) const;
  std::optional<Match> MatchAt(int cell) const;

 private:
  const IndexedCell& At(int cell) const;
  bool Stands(const QORBrpObject* node, const Origins& ofPart) const;
  std::vector<int> CellsOf(const Origins& ofName) const;
  std::vector<Match> FindNodes(bool areBorders) const;
  // What bounds the cells of one part of the label: of the one that has the fewest, so that an edge or corner of a face
  // with thousands is found at once.
  std::vector<int> FewestBounds() const;
  std::vector<int> BoundsOf(const std::vector<int>& cells) const;
  std::vector<Match> Among(const std::vector<int>& cells) const;
  // An edge between two faces, or a vertex between two wire edges.
  std::optional<Match> MeetAt(int cell) const;
  bool Meet(int cell, int first, int second) const;
  // Whether the cell is what the label names at this position of the corner.
  bool IsAt(int vertex, std::size_t part, int cell) const;
  std::optional<Match> CornerAt(int vertex) const;

  const ScopeIndex& index;
  const Label* label;
  const Meaning meaning;
  std::vector<Origins> names;  // for each part of the label
};
}  // namespace qor::naming
