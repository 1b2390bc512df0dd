#include "geometry/kernel/packed_shapes.h"

#include <BRep_Builder.hxx>
#include <BRep_Curve3D.hxx>
#include <BRep_CurveOn2Surfaces.hxx>
#include <BRep_CurveOnClosedSurface.hxx>
#include <BRep_ListOfCurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_TFace.hxx>
#include <BRep_TVertex.hxx>
#include <Geom2d_Circle.hxx>
#include <Geom2d_Line.hxx>
#include <Geom_Circle.hxx>
#include <Geom_ConicalSurface.hxx>
#include <Geom_CylindricalSurface.hxx>
#include <Geom_Ellipse.hxx>
#include <Geom_Line.hxx>
#include <Geom_Plane.hxx>
#include <Geom_SphericalSurface.hxx>
#include <Geom_ToroidalSurface.hxx>
#include <TopoDS_Iterator.hxx>
#include <TopoDS_TCompSolid.hxx>
#include <TopoDS_TCompound.hxx>
#include <TopoDS_TShell.hxx>
#include <TopoDS_TSolid.hxx>
#include <TopoDS_TWire.hxx>
#include <algorithm>
#include <array>
#include <bit>
#include <unordered_map>

#include "geometry/kernel/QORZRKContainer.h"
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
namespace {
template <class T>
using MeasuresOf = std::array<double, sizeof(T) / sizeof(double)>;

template <class T>
void PutMeasures(PackedNumbers& to, const T& structure) {
  for (double one : std::bit_cast<MeasuresOf<T>>(structure)) to.Put(one);
}

template <class T>
T GetMeasures(PackedNumbers::Reader& from) {
  MeasuresOf<T> measures;
  for (double& one : measures) one = from.GetMeasure();
  return std::bit_cast<T>(measures);
}

struct PackedGeometry {
  Handle(Standard_Type) type;
  void (*put)(PackedNumbers&, const Standard_Transient&);
  Handle(Standard_Transient) (*get)(PackedNumbers::Reader&);
};

// What stands in a frame and has some sizes.
template <class G, class Frame, Standard_Real (G::*... size)() const>
PackedGeometry InFrame() {
  return {STANDARD_TYPE(G),
          [](PackedNumbers& to, const Standard_Transient& one) {
            auto& geometry = static_cast<const G&>(one);
            PutMeasures<Frame>(to, geometry.Position());
            (to.Put((geometry.*size)()), ...);
          },
          [](PackedNumbers::Reader& from) -> Handle(Standard_Transient) {
            auto frame = GetMeasures<Frame>(from);
            return new G{frame, ((void)size, from.GetMeasure())...};
          }};
}

// All else, such as splines, is little more than its numbers, and stays as it is.
const std::vector<PackedGeometry>& PackedGeometries() {
  static const std::vector<PackedGeometry> all{
      InFrame<Geom_Line, gp_Ax1>(),
      InFrame<Geom_Circle, gp_Ax2, &Geom_Circle::Radius>(),
      InFrame<Geom_Ellipse, gp_Ax2, &Geom_Ellipse::MajorRadius, &Geom_Ellipse::MinorRadius>(),
      InFrame<Geom2d_Line, gp_Ax2d>(),
      InFrame<Geom2d_Circle, gp_Ax22d, &Geom2d_Circle::Radius>(),
      InFrame<Geom_Plane, gp_Ax3>(),
      InFrame<Geom_CylindricalSurface, gp_Ax3, &Geom_CylindricalSurface::Radius>(),
      InFrame<Geom_ConicalSurface, gp_Ax3, &Geom_ConicalSurface::SemiAngle, &Geom_ConicalSurface::RefRadius>(),
      InFrame<Geom_SphericalSurface, gp_Ax3, &Geom_SphericalSurface::Radius>(),
      InFrame<Geom_ToroidalSurface, gp_Ax3, &Geom_ToroidalSurface::MajorRadius, &Geom_ToroidalSurface::MinorRadius>(),
  };
  return all;
}

enum NodeKind { KeptNode, KnownNode, FirstShape, FirstGeometry = FirstShape + TopAbs_SHAPE };

enum CurveKind { InSpace, OnSurface, OnClosedSurface, BetweenSurfaces, OtherCurve };

CurveKind KindOf(const BRep_CurveRepresentation& curve) {
  if (curve.IsInstance(STANDARD_TYPE(BRep_Curve3D))) return InSpace;
  if (curve.IsInstance(STANDARD_TYPE(BRep_CurveOnSurface))) return OnSurface;
  if (curve.IsInstance(STANDARD_TYPE(BRep_CurveOnClosedSurface))) return OnClosedSurface;
  if (curve.IsInstance(STANDARD_TYPE(BRep_CurveOn2Surfaces))) return BetweenSurfaces;
  return OtherCurve;
}

using ShapeFlag = std::pair<Standard_Boolean (TopoDS_TShape::*)() const, void (TopoDS_TShape::*)(Standard_Boolean)>;

// To be modified makes a shape unchecked, so that comes first.
constexpr ShapeFlag ShapeFlags[]{
    {&TopoDS_TShape::Modified, &TopoDS_TShape::Modified}, {&TopoDS_TShape::Checked, &TopoDS_TShape::Checked},
    {&TopoDS_TShape::Free, &TopoDS_TShape::Free},         {&TopoDS_TShape::Orientable, &TopoDS_TShape::Orientable},
    {&TopoDS_TShape::Closed, &TopoDS_TShape::Closed},     {&TopoDS_TShape::Infinite, &TopoDS_TShape::Infinite},
    {&TopoDS_TShape::Convex, &TopoDS_TShape::Convex},     {&TopoDS_TShape::Locked, &TopoDS_TShape::Locked}};

Handle(TopoDS_TShape) NewContent(TopAbs_ShapeEnum type) {
  switch (type) {
    case TopAbs_VERTEX:
      return new BRep_TVertex;
    case TopAbs_EDGE:
      return new BRep_TEdge;
    case TopAbs_WIRE:
      return new TopoDS_TWire;
    case TopAbs_FACE:
      return new BRep_TFace;
    case TopAbs_SHELL:
      return new TopoDS_TShell;
    case TopAbs_SOLID:
      return new TopoDS_TSolid;
    case TopAbs_COMPSOLID:
      return new TopoDS_TCompSolid;
    default:
      return new TopoDS_TCompound;
  }
}
}  // namespace

