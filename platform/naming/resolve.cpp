// From a label to its cells. It says which faces meet there (search.h) and, of a piece, what bounds it and none of the
// others. All cells between these faces come into question. Of several, this decides, in this order:
//
// 1. The latest result in which a face had this very name: whatever is left of that is meant, and nothing else.
// 2. The limits that are still there, or what joins the same faces in their place (pieces.h). One is enough, so a piece
//    may grow, shrink and merge, and others may part it. Its neighbour has other corners, even where the same faces
//    meet: their order around a corner is another one.
// 3. Nothing bounds the piece any more: the whole is meant once nothing parts it. Of a face, the latest result counts
//    in which something bounded it.
// 4. Which one it is of those that are alike, by their place.
//
// When that leaves none, or a doubt, the piece is lost: better than its neighbour.
#include "naming/resolve.h"

#include <algorithm>
#include <functional>
#include <set>

#include "NumKit/QORMathBox.h"
#include "naming/QORReportErrors.h"
#include "naming/labelling.h"
#include "naming/pieces.h"

namespace qor::naming {
static bool LiesBetween(const ScopeIndex& index, int division, const Label::List& corners) {
  auto ends = EndsOfDivided(index, division);
  return std::ranges::all_of(corners, [&](auto* corner) {
    return std::ranges::any_of(Find(index, corner), [&](auto& match) { return std::ranges::count(ends, match.cell); });
  });
}

// The face that had this very name in an earlier result; none when there was none in this one.
static Nodes FindWhole(const QORBrpScope& scope, const Label* piece) {
  const ScopeIndex& made = scope.Index();
  const Nodes as = made.GetNames().Find(piece);
  for (int position : made.GetNames().Bearers(as)) {
    const int face = made.CellOfNode(position);
    if (face < 0) continue;
    const auto [known, isNew] = made.pieceNames.try_emplace({face, piece->parts.front()});
    if (isNew) known->second = Sorted(FindLabel(made, face, true, as));
    if (known->second == Sorted(piece)) return {made.cells[std::size_t(face)].node};
  }
  return {};
}

// The faces that had corners of the piece in an earlier result. Before all was there that bounds it, it was one with
// others.
static Nodes FindWithCorners(const QORBrpScope& scope, const Label* piece) {
  const ScopeIndex& made = scope.Index();
  auto isThere = [&](auto* bounding) { return !made.GetNames().Find(bounding).empty(); };
  if (!std::ranges::all_of(piece->limits[0], [&](auto* limit) { return std::ranges::all_of(limit->parts, isThere); }))
    return {};
  Nodes found;
  const auto all = Search(made, piece).Run();
  if (all.empty()) return found;
  const Pieces pieces(made, all);
  for (auto face : pieces.PartsOfFace(pieces.Within(piece->limits[0]), piece->limits[0]))
    found.push_back(all[face].nodes.front());
  return found;
}

// What later shapes have left of a face of an earlier result, in however many parts: all that comes from it. Of several
// results the latest counts. Nothing is told when the face is found in none.
static std::optional<std::vector<Match>> FindLeftOf(const Label* piece, std::vector<Match> all,
                                                    Nodes (*findIn)(const QORBrpScope&, const Label*)) {
  auto isOlder = [](auto* a, auto* b) { return a->GetBrpEle() < b->GetBrpEle(); };
  std::set<const QORBrpObject*, decltype(isOlder)> nodes;  // parents are older than children, so none comes again
  const QORBrpScope* maker = nullptr;
  for (auto& match : all) nodes.insert(match.nodes.front());
  while (!nodes.empty()) {
    const auto* node = nodes.extract(std::prev(nodes.end())).value();
    const bool isAsked = std::exchange(maker, node->GetCreatingScope()) == node->GetCreatingScope();
    const bool isCurrent = !maker->IsDeleted() && !maker->IsPassive();
    if (const Nodes whole = isCurrent && !isAsked ? findIn(*maker, piece) : Nodes(); !whole.empty()) {
      auto isLeft = [&](auto& match) {
        auto* left = match.nodes.front();
        return std::ranges::any_of(whole, [&](auto* face) { return left == face || left->IsDescendantOf(face); });
      };
      std::erase_if(all, std::not_fn(isLeft));
      return all;
    }
    if (node->GetKind() != QORBrpObject::Modification) continue;
    for (int parent = 1; parent <= node->GetNbParents(); ++parent) nodes.insert(node->GetParent(parent));
  }
  return {};
}

static std::vector<Match> Take(const std::vector<Match>& all, const auto& pieces) {
  std::vector<Match> taken;
  for (auto piece : pieces) taken.push_back(all[piece]);
  return taken;
}

// A piece of a face. Callers may know it by the faces beside it, which leaves a doubt when it is in several parts.
static std::vector<Match> FindPieceOfFace(const ScopeIndex& index, const Label* label, const std::vector<Match>& all) {
  const auto& limits = label->limits[0];
  if (auto left = FindLeftOf(label, all, FindWhole)) return *left;
  const Pieces pieces(index, all);
  const auto bounded = pieces.Within(limits);
  if (limits.front()->kind == Label::Node) return bounded.size() == 1 ? Take(all, bounded) : std::vector<Match>();
  if (!bounded.empty()) return Take(all, pieces.PartsOfFace(bounded, limits));
  return FindLeftOf(label, all, FindWithCorners).value_or(std::vector<Match>());
}

// The one of several that are alike which has this place among them.
static std::vector<Match> FindByPlace(const Label& label, const std::vector<Match>& all, const Pieces& pieces,
                                      const std::vector<std::size_t>& alike) {
  if (int(alike.size()) != label.count) return {};
  for (auto piece : alike)
    if (pieces.RankAmong(alike, piece) == label.rank) return {all[piece]};
  return {};
}

static std::vector<Match> FindUnbounded(const ScopeIndex& index, const Label& label, const std::vector<Match>& all) {
  const Pieces pieces(index, all);
  // Of a rim that a seam parts, earlier labels only tell the place of a piece among all of them.
  const bool isOfRim = label.kind == Label::Edge && int(all.size()) == label.count;
  return FindByPlace(label, all, pieces, isOfRim ? pieces.Every() : pieces.Unlimited());
}

// A piece of an edge, or one of several of a face that have the same limits.
static std::vector<Match> FindBounded(const ScopeIndex& index, const Label& label, const Label::List& limits,
                                      const std::vector<Match>& all) {
  const Pieces pieces(index, all);
  const Label& first = *limits.front();
  const bool wasAlone = label.count == 1;
  auto bounded = pieces.Within(limits);
  if (bounded.empty() && wasAlone) bounded = TellsRoundEnd(first) ? pieces.OnlyRing() : pieces.OnlyOne();
  if (TellsRoundEnd(first) && first.rank) {
    const auto rings = pieces.Apart(bounded, limits);
    return int(rings.size()) == first.count ? Take(all, rings[std::size_t(first.rank) - 1]) : std::vector<Match>();
  }
  if (label.rank && !wasAlone) return FindByPlace(label, all, pieces, bounded);
  const bool isOne = bounded.size() < 2 || pieces.AreOne(bounded);
  return isOne ? Take(all, bounded) : Take(all, pieces.PartsOf(limits));
}

std::vector<Match> Find(const ScopeIndex& index, const Label* label) {
  auto all = Search(index, label).Run();
  auto limits = label->limits[0];
  if (IsDivision(*label) && !limits.empty()) {
    std::erase_if(all, [&](auto& match) { return !LiesBetween(index, match.cell, limits); });
    return all;
  }
  for (auto* limit : label->limits[1]) AddOnce(limits, limit);
  const bool isWhole = limits.empty() && !label->rank;
  if (all.empty() || isWhole) return all;
  if (limits.empty()) return FindUnbounded(index, *label, all);
  if (label->kind == Label::Piece && !label->rank) return FindPieceOfFace(index, label, all);
  return FindBounded(index, *label, limits, all);
}

static bool TellsEnds(const Label& label) {
  return label.kind == Label::Edge && !label.limits[0].empty() && TellsWay(*label.limits[0].front());
}

// By its last names, once the label does not lead to both ends any more.
static std::vector<Match> FindLast(const ScopeIndex& index, const Label* label, const Label::List& last) {
  std::vector<Match> found;
  if (last.empty() || !TellsEnds(*label)) return found;
  const auto all = Search(index, label).Run();
  if (all.empty() || !Pieces(index, all).HasLostEnd(label->limits[0])) return found;
  for (auto* name : last)
    for (auto& match : Find(index, name))
      if (std::ranges::find(found, match.cell, &Match::cell) == found.end()) found.push_back(match);
  return found;
}

// Of edges on one line: whether they share more than an end.
static bool Overlap(const QORCell_var& edge, const QORCell_var& other) {
  double low[2][3], high[2][3], longest = 0;
  for (int i : {0, 1})
    (i ? other : edge)->box().GetExtremities(low[i][0], high[i][0], low[i][1], high[i][1], low[i][2], high[i][2]);
  for (int axis : {0, 1, 2}) {
    const double common = std::min(high[0][axis], high[1][axis]) - std::max(low[0][axis], low[1][axis]);
    if (common < -Resolution) return false;
    longest = std::max(longest, common);
  }
  return longest > Resolution;
}

static bool IsInverted(const ScopeIndex& index, const Label* label) {
  const auto all = Search(index, label).Run();
  return !all.empty() && Pieces(index, all).IsInverted(label->limits[0]);
}

std::vector<Match> Resolve(const ScopeIndex& index, const Label* label, const Last& last) {
  auto found = FindLast(index, label, last.names);
  if (found.empty()) found = Find(index, label);
  const auto before = last.place && TellsEnds(*label) ? last.place->cells(1) : QORCellTable();
  const auto liesElsewhere = [&](auto& match) {
    auto& edge = index.cells[std::size_t(match.cell)].cell;
    return std::ranges::none_of(before, [&](auto& there) { return Overlap(edge, there); });
  };
  if (before.Size() && std::ranges::any_of(found, liesElsewhere) && IsInverted(index, label))
    std::erase_if(found, liesElsewhere);
  if (found.empty()) NotThere();
  return found;
}

Label::List NamesOfParts(const ScopeIndex& index, const Label* label, const Last& last) {
  Label::List names;
  if (!TellsEnds(*label)) return names;
  for (auto& part : Resolve(index, label, last))
    if (auto* name = FindLabel(index, part.cell, true, NodesIn(index, *label))) names.push_back(name);
  return names == Label::List{label} ? Label::List() : names;
}
}  // namespace qor::naming
