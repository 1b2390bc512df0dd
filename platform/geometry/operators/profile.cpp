#include "geometry/operators/profile.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBndLib.hxx>
#include <BRepBuilderAPI_MakeFace.hxx>
#include <BRepCheck_Wire.hxx>
#include <BRepClass_FaceClassifier.hxx>
#include <BRepLib_FindSurface.hxx>
#include <BRepTools.hxx>
#include <BRep_Builder.hxx>
#include <Geom_Plane.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Compound.hxx>
#include <TopoDS_Wire.hxx>
#include <algorithm>
#include <gp_Pln.hxx>

#include "geometry/kernel/kernel.h"

namespace qor::kernel {
namespace {
// A closed wire of the profile with the face that it would bound alone.
struct Loop {
  TopoDS_Face face;
  Bnd_Box bounds;
  std::vector<gp_Pnt> places;  // on the wire
  int depth = 0;
  const Loop* around = nullptr;  // the next loop outside of it

  TopoDS_Wire Wire() const { return BRepTools::OuterWire(face); }

  // Neither reaches out of the other.
  bool IsSame(const Loop& other) const {
    auto covers = [](const Loop& one, const Loop& another) {
      return IsWithin(another.bounds, one.bounds) && std::ranges::none_of(another.places, [&](auto& place) {
               return BRepClass_FaceClassifier(one.face, place, Precision::Confusion()).State() == TopAbs_OUT;
             });
    };
    return covers(*this, other) && covers(other, *this);
  }

  bool Holds(const Loop& other) const {
    if (bounds.IsOut(other.bounds) || IsWithin(bounds, other.bounds)) return false;
    bool isIn = false, isOut = false;
    for (auto& place : other.places) {
      auto state = BRepClass_FaceClassifier(face, place, Precision::Confusion()).State();
      isIn |= state == TopAbs_IN;
      isOut |= state == TopAbs_OUT;
    }
    if (isIn && isOut) RaiseOperator("The wires of the profile cross each other");
    return isIn;
  }

 private:
  static bool IsWithin(const Bnd_Box& inner, const Bnd_Box& outer) {
    return !outer.IsOut(inner.CornerMin()) && !outer.IsOut(inner.CornerMax());
  }
};

class Loops {
 public:
  explicit Loops(const QORMathPlane* given) {
    if (given) shared = new Geom_Plane(Kernel(*given));
  }

  bool Add(const TopoDS_Wire& wire) {  // false when it is not flat
    Handle(Geom_Surface) plane = PlaneOf(wire);
    if (plane.IsNull()) return false;
    BRepBuilderAPI_MakeFace face(plane, wire);
    TopoDS_Edge one, other;
    if (!face.IsDone() || BRepCheck_Wire(wire).SelfIntersect(face.Face(), one, other) != BRepCheck_NoError)
      RaiseOperator("The profile bounds no face");
    Loop loop{face.Face(), {}, {}};
    BRepBndLib::Add(wire, loop.bounds);
    for (auto& edge : PartsOf(wire, TopAbs_EDGE)) {
      BRepAdaptor_Curve curve(TopoDS::Edge(edge));
      double first = curve.FirstParameter(), length = curve.LastParameter() - first;
      for (double share : {0., 0.25, 0.5, 0.75}) loop.places.push_back(curve.Value(first + share * length));
    }
    for (auto& known : loops)
      if (known.IsSame(loop)) RaiseOperator("The profile has one wire twice");
    loops.push_back(loop);
    return true;
  }

  // A loop within another is a hole in it, a loop within a hole bounds a face again.
  void AddFaces(TopoDS_Compound& all) {
    for (auto& inner : loops)
      for (auto& outer : loops)
        if (&inner != &outer && outer.Holds(inner)) {
          ++inner.depth;
          if (!inner.around || inner.around->Holds(outer)) inner.around = &outer;
        }
    for (auto& outer : loops) {
      if (outer.depth % 2) continue;
      BRepBuilderAPI_MakeFace face(outer.face);
      for (auto& inner : loops)
        if (inner.around == &outer && inner.depth == outer.depth + 1) face.Add(TopoDS::Wire(inner.Wire().Reversed()));
      BRep_Builder().Add(all, face.Face());
    }
  }

