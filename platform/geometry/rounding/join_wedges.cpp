#include "geometry/rounding/join_wedges.h"

#include <BRepAlgoAPI_Fuse.hxx>
#include <BRepCheck_Analyzer.hxx>
#include <BRepTools_History.hxx>
#include <ShapeUpgrade_UnifySameDomain.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/original.h"
#include "geometry/kernel/patience.h"

namespace qor::kernel {
namespace {
constexpr double SameAngle = 1e-5;  // parts of a cut are computed on their own

// Names its faces as they are now.
void Follow(Wedge& wedge, BRepTools_History& change) {
  auto now = [&](const TopoDS_Shape& face) {
    const TopTools_ListOfShape& made = change.Modified(face);
    return made.IsEmpty() ? face : made.First();
  };
  wedge.cut = now(wedge.cut);
  for (auto& cut : wedge.others) cut.face = now(cut.face);
  std::erase_if(wedge.sides, [&](auto& side) { return change.IsRemoved(side); });
  for (auto& side : wedge.sides) side = now(side);
}

// Whether cuts along different edges meet there.
bool LiesBetweenCuts(const TopoDS_Shape& border, const Wedge& wedge) {
  std::vector<Wedge::Cut> cuts = wedge.others;
  cuts.push_back({wedge.edge, wedge.cut});
  std::erase_if(cuts, [&](auto& cut) { return !Has(PartsOf(cut.face, TopAbs_EDGE), border); });
  return std::ranges::any_of(cuts, [&](auto& cut) { return !cut.edge.IsSame(cuts.front().edge); });
}

// The kernel never ends where a face touches itself.
bool IsMerged(ShapeUpgrade_UnifySameDomain& merging) {
  LessPatience enough(0.2);  // more than any cutter takes
  try {
    Shielded([&] { merging.Build(); });
    return BRepCheck_Analyzer(merging.Shape()).IsValid();
  } catch (const Standard_Failure&) {
    return false;
  }
}

// Both in one, so that each cut is one face where the kernel can make it so. Those along two parts of a rim stay apart.
Wedge Joined(const Wedge& one, const Wedge& other) {
  Wedge joined = one;
  joined.others.insert(joined.others.end(), other.others.begin(), other.others.end());
  joined.others.push_back({other.edge, other.cut});
  joined.rest.push_back(other.edge);
  joined.rest.insert(joined.rest.end(), other.rest.begin(), other.rest.end());
  joined.taken.insert(joined.taken.end(), other.taken.begin(), other.taken.end());
  joined.sides.insert(joined.sides.end(), other.sides.begin(), other.sides.end());

  BRepAlgoAPI_Fuse both(one.solid, other.solid);
  joined.solid = both.Shape();
  Follow(joined, *both.History());
  const Original original(joined.solid);
  auto merging = MakeAlgorithm<ShapeUpgrade_UnifySameDomain>(joined.solid);
  merging->SetAngularTolerance(SameAngle);
  for (auto& border : PartsOf(joined.solid, TopAbs_EDGE))
    if (LiesBetweenCuts(border, joined)) merging->KeepShape(border);
  if (IsMerged(*merging)) {
    joined.solid = merging->Shape();
    Follow(joined, *merging->History());
  } else {
    original.Restore();
  }
  return joined;
}
}  // namespace

void JoinWedges(std::vector<Wedge>& wedges) {
  for (std::size_t i = 0; i < wedges.size(); ++i)
    for (std::size_t j = 0; j < wedges.size(); ++j)
      if (i != j && std::ranges::any_of(wedges[i].others, [&](auto& cut) { return wedges[j].Dresses(cut.edge); })) {
        wedges[i] = Joined(wedges[i], wedges[j]);
        wedges.erase(wedges.begin() + std::ptrdiff_t(j));
        return JoinWedges(wedges);
      }
}
}  // namespace qor::kernel
