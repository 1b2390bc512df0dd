// Rounding and cutting edges of bodies.
#include <BRepFilletAPI_MakeChamfer.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <Precision.hxx>
#include <ShapeBuild_ReShape.hxx>
#include <ShapeFix_FixSmallFace.hxx>
#include <TopoDS.hxx>
#include <algorithm>
#include <memory>

#include "geometry/QORBodyOperations.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/soundness.h"

namespace qor {
using namespace kernel;

// The kernel's maker, which gives up when a face has just the room that is taken from it, as an end whose corners are
// rounded with half its width. It is then left a strip, narrower than anybody can measure, which is closed afterwards.
template <class Maker>
class Dresser {
 public:
  Dresser(const QORZRKBody& operand, const QORListValQORCell_var& edges, double size) {
    const double strip = Precision::Confusion() / 10;
    if (Build(operand, edges, size)) return;
    if (!Build(operand, edges, size - strip)) RaiseOperator("The edges leave no room");
    Shielded([&] { CloseStrips(); });
  }

  const TopoDS_Shape& Shape() const { return shape; }

  std::vector<TopoDS_Shape> Generated(const TopoDS_Shape& source) { return Present(maker->Generated(source)); }

  // Closing may also change what the maker has left alone.
  std::vector<TopoDS_Shape> Modified(const TopoDS_Shape& source) {
    TopTools_ListOfShape modified = maker->Modified(source);
    if (closing && modified.IsEmpty()) modified.Append(source);
    return Present(modified);
  }

 private:
  bool Build(const QORZRKBody& operand, const QORListValQORCell_var& edges, double size) {
    maker = std::make_unique<Maker>(operand.shape);
    for (auto& handle : edges) {
      auto* edge = Behind<QORZRKEdge>(handle);
      if (!edge || !operand.Holds(edge)) RaiseForeignCell();
      auto added = edge->Shape();
      if (maker->Contour(added)) continue;  // it goes with another and is there already
      Shielded([&] { maker->Add(size, added); });
    }
    Shielded([&] { maker->Build(); });
    if (maker->IsDone()) shape = maker->Shape();
    return maker->IsDone();
  }

  void CloseStrips() {
    closing = new ShapeBuild_ReShape;
    ShapeFix_FixSmallFace strips;
    strips.Init(shape);
    strips.SetContext(closing);
    strips.SetPrecision(Precision::Confusion());
    strips.Perform();
    shape = strips.Shape();
  }

  std::vector<TopoDS_Shape> Present(const TopTools_ListOfShape& made) const {
    std::vector<TopoDS_Shape> present;
    for (auto& one : made)
      if (TopoDS_Shape now = closing ? closing->Apply(one) : one; !now.IsNull()) present.push_back(now);
    return present;
  }

  std::unique_ptr<Maker> maker;
  TopoDS_Shape shape;
  Handle(ShapeBuild_ReShape) closing;  // null when there was nothing to close
};

// The faces that are there in place of edges and corners, and for each its edge or corner.
struct Dressing {
  std::vector<TopoDS_Shape> faces;
  std::vector<QORCell_var> sources;
};

template <class Maker>
static Dressing MadeBy(Maker& maker, const QORZRKBody& operand) {
  Dressing made;
  for (int dimension : {1, 0})
    for (auto& cell : operand.Table()[dimension])
      for (auto& face : maker.Generated(cell->shape)) {
        if (face.ShapeType() != TopAbs_FACE) continue;
        made.faces.push_back(face);
        made.sources.push_back(HandleOf<QORCell>(+cell));
      }
  return made;
}

static void PlaceFlatFaces(const TopoDS_Shape& solid, const Dressing& made, const PlaneOfSource& planeOf) {
  for (auto& face : PartsOf(solid, TopAbs_FACE)) {  // turned as they lie in the solid
    bool isFlat = BRep_Tool::Surface(TopoDS::Face(face))->IsKind(STANDARD_TYPE(Geom_Plane));
    auto own = std::ranges::find_if(made.faces, [&](auto& one) { return one.IsSame(face); });
    if (isFlat && own != made.faces.end())
      PlaceFlatFace(TopoDS::Face(face), planeOf(made.sources[std::size_t(own - made.faces.begin())]));
  }
}

template <class Maker>
static QORBody_var Dress(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double size, QORZRKJournalList* journal, const PlaneOfSource& planeOf) {
  auto& operand = OperandOf(body);
  if (!edges.Size()) RaiseInput("Nothing to round or to cut");
  RequireLength(size);
  return Run([&] {
    Dresser<Maker> maker(operand, edges, size);
    RequireSound(maker.Shape(), {&operand});
    Dressing made = MadeBy(maker, operand);
    RequireRoom(maker.Shape(), made.faces);
    double volume = VolumeOf(operand) + Growth(operand.shape, maker.Shape());
    if (!operand.Table()[3].empty() && !(volume > 0)) RaiseOperator("Nothing would be left of the body");
    if (planeOf) PlaceFlatFaces(maker.Shape(), made, planeOf);
    QORBody_var result = MakeResult(factory, maker.Shape());
    OperandOf(result).volume = volume;
    if ((journal = JournalOr(journal))) {
      Origins origins;
      origins.Ask(maker, operand);
      origins.Write(*journal, OperandOf(result));
    }
    return result;
  });
}

QORBody_var FilletEdges(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                        double radius, QORZRKJournalList* journal, const PlaneOfSource& planeOf) {
  return Dress<BRepFilletAPI_MakeFillet>(factory, body, edges, radius, journal, planeOf);
}

QORBody_var ChamferEdges(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double length, QORZRKJournalList* journal, const PlaneOfSource& planeOf) {
  return Dress<BRepFilletAPI_MakeChamfer>(factory, body, edges, length, journal, planeOf);
}
}  // namespace qor
