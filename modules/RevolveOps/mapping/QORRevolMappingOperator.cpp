#include "RevolveOps/mapping/QORRevolMappingOperator.h"

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/plane/QORMathCircleArc2D.h"
#include "RevolveOps/errors/QORMappingOpError.h"
#include "geometry/QORBodyTransformation.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/QORDistanceMin.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/QORMathSetOfPointsNDTwoTangents.h"
#include "geometry/QORPSpline.h"
#include "geometry/QORSurface.h"
#include "geometry/QORTopTools.h"
#include "geometry/QORTopologicalOperator.h"
#include "geometry/hybrid_operators.h"
#include "geometry/operators/QORGeoToTopOperator.h"
#include "geometry/operators/QORZRKJournalList.h"

long MappingOp_Level = 2;

[[noreturn]] static void RaiseMapping(std::source_location at = std::source_location::current()) {
  qor::Raise(new QORMappingOpError(131073, "MapOpInp1", "QORMappingErrorMsg"), at);
}

QORRevolMappingOperator::QORRevolMappingOperator(QORGeoFactory_var factory, QORBody_var toMap, QORBody_var support,
                                                 QORMathAxis* planeAxis, QORPointOnSurface_var pointOnRevol,
                                                 QORZRKJournalList* journal)
    : factory(factory),
      bodyToMap(toMap),
      support(support),
      planeAxis(planeAxis),
      pointOnRevol(pointOnRevol),
      journal(journal) {}

void QORRevolMappingOperator::SetPlaneAxis(const QORMathAxis* axis) {
  planeAxis = axis ? std::make_shared<QORMathAxis>(*axis) : nullptr;
}

void QORRevolMappingOperator::SetPointOnRevol(const QORPointOnSurface_var& point) {
  QORPointOnSurface_var copy;
  if (point) copy = factory->createPointOnSurface(point);
  if (pointOnRevol) pointOnRevol->remove();
  pointOnRevol = copy;
}

void QORRevolMappingOperator::SetPointOnRevol(const QORMathPoint& wanted) {
  qor::JournalPause pause;
  QORCartesianPoint_var point = factory->createPoint(wanted);
  QORBody_var vertex = QORVertexOperator(factory, point).GetResult();
  QORBody_var image = qor::ResultOf(CreateHybProject(factory, vertex, support));
  vertex->remove();
  point->remove();
  if (!image) RaiseMapping();
  QORPointOnSurface_var nearest;
  for (QORVertex_var foot : image->cells(0))
    for (QORPoint_var point = foot->nextPoint(nullptr); point; point = foot->nextPoint(point))
      if (QORPointOnSurface_var place = point)
        if (!nearest || wanted.DistanceTo(place->GetPoint()) < wanted.DistanceTo(nearest->GetPoint())) nearest = place;
  SetPointOnRevol(nearest);
  image->remove();
}

QORMathPoint QORRevolMappingOperator::GetPointOnRevol() const { return pointOnRevol->GetPoint(); }

// The surface that carries the reference point; without one, that of the first face.
QORSurface_var QORRevolMappingOperator::GetRevol() {
  if (!support || support->GetNbDomains() != 1) qor::Raise(new QORInputError(1));
  shell = support->domain(1);
  if (shell->GetHighDimension() != 2 || shell->cellCount() == 0) qor::Raise(new QORInputError(1));
  referenceFace =
      pointOnRevol ? FaceWith(pointOnRevol->surface(), pointOnRevol->parameter()) : QORFace_var(shell->cell(1));
  if (!referenceFace) qor::Raise(new QORInputError(1));  // the point lies elsewhere
  return referenceFace->geometry();
}

// A cut leaves several faces of one surface. Only one of them carries the place.
QORFace_var QORRevolMappingOperator::FaceWith(const QORSurface_var& surface, const QORSurParam& place) const {
  QORFace_var first;
  for (QORFace_var face : shell->cells(2)) {
    if (!(face->geometry() == surface)) continue;
    if (QORTopologicalOperator::CalculatePosition(place, face) >= 0) return face;
    if (!first) first = face;
  }
  return first;
}

static QORSurParam MiddleOf(const QORFace_var& face) { return {0.5, 0.5, face->limits()}; }

// An angle may be given a turn too low or too high for the face.
static void TurnInto(const QORFace_var& face, QORSurParam& parameter) {
  if (!face->geometry()->isA(qor::RunsRoundAxis)) return;
  QORSurLimits limits = face->limits();
  if (parameter.u > limits.high.u + QORSqrtEpsg) parameter.u -= QOR2PI;
  if (parameter.u < limits.low.u - QORSqrtEpsg) parameter.u += QOR2PI;
}

