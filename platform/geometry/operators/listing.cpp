#include "geometry/operators/listing.h"

#include <BOPTools_BoxSelector.hxx>
#include <BOPTools_BoxTree.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <Bnd_Tools.hxx>
#include <TopExp.hxx>
#include <TopTools_DataMapOfShapeShape.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopTools_MapOfShape.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Iterator.hxx>
#include <algorithm>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/kernel/outer_wire.h"

namespace qor::kernel {
using Parts = std::vector<TopoDS_Shape>;

template <class Visit>
static void ForEach(TopAbs_ShapeEnum kind, const TopoDS_Shape& whole, const Visit& visit) {
  for (TopoDS_Iterator part(whole, false, false); part.More(); part.Next())
    if (part.Value().ShapeType() == kind)
      visit(part.Value());
    else
      ForEach(kind, part.Value(), visit);
}

Parts Walk(const TopoDS_Shape& first, const Parts& all, TopAbs_ShapeEnum border) {
  TopTools_IndexedMapOfShape borders;
  std::vector<std::vector<std::size_t>> bordersOf(all.size()), partsAt;
  std::vector<std::size_t> way;
  for (std::size_t i = 0; i < all.size(); ++i) {
    ForEach(border, all[i], [&](auto& one) {
      const auto at = std::size_t(borders.Add(one)) - 1;
      if (at == partsAt.size()) partsAt.emplace_back();
      partsAt[at].push_back(i);
      bordersOf[i].push_back(at);
    });
    if (all[i].IsSame(first)) way = {i};
  }
  std::vector<bool> isMet(all.size());
  isMet[way.front()] = true;
  Parts walked;
  for (std::size_t i = 0; i < way.size(); ++i) {
    walked.push_back(all[way[i]]);
    for (std::size_t at : bordersOf[way[i]])
      for (std::size_t next : partsAt[at])
        if (!isMet[next]) {
          isMet[next] = true;
          way.push_back(next);
        }
  }
  return walked;
}

static bool AreSame(const Parts& some, const Parts& others) {
  return std::ranges::equal(some, others, [](auto& one, auto& other) { return one.IsSame(other); });
}

bool AreWalked(const Parts& faces) { return AreSame(Walk(faces.front(), faces), faces); }

static auto Leaving(const TopoDS_Shape& corner, const Parts& edges) {
  return std::ranges::find_if(edges,
                              [&](auto& edge) { return TopExp::FirstVertex(TopoDS::Edge(edge), true).IsSame(corner); });
}

static Parts PathFrom(Parts::const_iterator edge, const Parts& edges) {
  Parts path;
  while (edge != edges.end() && path.size() < edges.size()) {
    path.push_back(*edge);
    edge = Leaving(TopExp::LastVertex(TopoDS::Edge(*edge), true), edges);
  }
  return path;
}

// A boolean operation puts the edges of all holes together anew. Where holes touch in a corner, it follows the first
// one round from its first edge, and the others from there, and lists what it passed backwards. Answers whether some
// do.
static bool ListEdges(Parts& holes) {
  TopTools_IndexedDataMapOfShapeListOfShape edgesAt;
  for (auto& hole : holes)
    if (hole.NbChildren() > 1) TopExp::MapShapesAndUniqueAncestors(hole, TopAbs_VERTEX, TopAbs_EDGE, edgesAt);
  TopTools_MapOfShape met;
  auto list = [&](const Parts& edges, const Parts& corners) {
    const auto touched =
        std::ranges::find_if(corners, [&](auto& one) { return edgesAt.FindFromKey(one).Extent() > 2; });
    if (touched == corners.end()) return Walk(edges.front(), edges, TopAbs_VERTEX);
    Parts path = PathFrom(met.Add(*touched) ? edges.begin() : Leaving(*touched, edges), edges);
    std::ranges::reverse(path);
    return path;
  };
  for (auto& hole : holes) {
    if (hole.NbChildren() < 2) continue;
    const Parts edges = PartsOf(hole, TopAbs_EDGE), listed = list(edges, PartsOf(hole, TopAbs_VERTEX));
    if (int(listed.size()) != hole.NbChildren() || AreSame(listed, edges)) continue;
    TopoDS_Shape made = hole.EmptyCopied();
    for (auto& edge : listed) BRep_Builder().Add(made, edge);
    made.Closed(hole.Closed());
    hole = made;
  }
  return !met.IsEmpty();
}

// It finds the holes of a face in a tree of their boxes.
static std::vector<std::size_t> ByPlace(const TopoDS_Face& face, const Parts& holes) {
  BOPTools_Box2dTree tree;
  Bnd_Box2d all;
  for (std::size_t i = 0; i < holes.size(); ++i) {
    Bnd_Box2d room;
    BRepTools::AddUVBounds(face, TopoDS::Wire(holes[i]), room);
    tree.Add(int(i), Bnd_Tools::Bnd2BVH(room));
    all.Add(room);
  }
  tree.Build();
  BOPTools_Box2dTreeSelector selector;
  selector.SetBVHSet(&tree);
  selector.SetBox(Bnd_Tools::Bnd2BVH(all));
  selector.Select();
  return {selector.Indices().begin(), selector.Indices().end()};
}

Parts BordersOf(const TopoDS_Face& face) {
  Parts borders;
  for (TopoDS_Iterator border(face.Oriented(TopAbs_FORWARD)); border.More(); border.Next())
    borders.push_back(border.Value());
  return borders;
}

static void Add(const Parts& borders, Parts& listed) {  // each once
  TopTools_MapOfShape known;
  for (auto& border : listed) known.Add(border);
  for (auto& border : borders)
    if (known.Add(border)) listed.push_back(border);
}

// Those that have not changed, in the order of before. They have the same edges, also where they were put together
// anew.
static Parts AsBefore(const TopoDS_Face& before, const Parts& borders) {
  TopTools_DataMapOfShapeShape borderOf;
  for (auto& border : borders)
    for (TopoDS_Iterator edge(border); edge.More(); edge.Next()) borderOf.Bind(edge.Value(), border);
  Parts listed;
  for (auto& former : BordersOf(before)) {
    const TopoDS_Shape* border = borderOf.Seek(TopoDS_Iterator(former).Value());
    if (border && border->NbChildren() == former.NbChildren()) Add({*border}, listed);
  }
  return listed;
}

Parts BordersAsCombined(const TopoDS_Face& made, const TopoDS_Face& before, Parts holes, const Parts& gone) {
  ListEdges(holes);
  const Parts borders = BordersOf(made);
  holes.insert(holes.end(), borders.begin() + 1, borders.end());
  Parts all = AsBefore(before, holes);
  Add(holes, all);
  all.insert(all.end(), gone.begin(), gone.end());
  Parts listed{borders.front()};
  for (std::size_t i : ByPlace(made, all))
    if (i < holes.size()) listed.push_back(all[i]);
  Add(holes, listed);
  return listed;
}

// Changed borders come first, and all others as before. Where even those are not the same any more, a boolean operation
// made them anew on the way.
Parts BordersAsDressed(const TopoDS_Face& made, const TopoDS_Face& before, const Parts& holes) {
  const Parts borders = BordersOf(made), former = BordersOf(before);
  Parts all = holes;
  Add(borders, all);
  Parts listed = AsBefore(before, all);
  const auto unchanged = long(listed.size());
  const bool isAnew = std::ranges::none_of(borders, [&](auto& border) {
    return std::ranges::any_of(former, [&](auto& one) { return one.IsSame(border); });
  });
  if (isAnew && listed.size() > holes.size()) {
    if (Parts again = holes; ListEdges(again)) RaiseOperator("Holes that touch are listed anew by each operation");
    return BordersAsCombined(made, before, holes, {});
  }
  Add(all, listed);
  if (long(listed.size()) > unchanged)
    std::rotate(listed.begin(), listed.begin() + unchanged, listed.begin() + unchanged + 1);
  return listed;
}
}  // namespace qor::kernel
