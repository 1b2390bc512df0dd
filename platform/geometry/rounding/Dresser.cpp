#include "geometry/rounding/Dresser.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepFilletAPI_MakeChamfer.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRepGProp_Face.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <ShapeFix_FixSmallFace.hxx>
#include <ShapeFix_Wire.hxx>
#include <ShapeFix_Wireframe.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedMapOfShape.hxx>
#include <TopoDS.hxx>
#include <algorithm>

#include "geometry/kernel/patience.h"
#include "geometry/operators/soundness.h"

namespace qor::kernel {
// The kernel gives up when a face has just the room that is taken from it, as an end whose corners are rounded with
// half its width, or makes a faulty solid. It is then left a strip, narrower than anybody can measure, which is closed
// afterwards. Arcs below 1e-7 it takes for points.
static constexpr double Strip = 1.1e-7;
static constexpr double ClosedStrip = 4 * Strip;  // between two cuts, or half round a tip

namespace {
// By itself the kernel draws the borders of a rounding only to a ten-thousandth. Two that meet at a flat angle then
// cross well before their common corner, which makes a right solid look faulty.
struct Rounding : BRepFilletAPI_MakeFillet {
  explicit Rounding(const TopoDS_Shape& solid) : BRepFilletAPI_MakeFillet(solid) {
    SetParams(1e-2, 1e-4, 1e-5, Precision::Approximation(), 1e-5, 1e-3);  // the others are the kernel's own
  }
};
}  // namespace

Shapes FacesAt(const TopoDS_Shape& solid, const TopoDS_Shape& edge) {
  Shapes faces = PartsOf(solid, TopAbs_FACE);
  std::erase_if(faces, [&](auto& face) { return !Has(PartsOf(face, TopAbs_EDGE), edge); });
  return faces;
}

// Whether the edge bends into a flat face so tightly that a cut of this width would meet itself there.
static bool BendsWithin(const TopoDS_Shape& solid, const TopoDS_Edge& edge, double width) {
  BRepAdaptor_Curve curve(edge);
  gp_Pnt place;
  gp_Vec along, bend;
  curve.D2((curve.FirstParameter() + curve.LastParameter()) / 2, place, along, bend);
  if (bend.CrossMagnitude(along) * width <= std::pow(along.Magnitude(), 3)) return false;
  return std::ranges::any_of(FacesAt(solid, edge), [&](auto& face) {
    if (!BRep_Tool::Surface(TopoDS::Face(face))->IsKind(STANDARD_TYPE(Geom_Plane))) return false;
    const Shapes border = PartsOf(face, TopAbs_EDGE);
    const bool isBack =
        std::ranges::find_if(border, [&](auto& one) { return one.IsSame(edge); })->Orientation() == TopAbs_REVERSED;
    gp_Vec outwards;
    BRepGProp_Face(TopoDS::Face(face)).Normal(0, 0, place, outwards);
    return ((outwards ^ along).Dot(bend) > 0) != isBack;
  });
}

// The kernel may follow them round and round for ever, or give up where shapes only touch, as where a boss stands at a
// wall. Then those count that people selected.
Shapes Dresser::AllEdges() {
  Shapes all = edges;
  try {
    Begin(size);
    for (auto& edge : Dressed())
      if (!Has(edges, edge)) all.push_back(edge);
  } catch (const Standard_Failure&) {
  }
  return all;
}

void Dresser::Dress(const Shapes& all) {
  const bool isTight = RunRoundTighter(all);
  // The kernel closes a rounding there with a patch. For a cut it finds nothing, and may take minutes for it.
  const bool isPossible = !isTight || isRound;
  if (!isPossible || !Build(size) || !IsSound(shape, {&operand})) {
    if (!isPossible || !Build(size - Strip))
      RaiseOperator(isTight ? "The edges run round a corner of smaller radius, which can be rounded after them"
                            : "The edges leave no room");
    Shielded([&] { CloseStrips(); });
    RequireSound(shape, {&operand});
  }
  RequireOthers();
}

// Whether edges that go along with these run round a corner of smaller radius.
bool Dresser::RunRoundTighter(const Shapes& all) const {
  return std::ranges::any_of(
      all, [&](auto& edge) { return !Has(edges, edge) && BendsWithin(solid, TopoDS::Edge(edge), size - Strip); });
}

// In seconds. Where there is no room, the kernel may search for minutes until it notices. What it finds takes a fifth
// of this at most: it walks over the whole solid for each edge.
double Dresser::TimeFor(std::size_t count) const {
  return 0.3 + double(count) * (0.05 + 0.001 * double(operand.Table()[2].size()));
}

void Dresser::Begin(double width) {
  if (isRound)
    maker = MakeAlgorithm<Rounding>(solid);
  else
    maker = MakeAlgorithm<BRepFilletAPI_MakeChamfer>(solid);
  LessPatience enough(TimeFor(1));
  for (auto& edge : edges) {
    if (Dresses(edge)) continue;  // it goes with another and is there already
    Shielded([&] {
      if (isRound)
        static_cast<Rounding&>(*maker).Add(width, TopoDS::Edge(edge));
      else
        static_cast<BRepFilletAPI_MakeChamfer&>(*maker).Add(width, TopoDS::Edge(edge));
    });
  }
}

bool Dresser::Dresses(const TopoDS_Shape& edge) const { return maker->Contour(TopoDS::Edge(edge)); }

Shapes Dresser::Dressed() const {
  Shapes all;
  for (int contour = 1; contour <= maker->NbContours(); ++contour)
    for (int i = 1; i <= maker->NbEdges(contour); ++i) all.push_back(maker->Edge(contour, i));
  return all;
}

bool Dresser::Build(double width) {
  Begin(width);
  if (!std::ranges::all_of(edges, [&](auto& edge) { return Dresses(edge); })) return false;
  LessPatience enough(TimeFor(Dressed().size()));
  Shielded([&] { maker->Build(); });
  if (!maker->IsDone()) return false;
  shape = maker->Shape();
  return true;
}

void Dresser::CloseStrips() {
  closing = new ShapeBuild_ReShape;
  ShapeFix_FixSmallFace strips;
  strips.Init(shape);
  strips.SetContext(closing);
  strips.SetPrecision(ClosedStrip);
  strips.Perform();
  shape = strips.Shape();
  CloseTips();
}

// A cut as wide as its corner is round ends there in the tip of a cone, on which the strip leaves a tiny arc.
void Dresser::CloseTips() {
  ShapeFix_Wireframe arcs(shape);
  arcs.SetContext(closing);
  arcs.SetPrecision(ClosedStrip);
  arcs.SetMaxTolerance(ClosedStrip);
  arcs.ModeDropSmallEdges() = true;
  if (!arcs.FixSmallEdges()) return;
  for (auto& face : PartsOf(arcs.Shape(), TopAbs_FACE))
    for (auto& wire : PartsOf(face, TopAbs_WIRE)) {
      ShapeFix_Wire border(TopoDS::Wire(wire), TopoDS::Face(face.Oriented(TopAbs_FORWARD)), ClosedStrip);
      if (border.FixDegenerated()) closing->Replace(wire, border.Wire());  // cones need an edge at their tip
    }
  shape = closing->Apply(arcs.Shape());
}

// The kernel drops without a word what stands wholly within the width, such as a pin at the foot of a wall.
void Dresser::RequireOthers() {
  TopTools_IndexedMapOfShape near, left;
  for (auto& edge : Dressed()) TopExp::MapShapes(edge, near);
  TopExp::MapShapes(shape, TopAbs_FACE, left);
  for (auto& face : PartsOf(solid, TopAbs_FACE))
    if (std::ranges::none_of(PartsOf(face, TopAbs_VERTEX), [&](auto& corner) { return near.Contains(corner); }) &&
        std::ranges::none_of(Modified(face), [&](auto& now) { return left.Contains(now); }))
      RaiseOperator("The edges leave no room");
}

// What the maker has left alone stays, but closing may change it.
Shapes Dresser::Modified(const TopoDS_Shape& source) {
  TopTools_ListOfShape modified = maker->Modified(source);
  if (modified.IsEmpty()) modified.Append(source);
  return Present(modified);
}

Shapes Dresser::Present(const TopTools_ListOfShape& made) const {
  Shapes present;
  for (auto& one : made)
    if (TopoDS_Shape now = closing ? closing->Apply(one) : one; !now.IsNull()) present.push_back(now);
  return present;
}
}  // namespace qor::kernel