QORSurParam QORRevolMappingOperator::ReferenceParameter() const {
  if (!pointOnRevol) return MiddleOf(referenceFace);
  QORSurParam parameter = pointOnRevol->parameter();
  TurnInto(referenceFace, parameter);
  return parameter;
}

// Round the axis first, then along it; on other surfaces the second parameter comes first.
static void OrderedDerivatives(const QORSurface_var& surface, const QORSurParam& at, QORMathVector& first,
                               QORMathVector& second) {
  surface->derivatives(at, first, second);
  if (!surface->isA(qor::RunsRoundAxis)) std::swap(first, second);
}

static std::shared_ptr<QORMathAxis> AxisAt(const QORSurface_var& surface, const QORSurParam& at) {
  QORMathVector first, second;
  OrderedDerivatives(surface, at, first, second);
  return std::make_shared<QORMathAxis>(surface->point(at), first, second, first ^ second);
}

static double GapBetween(const QORVertex_var& one, const QORVertex_var& other) {
  return QORPoint_var(one->geometry())->GetPoint().DistanceTo(QORPoint_var(other->geometry())->GetPoint());
}

namespace {
// Bodies on the way to a result. The journal traces names through them, so they live as long as it does.
class Passing {
 public:
  explicit Passing(QORZRKJournalList* journal) : journal(journal) {}

  ~Passing() {
    for (auto& body : bodies) journal ? journal->keep(body) : body->remove();
  }

  QORBody_var Take(const QORBody_var& body) {
    if (body) bodies.push_back(body);
    return body;
  }

 private:
  QORZRKJournalList* journal;
  std::vector<QORBody_var> bodies;
};
}  // namespace

void QORRevolMappingOperator::GetBodyMapped() {
  qor::JournalPause pause;
  QORSurface_var surface = GetRevol();
  if (!planeAxis) planeAxis = AxisAt(surface, MiddleOf(referenceFace));
  onSurfaceAxis = AxisAt(surface, ReferenceParameter());

  Passing passing(journal);
  QORBody_var source = bodyToMap;
  if (method == 1) {
    std::unique_ptr<QORBodyTransformation> move(QORDynCreateTransformation(factory, bodyToMap, journal));
    if (!move) RaiseMapping();
    move->setTransformation(QORMathTransformation(QORMathOIJK, *onSurfaceAxis) *
                            QORMathTransformation(*planeAxis, QORMathOIJK));
    QORBody_var placed = passing.Take(move->GetResult());
    const QORMathDirection out = onSurfaceAxis->GetThirdDirection();
    source = passing.Take(qor::ResultOf(CreateHybProject(factory, placed, support, &out, journal)));
  }
  if (!source) RaiseMapping();

  result = factory->createBody();
  for (int i = 1; i <= source->GetNbDomains(); ++i) {
    QORDomain_var wire = GetMappedWire(source->domain(i));
    if (!wire) RaiseMapping();
    result->addDomain(wire);
  }
  result->complete();
}

QORDomain_var QORRevolMappingOperator::GetMappedWire(const QORDomain_var& source) {
  edgeState = First;
  firstVertex = lastVertex = nullptr;
  if (source->GetHighDimension() != 1) return {};
  QORDomain_var wire = factory->createDomain(1);
  QOREdge_var previous;
  for (int i = 1; i <= source->cellCount(); ++i) {
    int orientation = 1;
    QOREdge_var edge = source->cell(i, &orientation);
    if (QOREdge_var mapped = GetMappedEdge(edge, orientation, previous, wire)) previous = mapped;
  }
  if (!previous) RaiseMapping();

  if (firstVertex == lastVertex) {
    // One closed edge.
  } else if (GapBetween(firstVertex, lastVertex) <= QORSqrtEpsg) {
    QORTopologicalOperator::MergeVertices(firstVertex, lastVertex);
  } else if (journal) {
    QORZRKJournalInfo end(2);
    journal->Report(JournalCreation, {previous, currentFace}, {lastVertex}, &end);
  }
  if (journal) journal->Report(JournalCreation, {source}, {wire});
  return wire;
}

