#include "geometry/operators/QORGeoToTopOperator.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepLib.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>

#include "geometry/QORDomain.h"
#include "geometry/QORVertex.h"
#include "geometry/operators/origins.h"
#include "geometry/operators/places.h"

using namespace qor::kernel;

void QORGeoToTopOperator::Finish(int dimension, const std::vector<Source>& sources) {
  result = toComplete ? toComplete : factory->createBody();
  QORDomain_var domain = factory->createDomain(dimension);
  for (auto& source : sources) domain->addCell(source.cell, source.orientation);
  result->addDomain(domain);
  if (mode) result->complete();

  auto* told = JournalOr(journal);
  if (!told) return;
  for (auto& source : sources) {
    told->Report(JournalCreation, {source.geometry}, {source.cell});
    if (!mode) continue;
    QORZRKJournalInfo border(0);
    for (auto& cell : source.cell->boundary()) {
      ++border.number;
      if (BearsName(OperandOf(result), *Behind<QORZRKCell>(cell)))
        told->Report(JournalCreation, {source.geometry}, {cell}, &border);
    }
  }
}

void QORVertexOperator::perform() {
  if (!factory || !point) RaiseInput("No point for a vertex");
  QORVertex_var vertex = MakeCell(factory, BRepBuilderAPI_MakeVertex(Kernel(point->GetPoint())).Vertex());
  AddPoint(vertex, point);
  Finish(0, {{vertex, point, 1}});
}

QORWireOperator::QORWireOperator(const QORGeoFactory_var& factory, const QORCurve_var& curve,
                                 const QORBody_var& toComplete, QORBodyFreezeMode mode, QORZRKJournalList* journal)
    : QORWireOperator(factory, curve, QORCrvLimits(), 1, toComplete, mode, journal) {}

QORWireOperator::QORWireOperator(const QORGeoFactory_var& factory, const QORCurve_var& curve,
                                 const QORCrvLimits& limits, int orientation, const QORBody_var& toComplete,
                                 QORBodyFreezeMode mode, QORZRKJournalList* journal)
    : QORGeoToTopOperator(factory, toComplete, mode, journal), pieces{{curve, limits, orientation}} {}

QORWireOperator::QORWireOperator(const QORGeoFactory_var& factory, const QORListValQORCurve_var& curves,
                                 const QORListVal<QORCrvLimits>& limits, const QORRawCollint& orientations,
                                 const QORBody_var& toComplete, QORBodyFreezeMode mode, QORZRKJournalList* journal)
    : QORGeoToTopOperator(factory, toComplete, mode, journal) {
  TakePieces(curves, limits, orientations);
}

QORWireOperator::QORWireOperator(const QORGeoFactory_var& factory, const QORListValQORPCurve_var& curves,
                                 const QORListVal<QORCrvLimits>& limits, const QORRawCollint& orientations,
                                 const QORBody_var& toComplete, QORBodyFreezeMode mode, QORZRKJournalList* journal)
    : QORGeoToTopOperator(factory, toComplete, mode, journal) {
  TakePieces(curves, limits, orientations);
}

template <class Curves>
void QORWireOperator::TakePieces(const Curves& curves, const QORListVal<QORCrvLimits>& limits,
                                 const QORRawCollint& orientations) {
  auto matches = [&](auto& list) { return !list.Size() || list.Size() == curves.Size(); };
  if (!matches(limits) || !matches(orientations)) RaiseInput("Lists that do not match");
  for (int i = 1; i <= curves.Size(); ++i)
    pieces.push_back(
        {curves[i], limits.Size() ? limits[i] : QORCrvLimits(), orientations.Size() ? orientations[i] : 1});
}

// A vertex may lie a little off the curves that meet in it.
static void Meet(const TopoDS_Vertex& vertex, const gp_Pnt& point) {
  double gap = BRep_Tool::Pnt(vertex).Distance(point);
  if (gap > Resolution) RaiseOperator("The curves do not follow each other");
  BRep_Builder().UpdateVertex(vertex, gap + Precision::Confusion());
}

namespace {
// A curve in space, or one on a surface, as the kernel makes edges of it.
class Track {
 public:
  Track(const QORGeometry_var& curve, const QORCrvLimits& limits) : range(limits) {
    if (QORPCurve_var onSurface = curve) {
      image = CurveOf(onSurface);
      surface = qor::kernel::SurfaceOf(onSurface->surface());
      if (range.IsEmpty()) range = onSurface->limits();
    } else {
      inSpace = CurveOf(QORCurve_var(curve));
      if (range.IsEmpty()) range = RangeOf(curve);
    }
  }

  gp_Pnt Start() const { return At(range.low); }

  gp_Pnt End() const { return At(range.high); }

  TopoDS_Edge EdgeBetween(const TopoDS_Vertex& first, const TopoDS_Vertex& last) const {
    if (image.IsNull()) {
      BRepBuilderAPI_MakeEdge edge(inSpace, first, last, range.low, range.high);
      if (!edge.IsDone()) RaiseOperator("The curve bears no edge");
      return edge.Edge();
    }
    TopoDS_Edge edge;
    BRep_Builder builder;
    builder.MakeEdge(edge);
    builder.UpdateEdge(edge, image, surface, TopLoc_Location(), Precision::Confusion());
    builder.Range(edge, range.low, range.high);
    builder.Add(edge, first.Oriented(TopAbs_FORWARD));
    builder.Add(edge, last.Oriented(TopAbs_REVERSED));
    if (!BRepLib::BuildCurve3d(edge)) RaiseOperator("The curve bears no edge");
    return edge;
  }

 private:
  gp_Pnt At(double parameter) const {
    if (image.IsNull()) return inSpace->Value(parameter);
    gp_Pnt2d place = image->Value(parameter);
    return surface->Value(place.X(), place.Y());
  }

  Handle(Geom_Curve) inSpace;
  Handle(Geom2d_Curve) image;
  Handle(Geom_Surface) surface;
  QORCrvLimits range;
};
}  // namespace

void QORWireOperator::perform() {
  if (!factory || pieces.empty()) RaiseInput("No curve for a wire");
  std::vector<Source> sources;
  TopoDS_Vertex start, reached;
  for (auto& [curve, limits, orientation] : pieces) {
    if (!curve) RaiseInput("No curve for a wire");
    Track track(curve, limits);
    gp_Pnt from = track.Start(), to = track.End();
    if (orientation < 0) std::swap(from, to);

    if (start.IsNull()) {
      reached = BRepBuilderAPI_MakeVertex(from);
      start = reached;
    }
    Meet(reached, from);
    TopoDS_Vertex ends[] = {reached, start};
    bool isLast = &curve == &pieces.back().curve;
    if (isLast && BRep_Tool::Pnt(start).Distance(to) < Resolution)
      Meet(start, to);
    else
      ends[1] = BRepBuilderAPI_MakeVertex(to);
    reached = ends[1];
    if (orientation < 0) std::swap(ends[0], ends[1]);
    sources.push_back({MakeCell(factory, track.EdgeBetween(ends[0], ends[1])), curve, orientation < 0 ? -1 : 1});
  }
  Finish(1, sources);
}

void QORSkinOperator::perform() {
  if (!factory || !surface) RaiseInput("No surface for a skin");
  Finish(2, {{MakeCell(factory, FaceOn(surface)), surface, 1}});
}
