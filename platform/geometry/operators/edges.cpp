// Rounding and cutting edges of bodies.
#include <BRepFilletAPI_MakeChamfer.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
#include <BRep_Tool.hxx>
#include <Geom_Plane.hxx>
#include <TopoDS.hxx>
#include <algorithm>

#include "geometry/QORBodyOperations.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/flat_faces.h"
#include "geometry/operators/mass.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/soundness.h"

namespace qor {
using namespace kernel;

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
    Maker maker(operand.shape);
    for (auto& handle : edges) {
      auto* edge = Behind<QORZRKEdge>(handle);
      if (!edge || !operand.Holds(edge)) RaiseForeignCell();
      auto shape = edge->Shape();
      if (maker.Contour(shape)) continue;  // it goes with another and is there already
      Shielded([&] { maker.Add(size, shape); });
    }
    Shielded([&] { maker.Build(); });
    if (!maker.IsDone()) RaiseOperator("The edges leave no room");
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