QOREdge_var QORRevolMappingOperator::GetMappedEdge(const QOREdge_var& edge, int& orientation,
                                                   const QOREdge_var& previous, const QORDomain_var& wire) {
  // Edges are tangent when the one before ends as this one begins, both seen in the sense of the wire.
  QORMathVector tangents[2];
  for (int end : {1, 2}) {
    QORCrvEvalLocal local;
    edge->curve()->evaluate(EvalFirstDerivative, edge->parameter(end), local);
    tangents[end - 1] = QORMathDirection(local.firstDerivative * orientation);
  }
  if (orientation < 0) std::swap(tangents[0], tangents[1]);
  if (edgeState != First) {
    bool isTangent = (sourceTangent ^ tangents[0]).Norm() <= QORSqrtEpsg && sourceTangent * tangents[0] > 0;
    edgeState = isTangent ? Tangent : Bent;
  }
  sourceTangent = tangents[1];

  made = {};
  QOREdge_var mapped = GetCurveOnQORRevol(edge, orientation, previous, wire);
  edgeState = Bent;
  if (journal && made.Size()) journal->Report(JournalCreation, {edge}, made);
  return mapped;
}

QORMathAxis* QORRevolMappingOperator::CheckAxisSystem(const QORGeoFactory_var& given, const QORBody_var& body,
                                                      const QORMathAxis*) {
  if (!given || !body || body->GetNbDomains() == 0) return nullptr;
  QORMathVector starts, first, second;
  int count = 0;
  for (QOREdge_var edge : body->cells(1)) {
    QORCrvEvalLocal start, end;
    edge->curve()->evaluate(EvalPoint | EvalFirstDerivative, edge->parameter(1), start);
    edge->curve()->evaluate(EvalFirstDerivative, edge->parameter(2), end);
    starts = starts + (start.point - QORMathO);
    ++count;
    if (first.Norm() == 0) first = start.firstDerivative;
    if (second.Norm() == 0 && (first ^ end.firstDerivative).Norm() >= QORSqrtEpsg) second = end.firstDerivative;
  }
  if (first.Norm() == 0) return nullptr;
  for (auto& other : {QORMathI, QORMathJ, QORMathK})
    if (second.Norm() == 0 && (other ^ first).Norm() > QORSqrtEpsg) second = other;
  const QORMathPoint origin = QORMathO + starts * (1. / count);
  const QORMathDirection normal(first ^ second);

  QORSurface_var surface = GetRevol();
  QORSurParam at = ReferenceParameter();
  QORMathVector alongFirst, alongSecond;
  OrderedDerivatives(surface, at, alongFirst, alongSecond);
  if (QORMathDirection(alongFirst ^ alongSecond).IsOrthogonal(normal))
    return new QORMathAxis(origin, first, second, first ^ second);
  auto flattened = [&](const QORMathVector& vector) { return vector - (vector * normal) * QORMathVector(normal); };
  const QORMathVector u = flattened(alongFirst), v = flattened(alongSecond);
  return new QORMathAxis(origin + flattened(surface->point(at) - origin), u, v, u ^ v);
}

// ---- curves on the support

QOREdge_var QORRevolMappingOperator::GetCurveOnQORRevol(const QOREdge_var& edge, int& orientation,
                                                        const QOREdge_var& previous, const QORDomain_var& wire) {
  QORCurve_var curve = edge->curve();
  double start = edge->parameter(orientation < 0 ? 2 : 1), end = edge->parameter(orientation < 0 ? 1 : 2);
  orientation = 1;  // from now on it runs with its wire
  constexpr int Steps = 5;
  QORMassProperties1D lengths(curve);
  double step = lengths.GetLengthFromParams(start, end) / Steps * (end < start ? -1 : 1);
  Samples samples;
  for (int i = 0; i <= Steps; ++i)
    samples.push_back(SampleAt(edge, i < Steps ? lengths.GetParamFromLength(i * step, start) : end));

  QOREdge_var last = previous;
  for (auto& run : SplitByFace(edge, samples)) {
    QORMathSetOfPointsNDTwoTangents points(2);
    for (auto& sample : run) points.points.push_back({sample.at.u, sample.at.v});
    last = ConvertGeomToTopo(points, last, run[0].face);
    wire->addCell(last, orientation);
    made.Append(last);
    edgeState = Bent;  // beyond a border the support may go on at an angle
  }
  return made.Size() ? last : QOREdge_var();
}

// The projected body of method 1 has its curves on the support already; by method 0 each point is carried there.
QORRevolMappingOperator::Sample QORRevolMappingOperator::SampleAt(const QOREdge_var& edge, double parameter) {
  if (method == 1) {
    for (QORFace_var face : shell->cells(2))
      if (QORPCurve_var image = edge->curve()->nextPCurve(face->geometry(), nullptr)) {
        double middle = (edge->parameter(1) + edge->parameter(2)) / 2;
        return {FaceWith(face->geometry(), image->pointUV(middle)), image->pointUV(parameter), parameter};
      }
    return {nullptr, {}, parameter};
  }
  const QORMathPoint local = QORMathTransformation(*planeAxis, QORMathOIJK) * edge->curve()->point(parameter);
  Sample sample{referenceFace, ReferenceParameter(), parameter};
  signs[Round] = signs[Along] = 1;
  if (!Walk(sample, Round, local.GetX()) || !Walk(sample, Along, local.GetY())) sample.face = nullptr;
  return sample;
}

