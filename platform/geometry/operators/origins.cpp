#include "geometry/operators/origins.h"

#include <BRepLib.hxx>
#include <BRep_ListIteratorOfListOfCurveRepresentation.hxx>
#include <BRep_TEdge.hxx>
#include <BRep_Tool.hxx>
#include <GeomAdaptor_Surface.hxx>
#include <Geom_Plane.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <map>
#include <unordered_map>
#include <unordered_set>

#include "geometry/kernel/kernel.h"

namespace qor::kernel {
QORZRKBody& OperandOf(const QORBody_var& handle) {
  auto* body = Behind<QORZRKBody>(handle);
  if (!body || body->open) RaiseOperand("No complete body");
  return *body;
}

// The faces of a closed solid run along each edge as often one way as the other.
static bool IsClosed(const QORZRKCell& solid) {
  std::unordered_map<const QORZRKCell*, int> runs;
  for (auto& face : solid.borders)
    if (face.side != 2)
      for (auto& edge : face.cell->borders) runs[edge.cell] += face.side * edge.side;
  return std::all_of(runs.begin(), runs.end(), [](auto& run) { return run.second == 0; });
}

// An edge may outlive hundreds of faces beside it, and everything that reads or copies it goes through its curves.
static void ForgetOtherPlanes(const TopoDS_Shape& edge, const std::unordered_set<const Geom_Surface*>& present) {
  auto& curves = static_cast<BRep_TEdge&>(*edge.TShape()).ChangeCurves();
  for (BRep_ListIteratorOfListOfCurveRepresentation curve(curves); curve.More();) {
    bool isOnPlane = curve.Value()->IsCurveOnSurface() && curve.Value()->Surface()->IsKind(STANDARD_TYPE(Geom_Plane));
    if (isOnPlane && !present.contains(curve.Value()->Surface().get()))
      curves.Remove(curve);
    else
      curve.Next();
  }
}

// The kernel would compute the curves of edges on planes again in each later operation. Faces that another body has,
// too, got theirs with that.
static void KeepCurvesOnPlanes(const TopoDS_Shape& shape, const QORGeoFactory_var& factory) {
  std::unordered_set<const Geom_Surface*> present;
  auto faces = PartsOf(shape, TopAbs_FACE);
  for (auto& face : faces) present.insert(BRep_Tool::Surface(TopoDS::Face(face)).get());
  for (auto& face : faces) {
    if (CellOf(factory, face)) continue;
    const bool isFlat = GeomAdaptor_Surface(BRep_Tool::Surface(TopoDS::Face(face))).GetType() == GeomAbs_Plane;
    for (TopExp_Explorer edge(face, TopAbs_EDGE); edge.More(); edge.Next()) {
      ForgetOtherPlanes(edge.Current(), present);
      if (isFlat) BRepLib::BuildPCurveForEdgeOnPlane(TopoDS::Edge(edge.Current()), TopoDS::Face(face));
    }
  }
}

QORBody_var MakeResult(const QORGeoFactory_var& factory, const TopoDS_Shape& shape) {
  KeepCurvesOnPlanes(shape, factory);
  QORBody_var result = MakeBody(factory, shape);
  for (auto& solid : OperandOf(result).Table()[3])
    if (!IsClosed(*solid)) {
      result->remove();
      RaiseOperator("The result does not close");
    }
  return result;
}

bool BearsName(const QORZRKBody& body, const QORZRKCell& cell) {
  switch (cell.shape.ShapeType()) {
    case TopAbs_FACE:
      return true;
    case TopAbs_EDGE:
    case TopAbs_VERTEX:
      return body.UsesOf(&cell).size() <= 1;
    default:
      return false;
  }
}

void Origins::Tell(int type, QORZRKCell* source, const TopoDS_Shape& made, std::optional<int> info) {
  if (source && type == JournalModification && made.IsSame(source->shape)) return;
  if (!places.IsBound(made)) {
    places.Bind(made, int(origins.size()));
    origins.push_back({made, type, info, {}});
  }
  auto& origin = origins[std::size_t(places(made))];
  if (type != origin.type) {  // where two faces meet along an edge that was there before, it is that edge
    if (type != JournalModification) return;
    origin.type = type;
    origin.sources.clear();
  }
  auto& sources = origin.sources;
  if (source && std::find(sources.begin(), sources.end(), source) == sources.end()) sources.push_back(source);
}

void Origins::Write(QORZRKJournalList& journal, const QORZRKBody& body, const Choice& isWanted) const {
  // What has the same origin stands in one item.
  std::map<std::tuple<int, std::optional<int>, std::vector<QORZRKCell*>>, std::size_t> known;
  for (auto& [made, type, info, sources] : origins) {
    QORZRKCell* cell = body.container->FindCell(made);
    if (!cell || !body.Holds(cell) || !isWanted(*cell)) continue;
    bool isInnerEdge = made.ShapeType() == TopAbs_EDGE && type == JournalModification;
    if (!BearsName(body, *cell) && !isInnerEdge) continue;

    auto [item, isNew] = known.try_emplace({type, info, sources}, journal.items.size());
    if (isNew) {
      QORListValQORGeometry_var before;
      for (auto* source : sources) before.Append(HandleOf<QORGeometry>(static_cast<QORCell*>(source)));
      QORZRKJournalInfo number(info.value_or(0));
      journal.Report(type, before, {}, info ? &number : nullptr);
    }
    journal.items[item->second].after.Append(HandleOf<QORGeometry>(static_cast<QORCell*>(cell)));
  }
}
}  // namespace qor::kernel
