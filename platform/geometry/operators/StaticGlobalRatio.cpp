#include "geometry/operators/StaticGlobalRatio.h"

#include "geometry/QORCrvParam.h"
#include "geometry/QORDomain.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/operators/places.h"

using namespace qor::kernel;

namespace {
struct Piece {
  QOREdge_var edge;
  int orientation;
  double before, length;  // of the wire up to the edge, and of the edge

  // Shares of the edge's length, from its first vertex on and as the wire runs.
  double Turned(double share) const { return orientation < 0 ? 1 - share : share; }
};

struct Wire {
  explicit Wire(const QORBody_var& body) {
    if (!body || body->GetNbDomains() != 1 || body->domain(1)->GetLowDimension() != 1)
      RaiseOperand("No body of one wire");
    QORDomain_var wire = body->domain(1);
    for (int i = 1; i <= wire->cellCount(); ++i) {
      int orientation = 1;
      QOREdge_var edge = wire->cell(i, &orientation);
      double part = QORMassProperties1D(edge->curve()).GetLengthFromParams(edge->parameter(1), edge->parameter(2));
      pieces.push_back({edge, orientation, length, part});
      length += part;
    }
  }

  const Piece& At(double place) const {
    for (auto& piece : pieces)
      if (place <= piece.before + piece.length) return piece;
    return pieces.back();
  }

  std::vector<Piece> pieces;
  double length = 0;
};
}  // namespace

void StaticGlobalRatio::QORLocaleFromGR(const QORBody_var& body, double ratio, QOREdge_var& edge, double& local) {
  Wire wire(body);
  auto& piece = wire.At(ratio * wire.length);
  edge = piece.edge;
  local = piece.Turned((ratio * wire.length - piece.before) / piece.length);
}

QORMathPoint StaticGlobalRatio::QORMathPointFromGR(const QORBody_var& body, double ratio) {
  QOREdge_var edge;
  double local = 0;
  QORLocaleFromGR(body, ratio, edge, local);
  return edge->curve()->point({local, edge->parameter(1), edge->parameter(2)});
}

// A closed wire ends where it starts: that place is its start.
double StaticGlobalRatio::QORGRFromMathPoint(const QORBody_var& body, const QORMathPoint& point) {
  if (QORMathPointFromGR(body, 0).DistanceTo(point) < Resolution) return 0;
  Wire wire(body);
  double nearest = HUGE_VAL, ratio = 0;
  for (auto& piece : wire.pieces) {
    QORCurve_var curve = piece.edge->curve();
    double start = piece.edge->parameter(1);
    double parameter = ParameterAt(Kernel(point), curve, {start, piece.edge->parameter(2)});
    double distance = curve->point(parameter).DistanceTo(point);
    if (distance >= nearest) continue;
    nearest = distance;
    double share = QORMassProperties1D(curve).GetLengthFromParams(start, parameter) / piece.length;
    ratio = (piece.before + piece.Turned(share) * piece.length) / wire.length;
  }
  return ratio;
}
