#include "geometry/operators/continuations.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepAdaptor_Surface.hxx>
#include <BRep_Tool.hxx>
#include <TopExp.hxx>
#include <TopTools_IndexedDataMapOfShapeListOfShape.hxx>
#include <TopoDS.hxx>
#include <gp_Circ.hxx>
#include <gp_Pln.hxx>
#include <limits>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
static constexpr double MostAngle = 1e-3, MostGap = 0.01;  // wider than what the kernel merges

static bool MayContinue(const TopoDS_Face& face, const TopoDS_Face& other) {
  BRepAdaptor_Surface first(face, false), second(other, false);
  if (first.GetType() != second.GetType()) return false;
  return first.GetType() != GeomAbs_Plane ||
         first.Plane().Axis().Direction().IsParallel(second.Plane().Axis().Direction(), MostAngle);
}

static bool AreOnePlane(const TopoDS_Face& face, const TopoDS_Face& other) {
  return BRepAdaptor_Surface(face, false).GetType() == GeomAbs_Plane && MayContinue(face, other);
}

static bool MayContinue(const TopoDS_Edge& edge, const TopoDS_Edge& other) {
  if (BRep_Tool::Degenerated(edge) || BRep_Tool::Degenerated(other)) return false;
  BRepAdaptor_Curve first(edge), second(other);
  if (first.GetType() != second.GetType()) return false;
  if (first.GetType() == GeomAbs_Line) return first.Line().Direction().IsParallel(second.Line().Direction(), MostAngle);
  return first.GetType() != GeomAbs_Circle || first.Circle().Location().Distance(second.Circle().Location()) < MostGap;
}

// Whether that holds for two different parts that meet in one border, where no more than so many do.
template <class Part>
static bool HoldsIn(const TopoDS_Shape& shape, TopAbs_ShapeEnum border, TopAbs_ShapeEnum part,
                    const Part& (*as)(const TopoDS_Shape&), bool (*holds)(const Part&, const Part&),
                    int most = std::numeric_limits<int>::max()) {
  TopTools_IndexedDataMapOfShapeListOfShape meetings;
  TopExp::MapShapesAndUniqueAncestors(shape, border, part, meetings);
  for (auto& parts : meetings) {
    if (parts.Extent() > most) continue;
    for (auto one = parts.cbegin(); one != parts.cend(); ++one)
      for (auto other = parts.cbegin(); other != one; ++other)
        if (holds(as(*one), as(*other))) return true;
  }
  return false;
}

bool HasContinuations(const TopoDS_Shape& shape) {
  return HoldsIn<TopoDS_Face>(shape, TopAbs_EDGE, TopAbs_FACE, TopoDS::Face, MayContinue) ||
         HoldsIn<TopoDS_Edge>(shape, TopAbs_VERTEX, TopAbs_EDGE, TopoDS::Edge, MayContinue);
}

bool HasContinuations(QORZRKBody& body) {
  if (!body.hasContinuations) body.hasContinuations = HasContinuations(body.shape);
  return *body.hasContinuations;
}

bool HasPieces(const TopoDS_Shape& shape) {
  return HasPartedPlanes(shape) ||
         HoldsIn<TopoDS_Edge>(shape, TopAbs_VERTEX, TopAbs_EDGE, TopoDS::Edge, MayContinue, 2);
}

bool HasPartedPlanes(const TopoDS_Shape& shape) {
  return HoldsIn<TopoDS_Face>(shape, TopAbs_EDGE, TopAbs_FACE, TopoDS::Face, AreOnePlane);
}
}  // namespace qor::kernel