// Lists shapes and geometry, parts before wholes. Then it lets go of them in the other order: what is still there after
// all that is built on it belongs to others, too.
class PackedShapes::Writer {
 public:
  Writer(PackedShapes& to, const QORZRKContainer& container) : to(to), numbers(to.numbers), container(container) {}

  void Write(std::vector<TopoDS_Shape> shapes) {
    for (auto& shape : shapes)
      if (!shape.IsNull()) List(shape);
    std::vector<std::size_t> parts{0};
    numbers.Put(int(shapes.size()));
    for (auto& shape : shapes) {
      numbers.Put(int(!shape.IsNull()));
      if (!shape.IsNull()) PutShape(shape, 0);
    }
    shapes.clear();
    for (node = int(nodes.size()); node--;) {
      parts.push_back(numbers.Size());
      auto& [content, tag] = nodes[std::size_t(node)];
      if (tag) {
        numbers.Put(int(KnownNode));
        numbers.Put(tag);
      } else if (!PutNode(*content)) {
        numbers.Put(int(KeptNode));
        numbers.Put(int(to.kept.size()));
        to.kept.push_back(content);
      }
      content.Nullify();
    }
    to.count = int(nodes.size());
    numbers.TurnAround(std::move(parts));
    numbers.Close();
    to.kept.shrink_to_fit();
    to.locations.shrink_to_fit();
  }

 private:
  struct Node {
    Handle(Standard_Transient) content;
    int tag;
  };

  void Add(const Handle(Standard_Transient) & one, int tag = 0) {
    if (!one.IsNull() && places.emplace(one.get(), int(nodes.size())).second) nodes.push_back({one, tag});
  }

  // From now on the object can be found as long as undo may ask for it.
  static int TagOf(QORZRKObject* object) {
    if (!object || !(object->alive || object->isWanted)) return 0;
    object->isWanted = true;
    return object->number;
  }

