#include "geometry/operators/wires.h"

#include <BRepAdaptor_Curve.hxx>
#include <BRepBuilderAPI_MakeVertex.hxx>
#include <BRepExtrema_DistShapeShape.hxx>
#include <BRep_Builder.hxx>
#include <BRep_Tool.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>

#include "geometry/kernel/kernel.h"
#include "geometry/operators/origins.h"

namespace qor::kernel {
void Wires::Add(const TopoDS_Edge& edge, std::vector<QORZRKCell*> sources) {
  TopoDS_Vertex first, last;
  TopExp::Vertices(edge, first, last, true);
  if (first.IsNull() || last.IsNull()) RaiseOperator("An edge without ends");
  left.push_back({TopoDS::Edge(edge.Oriented(TopAbs_FORWARD)), edge.Orientation() == TopAbs_REVERSED,
                  std::move(sources), BRep_Tool::Pnt(first), BRep_Tool::Pnt(last)});
}

void Wires::Add(const QORVertex_var& lone, QORZRKCell* source) { vertices.emplace_back(lone, source); }

void Wires::Piece::Turn() {
  isReversed = !isReversed;
  std::swap(from, to);
}

static bool LiesOn(const TopoDS_Edge& edge, const TopoDS_Edge& other) {
  BRepAdaptor_Curve curve(edge);
  TopoDS_Vertex middle = BRepBuilderAPI_MakeVertex(curve.Value((curve.FirstParameter() + curve.LastParameter()) / 2));
  BRepExtrema_DistShapeShape way(middle, other);
  return way.IsDone() && way.Value() < Resolution;
}

bool Wires::Extend(Chain& chain, bool atEnd) {
  const Piece& last = atEnd ? chain.back() : chain.front();
  const gp_Pnt& end = atEnd ? last.to : last.from;
  for (auto next = left.begin(); next != left.end(); ++next) {
    if (next->from.Distance(next->to) < Resolution) continue;  // closed in itself
    bool follows = end.Distance(atEnd ? next->from : next->to) < Resolution;
    if (!follows && end.Distance(atEnd ? next->to : next->from) >= Resolution) continue;
    if (LiesOn(next->edge, last.edge) || LiesOn(last.edge, next->edge)) continue;
    Piece taken = *next;
    left.erase(next);
    if (!follows) taken.Turn();
    chain.insert(atEnd ? chain.end() : chain.begin(), taken);
    return true;
  }
  return false;
}

Wires::Chain Wires::NextChain() {
  Chain chain{left.front()};
  left.erase(left.begin());
  auto isClosed = [&] { return chain.front().from.Distance(chain.back().to) < Resolution; };
  while (!isClosed() && Extend(chain, true)) {
  }
  while (!isClosed() && Extend(chain, false)) {
  }
  return chain;
}

namespace {
// The vertices of one wire, one for each place.
class Ends {
 public:
  TopoDS_Vertex At(const TopoDS_Vertex& given) {
    gp_Pnt place = BRep_Tool::Pnt(given);
    for (auto& known : vertices) {
      double gap = BRep_Tool::Pnt(known).Distance(place);
      if (gap >= Resolution) continue;
      BRep_Builder().UpdateVertex(known, gap + BRep_Tool::Tolerance(given));
      return known;
    }
    vertices.push_back(given);
    return given;
  }

 private:
  std::vector<TopoDS_Vertex> vertices;
};

TopoDS_Edge WithEnds(const TopoDS_Edge& edge, Ends& ends) {
  TopoDS_Vertex first = TopExp::FirstVertex(edge), last = TopExp::LastVertex(edge);
  TopoDS_Vertex from = ends.At(first), to = ends.At(last);
  if (from.IsSame(first) && to.IsSame(last)) return edge;
  TopoDS_Edge joined = TopoDS::Edge(edge.EmptyCopied());
  BRep_Builder builder;
  builder.Add(joined, from.Oriented(TopAbs_FORWARD));
  builder.Add(joined, to.Oriented(TopAbs_REVERSED));
  return joined;
}
}  // namespace

QORBody_var Wires::Build(const QORGeoFactory_var& factory, QORZRKJournalList* journal) {
  if (left.empty() && vertices.empty()) return {};
  QORBody_var body = factory->createBody();
  Origins origins;
  while (!left.empty()) {
    QORDomain_var wire = factory->createDomain(1);
    Ends ends;
    for (auto& piece : NextChain()) {
      TopoDS_Edge edge = WithEnds(piece.edge, ends);
      for (auto* source : piece.sources) {
        if (edge.IsSame(source->shape)) continue;
        TopoDS_Vertex from = TopExp::FirstVertex(edge), to = TopExp::LastVertex(edge);
        origins.Tell(JournalCreation, source, edge);
        if (!CellOf(factory, from)) origins.Tell(JournalCreation, source, from, 1);
        if (!CellOf(factory, to)) origins.Tell(JournalCreation, source, to, 2);
      }
      wire->addCell(MakeCell(factory, edge), piece.isReversed ? -1 : 1);
    }
    body->addDomain(wire);
  }
  for (auto& [vertex, source] : vertices) {
    QORDomain_var domain = factory->createDomain(0);
    domain->addCell(vertex, 1);
    body->addDomain(domain);
    origins.Tell(JournalCreation, source, ShapeOf(QORGeometry_var(vertex)));
  }
  body->complete();
  if (journal) origins.Write(*journal, OperandOf(body));
  return body;
}
}  // namespace qor::kernel
