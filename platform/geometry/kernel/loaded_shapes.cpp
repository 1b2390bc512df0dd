#include "geometry/kernel/loaded_shapes.h"

#include <BRep_GCurve.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_TFace.hxx>
#include <BRep_TVertex.hxx>
#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <TopoDS_Iterator.hxx>
#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace qor::kernel {
static constexpr double Farthest = 1e7;  // far outside of a model, yet near enough to count turns

static bool IsUsable(double number) { return std::abs(number) <= Farthest; }

static bool IsUsable(const gp_Pnt& point) { return IsUsable(point.X()) && IsUsable(point.Y()) && IsUsable(point.Z()); }

// Where the curve is at its ends says enough: most of its numbers shift both.
static bool IsUsable(const BRep_GCurve& curve) {
  if (curve.IsCurve3D() && curve.Curve3D().IsNull()) return true;  // a collapsed edge has none
  return std::ranges::all_of(std::initializer_list{curve.First(), curve.Last()}, [&](double end) {
    if (!IsUsable(end)) return false;
    if (curve.IsCurve3D()) return IsUsable(curve.Curve3D()->Value(end));
    if (!curve.IsCurveOnSurface()) return true;
    gp_Pnt2d place = curve.PCurve()->Value(end);
    return IsUsable(place.X()) && IsUsable(place.Y()) && IsUsable(curve.Surface()->Value(place.X(), place.Y()));
  });
}

// A curve that stands alone travels as an edge without ends, and may be infinite.
static bool IsUsable(const BRep_TEdge& edge) {
  if (!edge.NbChildren()) return true;
  return std::all_of(edge.Curves().cbegin(), edge.Curves().cend(), [](auto& curve) {
    Handle(BRep_GCurve) limited = Handle(BRep_GCurve)::DownCast(curve);
    return limited.IsNull() || IsUsable(*limited);
  });
}

static bool IsUsable(const BRep_TFace& face) {
  if (face.Surface().IsNull()) return false;
  double u, v, highU, highV;
  face.Surface()->Bounds(u, highU, v, highV);
  return IsUsable(face.Surface()->Value(IsUsable(u) ? u : 0, IsUsable(v) ? v : 0));
}

static bool IsUsable(const TopoDS_TShape& content) {
  if (auto* vertex = dynamic_cast<const BRep_TVertex*>(&content))
    return IsUsable(vertex->Pnt()) && IsUsable(vertex->Tolerance());
  if (auto* edge = dynamic_cast<const BRep_TEdge*>(&content)) return IsUsable(*edge);
  auto* face = dynamic_cast<const BRep_TFace*>(&content);
  return !face || IsUsable(*face);
}

namespace {
// Each content once, however many shapes share it.
class Walk {
 public:
  bool Accepts(const TopoDS_Shape& shape) {
    if (shape.Orientation() < TopAbs_FORWARD || shape.Orientation() > TopAbs_EXTERNAL) return false;
    auto [met, isNew] = done.emplace(&*shape.TShape(), false);
    if (!isNew) return met->second;  // else it would hold itself
    if (!IsUsable(*shape.TShape())) return false;
    for (TopoDS_Iterator part(shape, false, false); part.More(); part.Next())
      if (!CanHold(shape, part.Value()) || !Accepts(part.Value())) return false;
    return done[&*shape.TShape()] = true;
  }

 private:
  // Compounds hold everything, others what has fewer dimensions.
  static bool CanHold(const TopoDS_Shape& shape, const TopoDS_Shape& part) {
    return !part.IsNull() && (shape.ShapeType() == TopAbs_COMPOUND || part.ShapeType() > shape.ShapeType());
  }

  std::unordered_map<const TopoDS_TShape*, bool> done;
};
}  // namespace

bool IsUsable(const TopoDS_Shape& shape) { return !shape.IsNull() && Walk().Accepts(shape); }
}  // namespace qor::kernel
