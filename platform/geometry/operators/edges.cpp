// Rounding and cutting edges of bodies.
#include <BRepFilletAPI_MakeChamfer.hxx>
#include <BRepFilletAPI_MakeFillet.hxx>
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

// The faces that are there in place of edges and corners.
template <class Maker>
static std::vector<TopoDS_Shape> MadeBy(Maker& maker, const QORZRKBody& operand) {
  std::vector<TopoDS_Shape> made;
  for (int dimension : {1, 0})
    for (auto& cell : operand.Table()[dimension])
      for (auto& face : maker.Generated(cell->shape))
        if (face.ShapeType() == TopAbs_FACE) made.push_back(face);
  return made;
}

template <class Maker>
static QORBody_var Dress(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double size, QORZRKJournalList* journal, const QORMathPlane* about) {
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
    std::vector<TopoDS_Shape> made = MadeBy(maker, operand);
    RequireRoom(maker.Shape(), made);
    double volume = VolumeOf(operand) + Growth(operand.shape, maker.Shape());
    if (!operand.Table()[3].empty() && !(volume > 0)) RaiseOperator("Nothing would be left of the body");
    for (auto& face : PartsOf(maker.Shape(), TopAbs_FACE))  // turned as they lie in the solid
      if (about && std::ranges::any_of(made, [&](auto& one) { return one.IsSame(face); }))
        PlaceFlatFace(TopoDS::Face(face), *about);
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
                        double radius, QORZRKJournalList* journal, const QORMathPlane* about) {
  return Dress<BRepFilletAPI_MakeFillet>(factory, body, edges, radius, journal, about);
}

QORBody_var ChamferEdges(const QORGeoFactory_var& factory, const QORBody_var& body, const QORListValQORCell_var& edges,
                         double length, QORZRKJournalList* journal, const QORMathPlane* about) {
  return Dress<BRepFilletAPI_MakeChamfer>(factory, body, edges, length, journal, about);
}
}  // namespace qor
