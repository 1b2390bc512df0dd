#pragma once
// The pieces of a face or edge: what bounds each of them and none of the others, and which of them a label means by
// that.
#include <array>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "NumKit/QORMathVector.h"
#include "naming/course.h"
#include "naming/search.h"

namespace qor::naming {
constexpr double Resolution = 0.001;  // millimetres

// A ring between a plane and one of these is all that they have in common, however much of it is left.
bool IsOnRing(const ScopeIndex& index, int at);
bool IsWholeRing(const ScopeIndex& index, int at);

class Pieces {
  using RoundEnds = std::vector<std::pair<QORBrpObject*, Label::Kind>>;

 public:
  Pieces(const ScopeIndex& index, const std::vector<Match>& all);

  // Where it is a ring that may have others beside it.
  Label::List RoundEndOf(std::size_t piece, const Nodes& as) const;
  // At which end of a round face.
  Label::List EndOfRing(std::size_t piece, const Nodes& as) const;
  // What bounds this piece and no other one. What old features made comes first: it lasts longest. The youngest stays,
  // too, as it mostly tells from which result on the piece is one of its own.
  Label::List LimitsOf(std::size_t piece, const Nodes& as = {}) const;
  // Of all that the piece goes over into.
  Label::List OuterEndsOf(std::size_t piece, const Nodes& as) const;
  // Where others have cut into a ring that is an end of a round face, and what is left hangs together.
  Label::List CutEndOf(std::size_t piece, const Nodes& as) const;
  // Which of several rings, when a bore begins or ends more than once in the same face.
  void TellRing(Label& label, std::size_t piece) const;
  // What hangs together of these, one after the other along the axis of the round face: that goes along when it turns.
  std::vector<std::vector<std::size_t>> Apart(std::vector<std::size_t> pieces, const Label::List& limits) const;
  // Those that one of the limits bounds still.
  std::vector<std::size_t> Within(const Label::List& given) const;
  // Whether they are one piece that is only divided.
  bool AreOne(const std::vector<std::size_t>& pieces) const;
  // All parts of a face that others have parted, of which these have corners of it. None when one lies behind a wall
  // that bounded it: then the walls have changed places, and its corners lie on what were its neighbours.
  std::vector<std::size_t> PartsOfFace(const std::vector<std::size_t>& faces, const Label::List& limits) const;
  // All that lies between the ends of a piece that others have parted since.
  std::set<std::size_t> PartsOf(const Label::List& limits) const;
  bool HasLostEnd(const Label::List& limits) const;
  // Whether a straight piece would end before it begins.
  bool IsInverted(const Label::List& limits) const;
  std::vector<std::size_t> Every() const;
  // All, when they are one.
  std::vector<std::size_t> OnlyOne() const;
  std::vector<std::size_t> OnlyRing() const;
  // Without limits: rings, and what has no corner of its own.
  std::vector<std::size_t> Unlimited() const;
  // By place and size, never by the order of cells: the kernel changes it whenever a later operation is added.
  int RankAmong(const std::vector<std::size_t>& alike, std::size_t piece) const;

 private:
  const IndexedCell& At(int cell) const;
  // Corners, ends and closed edges.
  std::set<int> BoundsOf(int cell) const;

  // --- Pieces that tell where they begin and end ---
  Label::List EndsOf(std::size_t first, std::size_t last, const Nodes& as) const;
  // Where faces of several shapes are one, the corner lasts as long as one of the shapes has it that make the edge:
  // when one grows beyond the other, their faces come apart.
  Label::List NamesOfEnd(std::size_t piece, Course::Way way, const Nodes& as) const;
  // Those that begin or end at a corner, or at what joins its faces now.
  std::set<std::size_t> Leaving(const Label* corner, Course::Way way) const;
  using Ends = std::array<std::set<std::size_t>, 2>;
  Ends FindEnds(const Label::List& limits) const;
  // How far along the line of a straight piece the corner was, by the walls that made it: others may cover them there.
  std::optional<double> ReachOfCovered(const Label* corner, std::size_t piece) const;
  bool EndedAtPatch(const Label* limit) const;
  // From where the piece began to where it ended. One end is enough to know it by: it may have grown and shrunk at the
  // other, and may be divided now.
  std::vector<std::size_t> Along(const Label::List& limits) const;
  // Nothing bounds the piece any more. The edge is in one now, and contains it when nothing parts it from others.
  std::vector<std::size_t> InWhole() const;
  std::vector<std::size_t> HangingOn(std::size_t first, const std::vector<std::size_t>& pieces) const;
  bool IsClosed(const std::vector<std::size_t>& pieces) const;

  // --- Ends of round faces ---
  bool IsRing(std::size_t piece) const;
  // At which ends of round faces the edge lies, or the other side of a chamfer or fillet that it bounds.
  RoundEnds RoundEndsOf(int edge, const Origins& wanted = {}) const;
  // Whether the surface has neither a plane nor an axis.
  bool IsFree(int face) const;
  // The oldest face comes first.
  RoundEnds OwnRoundEndsOf(int edge) const;
  std::vector<std::size_t> AtRoundEnd(const Label& end) const;
  // Null when they tell no end of a round face.
  QORMathVector AxisOf(const Label::List& limits) const;

  // --- Others ---
  std::set<std::size_t> BoundedBy(const Label* limit) const;
  // 1 when the face lies in front of the wall as a whole, -1 behind it. 0 on both sides, and beside curved walls.
  int SideOf(int wall, std::size_t face) const;
  bool IsUndone(const Label* limit) const;
  // Where a face was one with the wall of another shape, its corners may belong to that alone, and go with it.
  bool Names(const Label* limit, const Match& piece) const;
  // What is left of a face that another shape has cut may lie anywhere on it.
  bool IsParted(int cell) const;
  // Given by the faces around it: it touches all of them, or what joins them to it.
  std::vector<std::size_t> Beside(const Label::List& faces) const;
  // Over the edges of a face, or the ends of an edge.
  Nodes NodesAround(int cell) const;
  bool ComesFirst(std::size_t a, std::size_t b, const QORMathVector& axis) const;

  const ScopeIndex& index;
  const std::vector<Match>& all;
  const Course course;
  std::vector<std::set<int>> bounds;  // of each piece
};
}  // namespace qor::naming