  void Add(const Handle(Geom_Surface) & surface) {
    auto* known = container.FindSurface(surface);
    Add(surface, TagOf(known));
  }

  void List(const TopoDS_Shape& shape) {
    auto& content = shape.TShape();
    if (places.contains(content.get())) return;
    if (int tag = shape.Location().IsIdentity() ? TagOf(container.FindCell(shape)) : 0) return Add(content, tag);
    for (TopoDS_Iterator part(shape); part.More(); part.Next()) List(part.Value());
    if (auto* face = dynamic_cast<const BRep_TFace*>(content.get())) Add(face->Surface());
    if (auto* edge = dynamic_cast<const BRep_TEdge*>(content.get()))
      for (auto& curve : edge->Curves()) {
        CurveKind kind = KindOf(*curve);
        if (kind == InSpace) Add(curve->Curve3D());
        if (kind == OnSurface || kind == OnClosedSurface) Add(curve->PCurve());
        if (kind == OnClosedSurface) Add(curve->PCurve2());
        if (kind != InSpace && kind != OtherCurve) Add(curve->Surface());
        if (kind == BetweenSurfaces) Add(curve->Surface2());
      }
    Add(content);
  }

  // Seen from the node that is written.
  void PutPlace(const Standard_Transient* one) { numbers.Put(one ? node - places.at(one) : 0); }

  void Put(const TopLoc_Location& location) {
    if (!location.IsIdentity() && (to.locations.empty() || to.locations.back() != location))
      to.locations.push_back(location);
    numbers.Put(location.IsIdentity() ? 0 : int(to.locations.size()));
  }

  void PutShape(const TopoDS_Shape& shape, int from) {
    numbers.Put(from - places.at(shape.TShape().get()));
    numbers.Put(int(shape.Orientation()));
    Put(shape.Location());
  }

  bool PutNode(const Standard_Transient& one) {
    if (one.GetRefCount() > 1) return false;
    if (auto* content = dynamic_cast<const TopoDS_TShape*>(&one)) return PutContent(*content);
    auto& kinds = PackedGeometries();
    auto kind = std::ranges::find_if(kinds, [&](auto& known) { return one.IsInstance(known.type); });
    if (kind == kinds.end()) return false;
    numbers.Put(int(FirstGeometry) + int(kind - kinds.begin()));
    kind->put(numbers, one);
    return true;
  }

  static bool IsPlain(const TopoDS_TShape& content) {
    if (auto* vertex = dynamic_cast<const BRep_TVertex*>(&content)) return vertex->Points().IsEmpty();
    if (auto* face = dynamic_cast<const BRep_TFace*>(&content)) return face->Triangulations().IsEmpty();
    if (auto* edge = dynamic_cast<const BRep_TEdge*>(&content))
      for (auto& curve : edge->Curves())
        if (KindOf(*curve) == OtherCurve) return false;
    return true;
  }

  bool PutContent(const TopoDS_TShape& content) {
    if (!IsPlain(content)) return false;
    numbers.Put(int(FirstShape) + int(content.ShapeType()));
    int flags = 0;
    for (auto& [is, set] : ShapeFlags) flags = 2 * flags + (content.*is)();
    numbers.Put(flags);
    numbers.Put(content.NbChildren());
    TopoDS_Shape whole;
    whole.TShape(const_cast<TopoDS_TShape*>(&content));
    for (TopoDS_Iterator part(whole, false, false); part.More(); part.Next()) PutShape(part.Value(), node);
    if (auto* vertex = dynamic_cast<const BRep_TVertex*>(&content)) Put(*vertex);
    if (auto* edge = dynamic_cast<const BRep_TEdge*>(&content)) Put(*edge);
    if (auto* face = dynamic_cast<const BRep_TFace*>(&content)) Put(*face);
    return true;
  }

  void Put(const BRep_TVertex& vertex) {
    numbers.Put(vertex.Tolerance());
    PutMeasures(numbers, vertex.Pnt());
  }

  void Put(const BRep_TFace& face) {
    numbers.Put(face.Tolerance());
    numbers.Put(int(face.NaturalRestriction()));
    PutPlace(face.Surface().get());
    Put(face.Location());
  }