// Lengths are laid off along the curve of the surface on which one parameter stays the same. What is left at the border
// of a face goes on with the next one. Answers false when there is none.
bool QORRevolMappingOperator::Walk(Sample& place, Direction direction, double length) {
  constexpr int MostFaces = 25;
  for (int i = 0; i < MostFaces; ++i) {
    QORSurface_var surface = place.face->geometry();
    bool isRound = surface->isA(qor::RunsRoundAxis), runsU = isRound == (direction == Round);
    double& running = runsU ? place.at.u : place.at.v;
    QORSurLimits limits = place.face->limits();
    double low = runsU ? limits.low.u : limits.low.v, high = runsU ? limits.high.u : limits.high.v;
    bool isEndless = isRound && runsU && high - low > QOR2PI - QORSqrtEpsg;

    QORCurve_var line = surface->iso(runsU ? 1 : 2, runsU ? place.at.v : place.at.u);
    QORMassProperties1D lengths(line);
    double along = length * signs[direction], border = along < 0 ? low : high;
    double room = isEndless ? std::abs(length) : lengths.GetLengthFromParams(running, border);
    bool isReached = std::abs(length) <= room;
    running = isReached ? lengths.GetParamFromLength(along, running) : border;
    line->remove();
    if (isReached) return true;
    length -= length < 0 ? -room : room;
    if (!GetCurrentFaceOnRevol(surface->point(place.at), place.face, place.at)) return false;
  }
  return false;
}

// Goes over to the face beyond the border at this point. Answers 0 where the support ends.
int QORRevolMappingOperator::GetCurrentFaceOnRevol(const QORMathPoint& point, QORFace_var& face,
                                                   QORSurParam& parameter) {
  QORCartesianPoint_var here = factory->createPoint(point);
  QOREdge_var border;
  double nearest = 0;
  for (auto& edge : QORTopTools::GetAllEdges(face)) {
    double distance = QORDistanceMin(here, edge).distance();
    if (border && distance >= nearest) continue;
    border = edge;
    nearest = distance;
  }
  here->remove();
  if (!border) return 0;
  for (auto& next : QORTopTools::GetBnddFacesOnShell(border, shell)) {
    if (next == face) continue;
    QORSurface_var from = face->geometry(), to = next->geometry();
    QORMathVector before[2], after[2];
    OrderedDerivatives(from, parameter, before[Round], before[Along]);
    to->invert(point, parameter);
    TurnInto(next, parameter);
    OrderedDerivatives(to, parameter, after[Round], after[Along]);
    for (int direction : {Round, Along})
      if (before[direction] * after[direction] < 0) signs[direction] = -signs[direction];
    face = next;
    return 1;
  }
  return 0;
}

// Between two samples on different faces: the last place on the one and the first on the other.
void QORRevolMappingOperator::FollowToBorder(const QOREdge_var& edge, const Sample& from, const Sample& to,
                                             Samples& all) {
  if (from.face == to.face) return;
  constexpr double Close = 1e-7;
  QORCurve_var curve = edge->curve();
  if (curve->point(from.parameter).DistanceTo(curve->point(to.parameter)) < Close) {
    all.push_back(from);
    all.push_back(to);
    return;
  }
  Sample middle = SampleAt(edge, (from.parameter + to.parameter) / 2);
  FollowToBorder(edge, from, middle, all);
  FollowToBorder(edge, middle, to, all);
}