 private:
  // The frame must not jump when the profile moves: the first direction runs along the first edge, and the wire runs
  // counterclockwise.
  static void Settle(gp_Pln& plane, const TopoDS_Wire& wire) {
    gp_Vec along, area;
    for (auto& part : PartsOf(wire, TopAbs_EDGE)) {
      BRepAdaptor_Curve curve(TopoDS::Edge(part));
      double from = curve.FirstParameter(), step = (curve.LastParameter() - from) / 4;
      if (part.Orientation() == TopAbs_REVERSED) {
        from = curve.LastParameter();
        step = -step;
      }
      for (int i = 0; i < 4; ++i) {
        gp_Vec start(plane.Location(), curve.Value(from + i * step)),
            end(plane.Location(), curve.Value(from + (i + 1) * step));
        area += start ^ end;
        if (along.Magnitude() < Precision::Confusion()) along = end - start;
      }
    }
    gp_Dir normal = plane.Axis().Direction();
    if (area * normal < 0) normal.Reverse();
    plane = gp_Pln(gp_Ax3(plane.Location(), normal, along));
  }

  // Loops in one plane share it, so that they run alike.
  Handle(Geom_Surface) PlaneOf(const TopoDS_Wire& wire) {
    if (!shared.IsNull()) return shared;
    BRepLib_FindSurface search(wire, -1, true);
    if (!search.Found()) return {};
    Handle(Geom_Plane) plane = Handle(Geom_Plane)::DownCast(search.Surface()->Transformed(search.Location()));
    for (auto& known : planes)
      if (known->Pln().Distance(plane->Location()) < Precision::Confusion() &&
          known->Axis().IsParallel(plane->Axis(), Precision::Angular()))
        return known;
    gp_Pln frame = plane->Pln();
    Settle(frame, wire);
    planes.push_back(new Geom_Plane(frame));
    return planes.back();
  }

  std::vector<Loop> loops;
  Handle(Geom_Plane) shared;
  std::vector<Handle(Geom_Plane)> planes;
};

using Members = std::vector<QORZRKDomain::Member>;

TopoDS_Wire WireOf(const Members& members) {
  TopoDS_Wire wire;
  BRep_Builder builder;
  builder.MakeWire(wire);
  for (auto& member : members)
    builder.Add(wire, member.cell->shape.Oriented(member.orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD));
  return wire;
}

const QORZRKVertex* EndOf(const QORZRKDomain::Member& member, bool last) {
  return +static_cast<QORZRKEdge&>(*member.cell).ends[(member.orientation > 0) == last];
}

// The ways round that lead back to where they began, without passing any other place twice: rectangles that touch in a
// corner are two. None when some end is open.
std::vector<Members> RoundsOf(const QORZRKDomain& domain) {
  std::vector<Members> rounds;
  Members left = domain.members, path;
  while (!left.empty() || !path.empty()) {
    auto next = left.begin();
    if (!path.empty()) {
      auto* end = EndOf(path.back(), true);
      next = std::ranges::find_if(left, [&](auto& one) { return EndOf(one, false) == end || EndOf(one, true) == end; });
      if (next == left.end()) return {};
      if (EndOf(*next, false) != end) next->orientation *= -1;
    }
    path.push_back(*next);
    left.erase(next);
    auto* end = EndOf(path.back(), true);
    auto begin = std::ranges::find_if(path, [&](auto& one) { return EndOf(one, false) == end; });
    if (begin == path.end()) continue;
    rounds.emplace_back(begin, path.end());
    path.erase(begin, path.end());
  }
  return rounds;
}
}  // namespace

TopoDS_Shape SweptShapeOf(const QORZRKBody& profile, const QORMathPlane* plane) {
  TopoDS_Compound all;
  BRep_Builder builder;
  builder.MakeCompound(all);
  Loops loops(plane);
  for (auto& domain : profile.domains) {
    if (domain->dimension == 2)
      for (auto& member : domain->members)
        builder.Add(all, member.cell->shape.Oriented(member.orientation < 0 ? TopAbs_REVERSED : TopAbs_FORWARD));
    else if (domain->dimension != 1)
      RaiseInput("No profile to sweep");
    else if (auto rounds = RoundsOf(*domain); rounds.empty())
      builder.Add(all, WireOf(domain->members));
    else
      for (auto& round : rounds)
        if (TopoDS_Wire wire = WireOf(round); !loops.Add(wire)) builder.Add(all, wire);
  }
  loops.AddFaces(all);
  return all;
}
}  // namespace qor::kernel