  void Put(const BRep_TEdge& edge) {
    numbers.Put(edge.Tolerance());
    numbers.Put(edge.SameParameter() + 2 * edge.SameRange() + 4 * edge.Degenerated());
    numbers.Put(edge.Curves().Size());
    for (auto& curve : edge.Curves()) Put(*curve);
  }

  void Put(const BRep_CurveRepresentation& curve) {
    CurveKind kind = KindOf(curve);
    numbers.Put(int(kind));
    Put(curve.Location());
    if (kind == BetweenSurfaces) {
      PutPlace(curve.Surface().get());
      PutPlace(curve.Surface2().get());
      Put(curve.Location2());
      numbers.Put(int(curve.Continuity()));
      return;
    }
    auto& ranged = static_cast<const BRep_GCurve&>(curve);
    numbers.Put(ranged.First());
    numbers.Put(ranged.Last());
    if (kind == InSpace) return PutPlace(curve.Curve3D().get());
    PutPlace(curve.PCurve().get());
    PutPlace(curve.Surface().get());
    std::array<gp_Pnt2d, 2> ends;
    static_cast<const BRep_CurveOnSurface&>(curve).UVPoints(ends[0], ends[1]);
    PutMeasures(numbers, ends);
    if (kind == OnSurface) return;
    PutPlace(curve.PCurve2().get());
    static_cast<const BRep_CurveOnClosedSurface&>(curve).UVPoints2(ends[0], ends[1]);
    PutMeasures(numbers, ends);
    numbers.Put(int(curve.Continuity()));
  }

  PackedShapes& to;
  PackedNumbers& numbers;
  const QORZRKContainer& container;
  std::vector<Node> nodes;
  std::unordered_map<const Standard_Transient*, int> places;
  int node = 0;
};

class PackedShapes::Reader {
 public:
  Reader(const PackedShapes& from, const QORZRKContainer& container)
      : from(from), numbers(from.numbers), container(container) {}

  std::vector<TopoDS_Shape> Read() {
    std::vector<std::pair<TopoDS_TShape*, int>> flags;
    for (int i = 0; i < from.count; ++i) {
      int kind = int(numbers.GetInteger());
      if (kind == KeptNode)
        nodes.push_back(from.kept[std::size_t(numbers.GetInteger())]);
      else if (kind == KnownNode)
        nodes.push_back(GetKnown(int(numbers.GetInteger())));
      else if (kind >= FirstGeometry)
        nodes.push_back(PackedGeometries()[std::size_t(kind - FirstGeometry)].get(numbers));
      else
        flags.push_back(GetContent(TopAbs_ShapeEnum(kind - FirstShape)));
    }
    for (auto& [content, all] : flags) {  // to be a part has changed them
      int bit = int(std::size(ShapeFlags));
      for (auto& [is, set] : ShapeFlags) (content->*set)(all >> --bit & 1);
    }
    std::vector<TopoDS_Shape> shapes(std::size_t(numbers.GetInteger()));
    for (auto& shape : shapes)
      if (numbers.GetInteger()) shape = GetShape(0);
    return shapes;
  }

 private:
  Handle(Standard_Transient) GetKnown(int tag) const {
    auto* object = container.FindKnown(tag);
    if (auto* cell = dynamic_cast<QORZRKCell*>(object)) return Handle(Standard_Transient)(cell->shape.TShape());
    if (auto* surface = dynamic_cast<QORZRKSurface*>(object)) return Handle(Standard_Transient)(surface->surface);
    RaiseOperator("A step without what it is built on");
  }

  template <class T>
  Handle(T) GetPlace() {
    auto distance = numbers.GetInteger();
    return distance ? Handle(T)::DownCast(nodes[nodes.size() - std::size_t(distance)]) : Handle(T)();
  }

  TopLoc_Location GetLocation() {
    auto place = numbers.GetInteger();
    return place ? from.locations[std::size_t(place - 1)] : TopLoc_Location();
  }

  TopoDS_Shape GetShape(std::size_t seenFrom) {
    TopoDS_Shape shape;
    shape.TShape(Handle(TopoDS_TShape)::DownCast(nodes[seenFrom - std::size_t(numbers.GetInteger())]));
    shape.Orientation(TopAbs_Orientation(numbers.GetInteger()));
    shape.Location(GetLocation(), false);
    return shape;
  }