// One run for each face that the curve crosses, of three samples at least: less would not show how it bends.
std::vector<QORRevolMappingOperator::Samples> QORRevolMappingOperator::SplitByFace(const QOREdge_var& edge,
                                                                                   const Samples& samples) {
  Samples all{samples[0]};
  for (std::size_t i = 1; i < samples.size(); ++i) {
    FollowToBorder(edge, samples[i - 1], samples[i], all);
    all.push_back(samples[i]);
  }
  // Angles go on where the surface begins to count them anew.
  for (std::size_t i = 1; i < all.size(); ++i)
    if (all[i].face && all[i].face == all[i - 1].face && all[i].face->geometry()->isA(qor::RunsRoundAxis))
      all[i].at.u -= QOR2PI * std::round((all[i].at.u - all[i - 1].at.u) / QOR2PI);

  std::vector<Samples> runs;
  QORCurve_var curve = edge->curve();
  auto isNear = [&](const Sample& one, const Sample& other) {
    return curve->point(one.parameter).DistanceTo(curve->point(other.parameter)) < factory->resolution();
  };
  for (std::size_t from = 0, to; from < all.size(); from = to) {
    Samples run{all[from]};
    for (to = from + 1; to < all.size() && all[to].face == all[from].face; ++to) {
      if (isNear(run.back(), all[to]) && run.size() > 1) run.pop_back();  // the border counts, not what lies beside it
      run.push_back(all[to]);
    }
    if (run.size() > 2 && isNear(run[0], run[1])) run.erase(run.begin() + 1);
    bool isEmpty = run.size() < 2 || (run.size() == 2 && isNear(run[0], run[1]));
    if (!all[from].face || isEmpty) continue;
    if (run.size() == 2) run.insert(run.begin() + 1, SampleAt(edge, (run[0].parameter + run[1].parameter) / 2));
    runs.push_back(run);
  }
  return runs;
}

// Where the circle through three points leaves the first of them towards the second.
static QORMathVector2D TangentOfCircle(const QORMathPoint2D& first, const QORMathPoint2D& second,
                                       const QORMathPoint2D& third) {
  QORMathVector2D chord = third - first, next = second - first;
  double bend = chord.GetX() * next.GetY() - chord.GetY() * next.GetX();
  if (std::abs(bend) <= 1e-9 * chord.Norm() * next.Norm()) return next;
  QORMathVector2D radius = first - QORMathCircleArc2D(first, second, third).GetCenter();
  QORMathVector2D tangent(-radius.GetY(), radius.GetX());
  return tangent * next < 0 ? -tangent : tangent;
}

// The coordinates of a vector on the surface in terms of its two derivatives.
static QORMathVector2D InBasis(const QORMathVector& vector, const QORMathVector& u, const QORMathVector& v) {
  double uu = u * u, uv = u * v, vv = v * v, determinant = uu * vv - uv * uv;
  double a = vector * u, b = vector * v;
  return {(a * vv - b * uv) / determinant, (b * uu - a * uv) / determinant};
}

QOREdge_var QORRevolMappingOperator::ConvertGeomToTopo(const QORMathSetOfPointsNDTwoTangents& given,
                                                       const QOREdge_var& previous, const QORFace_var& face) {
  QORMathSetOfPointsNDTwoTangents points = given;
  QORSurface_var surface = face->geometry();
  // Circles are round only where both parameters are lengths.
  auto tangentAt = [&](std::size_t end, std::size_t next, std::size_t third) {
    auto& all = points.points;
    QORMathVector u, v;
    surface->derivatives({all[end][0], all[end][1]}, u, v);
    auto inLengths = [&](std::size_t i) { return QORMathPoint2D(all[i][0] * u.Norm(), all[i][1] * v.Norm()); };
    QORMathVector2D tangent = TangentOfCircle(inLengths(end), inLengths(next), inLengths(third));
    return std::vector{tangent.GetX() / u.Norm(), tangent.GetY() / v.Norm()};
  };
  std::size_t last = points.points.size() - 1;
  points.firstTangent = tangentAt(0, 1, 2);
  points.lastTangent = tangentAt(last, last - 1, last - 2);
  for (double& coordinate : points.lastTangent) coordinate = -coordinate;
  QORMathVector u, v;
  if (previous && edgeState == Tangent) {
    surface->derivatives({points.points[0][0], points.points[0][1]}, u, v);
    QORMathVector2D tangent = InBasis(mappedTangent, u, v);
    points.firstTangent = {tangent.GetX(), tangent.GetY()};
  }

  QORPSpline_var spline = factory->createPSpline(surface, points);
  QOREdge_var edge = factory->createEdge(QORPCurve_var(spline));
  spline->remove();
  if (!previous) {
    firstVertex = edge->vertex(1);
  } else {
    if (GapBetween(lastVertex, edge->vertex(1)) > factory->resolution()) RaiseMapping();
    QORTopologicalOperator::MergeVertices(lastVertex, edge->vertex(1));
  }
  if (journal) {
    QORZRKJournalInfo start(1);
    journal->Report(JournalCreation, {edge, face}, {edge->vertex(1)}, &start);
  }
  lastVertex = edge->vertex(2);
  currentFace = face;
  QORCrvEvalLocal end;
  edge->curve()->evaluate(EvalFirstDerivative, edge->parameter(2), end);
  mappedTangent = end.firstDerivative;
  return edge;
}