  std::pair<TopoDS_TShape*, int> GetContent(TopAbs_ShapeEnum type) {
    TopoDS_Shape whole;
    whole.TShape(NewContent(type));
    whole.Orientation(TopAbs_FORWARD);
    int flags = int(numbers.GetInteger());
    for (auto left = numbers.GetInteger(); left > 0; --left) BRep_Builder().Add(whole, GetShape(nodes.size()));
    if (auto* vertex = dynamic_cast<BRep_TVertex*>(whole.TShape().get())) Get(*vertex);
    if (auto* edge = dynamic_cast<BRep_TEdge*>(whole.TShape().get())) Get(*edge);
    if (auto* face = dynamic_cast<BRep_TFace*>(whole.TShape().get())) Get(*face);
    nodes.push_back(whole.TShape());
    return {whole.TShape().get(), flags};
  }

  void Get(BRep_TVertex& vertex) {
    vertex.Tolerance(numbers.GetMeasure());
    vertex.Pnt(GetMeasures<gp_Pnt>(numbers));
  }

  void Get(BRep_TFace& face) {
    face.Tolerance(numbers.GetMeasure());
    face.NaturalRestriction(numbers.GetInteger());
    face.Surface(GetPlace<Geom_Surface>());
    face.Location(GetLocation());
  }

  void Get(BRep_TEdge& edge) {
    edge.Tolerance(numbers.GetMeasure());
    int flags = int(numbers.GetInteger());
    edge.SameParameter(flags & 1);
    edge.SameRange(flags >> 1 & 1);
    edge.Degenerated(flags >> 2 & 1);
    for (auto left = numbers.GetInteger(); left > 0; --left) edge.ChangeCurves().Append(GetCurve());
  }

  Handle(BRep_CurveRepresentation) GetCurve() {
    auto kind = CurveKind(numbers.GetInteger());
    TopLoc_Location location = GetLocation();
    if (kind == BetweenSurfaces) {
      auto first = GetPlace<Geom_Surface>(), second = GetPlace<Geom_Surface>();
      TopLoc_Location other = GetLocation();
      return new BRep_CurveOn2Surfaces(first, second, location, other, GeomAbs_Shape(numbers.GetInteger()));
    }
    double first = numbers.GetMeasure(), last = numbers.GetMeasure();
    if (kind == InSpace) {
      Handle(BRep_Curve3D) curve = new BRep_Curve3D(GetPlace<Geom_Curve>(), location);
      curve->SetRange(first, last);
      return curve;
    }
    auto image = GetPlace<Geom2d_Curve>();
    auto surface = GetPlace<Geom_Surface>();
    auto ends = GetMeasures<std::array<gp_Pnt2d, 2>>(numbers);
    if (kind == OnSurface) {
      Handle(BRep_CurveOnSurface) curve = new BRep_CurveOnSurface(image, surface, location);
      curve->SetRange(first, last);
      curve->SetUVPoints(ends[0], ends[1]);
      return curve;
    }
    auto otherImage = GetPlace<Geom2d_Curve>();
    auto otherEnds = GetMeasures<std::array<gp_Pnt2d, 2>>(numbers);
    Handle(BRep_CurveOnClosedSurface) curve =
        new BRep_CurveOnClosedSurface(image, otherImage, surface, location, GeomAbs_Shape(numbers.GetInteger()));
    curve->SetRange(first, last);
    curve->SetUVPoints(ends[0], ends[1]);
    curve->SetUVPoints2(otherEnds[0], otherEnds[1]);
    return curve;
  }

  const PackedShapes& from;
  PackedNumbers::Reader numbers;
  const QORZRKContainer& container;
  std::vector<Handle(Standard_Transient)> nodes;
};

PackedShapes::PackedShapes(const QORZRKContainer& container, std::vector<TopoDS_Shape> shapes) {
  Writer(*this, container).Write(std::move(shapes));
}

std::vector<TopoDS_Shape> PackedShapes::Unpack(const QORZRKContainer& container) const {
  return Reader(*this, container).Read();
}
}  // namespace qor::kernel
