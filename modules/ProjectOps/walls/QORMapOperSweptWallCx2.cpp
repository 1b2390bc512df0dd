// A wall is what a profile draws along its guide. Beside it stands a flat wall of the same length, which touches it
// where the profile stands, along the tangent of the guide.
//
// Run works on two sides after each other, each with a profile and a guide of its own:
//   1. Profile and guide become one smooth edge each (Smoothen), so that the sweep has one face for each wall.
//   2. From where the profile touches the guide (FindContact), the flat wall leads along the tangent (FindFlatWay).
//   3. The guide goes on along this way (GoOn), and the profile is swept along both.
//   4. Of the faces the first side gives the wall, the second one the flat wall (KeepSkins).
// The second side also sweeps its profile along the flat way alone (SweepFlat): that is the developed wall, the result.
//
// Both walls have the same parameters, so MapOntoWall has little to do: what a body has in common with one wall, or
// what it leaves when it is laid on it, are edges with curves in the parameters of that wall (CutByWall, LayOnWall).
// The same curves on the other wall are the image (Carry).
#include "ProjectOps/walls/QORMapOperSweptWallCx2.h"

#include <source_location>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation1D.h"
#include "geometry/QORCrvEvalLocal.h"
#include "geometry/QORDistanceMinTopo.h"
#include "geometry/QORDomain.h"
#include "geometry/QORFace.h"
#include "geometry/QORLine.h"
#include "geometry/QORMassProperties1D.h"
#include "geometry/QORMathSetOfPointsNDTwoTangents.h"
#include "geometry/QORPlane.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/QORVertex.h"
#include "geometry/curve_sampling.h"
#include "geometry/errors.h"
#include "geometry/hybrid_operators.h"
#include "geometry/operators/QORGeoToTopOperator.h"

[[noreturn]] static void RaiseInputError(std::source_location at = std::source_location::current()) {
  (new QORInputError(1))->Throw("QORMapOperSweptWallCx2", int(at.line()), 0);
  __builtin_unreachable();
}

QORMapOperSweptWall* CreateQORMapOperSweptWall(const QORGeoFactory_var& factory, const QORBody_var& profile1,
                                               const QORBody_var& profile2, const QORBody_var& guides, int option,
                                               const QORMathDirection& direction1, const QORMathDirection& direction2,
                                               double value, QORZRKJournalList* journal) {
  if (!factory) return nullptr;
  return new QORMapOperSweptWallCx2(factory, profile1, profile2, guides, option, direction1, direction2, value,
                                    journal);
}

QORMapOperSweptWall* CreateQORMapOperSweptWall(const QORGeoFactory_var& factory, int option,
                                               QORZRKJournalList* journal) {
  return factory ? new QORMapOperSweptWallCx2(factory, option, journal) : nullptr;
}

void Remove(QORMapOperSweptWall*& mapping) {
  delete static_cast<QORMapOperSweptWallCx2*>(mapping);
  mapping = nullptr;
}

// A new body on the cells of one domain; empty when there is no such domain.
static QORBody_var DomainOf(const QORGeoFactory_var& factory, const QORBody_var& body, int position) {
  QORDomain_var domain = body ? body->domain(position) : QORDomain_var();
  if (!domain) return {};
  QORDomain_var copy = factory->createDomain(domain->GetHighDimension());
  for (int i = 1; i <= domain->cellCount(); ++i) {
    int orientation = 1;
    QORCell_var cell = domain->cell(i, &orientation);
    copy->addCell(cell, orientation);
  }
  QORBody_var made = factory->createBody();
  made->addDomain(copy);
  made->complete();
  return made;
}

static bool IsOneWire(const QORBody_var& body) {
  return body && body->GetNbDomains() == 1 && body->domain(1)->GetHighDimension() == 1;
}

static void Replace(QORBody_var& working, const QORBody_var& by) {
  if (working) working->remove();
  working = by;
}

QORMapOperSweptWallCx2::QORMapOperSweptWallCx2(const QORGeoFactory_var& factory, int option, QORZRKJournalList* journal)
    : m_Factory(factory), m_Option(option), m_Journal(journal) {
  if (journal) return;
  ownJournal = std::make_unique<QORZRKJournalList>();
  m_Journal = ownJournal.get();
}

QORMapOperSweptWallCx2::QORMapOperSweptWallCx2(const QORGeoFactory_var& factory, const QORBody_var& profile1,
                                               const QORBody_var& profile2, const QORBody_var& guides, int option,
                                               const QORMathDirection& direction1, const QORMathDirection& direction2,
                                               double value, QORZRKJournalList* journal)
    : QORMapOperSweptWallCx2(factory, option, journal) {
  m_Profile1 = profile1;
  m_Profile2 = profile2;
  m_Guide1 = DomainOf(factory, guides, 1);
  m_Guide2 = DomainOf(factory, guides, 2);
  m_Direction1 = direction1;
  m_Direction2 = direction2;
  m_Value = value;
  m_SweepJournal2 = new QORZRKJournalList;
  m_SweepJournal1 = new QORZRKJournalList;
}

QORMapOperSweptWallCx2::~QORMapOperSweptWallCx2() {
  if (areJournalsTaken) return;
  delete m_SweepJournal1;
  delete m_SweepJournal2;
}

QORBody* QORMapOperSweptWallCx2::GetResult() { return m_Result.Get(); }

void QORMapOperSweptWallCx2::GetWallSkins(QORBody_var& other, QORBody_var& parallel) {
  other = m_SkinOther;
  parallel = m_SkinParallel;
}

void QORMapOperSweptWallCx2::GetSweepJournals(QORZRKJournalList*& first, QORZRKJournalList*& second) {
  first = m_SweepJournal1;
  second = m_SweepJournal2;
  areJournalsTaken = true;
}

double QORMapOperSweptWallCx2::GuideLength() const {
  if (!IsOneWire(m_Guide1) || !IsOneWire(m_Guide2)) RaiseInputError();
  double length = 0;
  for (QOREdge_var edge : m_Guide1->cells(1))
    length += QORMassProperties1D(edge->curve()).GetLengthFromParams(edge->parameter(1), edge->parameter(2));
  return length;
}

QORMapOperSweptWallCx2::SmoothWire QORMapOperSweptWallCx2::Smoothen(const QORBody_var& body,
                                                                    Direction direction) const {
  QORDomain_var wire = body->domain(1);
  std::vector<qor::CurveSample> all;
  int orientation = 1;
  for (int i = 1; i <= wire->cellCount(); ++i) {
    QOREdge_var edge = wire->cell(i, &orientation);
    orientation *= edge->orientationOnCurve();
    QORCrvLimits range(edge->parameter(1), edge->parameter(2));
    double width = range.high - range.low;
    auto samples = qor::SampleCurve(edge->curve(), range, {1e-4, 0.002 * width, 0.01 * width});
    if (orientation < 0) std::reverse(samples.begin(), samples.end());
    all.insert(all.end(), samples.begin() + !all.empty(), samples.end());
  }
  QORMathPoint start = all.front().point;

  QORMathSetOfPointsNDTwoTangents points(3);
  for (auto& sample : all) points.points.push_back({sample.point.GetX(), sample.point.GetY(), sample.point.GetZ()});
  if (start.DistanceTo(all.back().point) < m_Factory->resolution()) {
    QORMathVector tangent = all.front().derivative;
    if (tangent * (all[1].point - start) < 0) tangent = -tangent;
    points.firstTangent = points.lastTangent = {tangent.GetX(), tangent.GetY(), tangent.GetZ()};
  }
  QORCurve_var spline = m_Factory->createSpline(points);
  QORCrvLimits limits = spline->limits();
  QORBody_var made = QORWireOperator(m_Factory, spline, limits, direction == OfLastEdge ? orientation : 1).GetResult();
  spline->remove();
  return {made, limits, start};
}

QORMapOperSweptWallCx2::Contact QORMapOperSweptWallCx2::FindContact(const QORBody_var& profile,
                                                                    const QORBody_var& guide) const {
  std::unique_ptr<QORDistanceMinTopo> way(CreateDistanceMinTopo(m_Factory, profile, guide));
  QORCell_var onProfile = way->cell(1), onGuide = way->cell(2);
  QORGeometry_var reached = onProfile->geometry();
  if (onGuide->GetDimension() == 0) {
    reached = onGuide->geometry();
    auto edges = onGuide->bounded(guide);
    onGuide = edges.Size() ? edges[1].cell : QORCell_var();
  }
  QOREdge_var edge = onGuide;
  if (!edge) return {};
  QORDistanceMin search(reached, edge->curve());
  return {edge, search.curveParameter(2), search.point(2)};
}

void QORMapOperSweptWallCx2::Run() {
  qor::JournalPause pause;
  double length = GuideLength();
  m_SkinOther = m_SkinParallel = nullptr;  // those of an earlier run are complete
  for (int side : {1, 2})
    if (!RunSide(side, length)) break;
  for (auto* skin : {&m_SkinOther, &m_SkinParallel})
    if (*skin) (*skin)->complete();
}

// Answers false when there is nothing to build the side from.
bool QORMapOperSweptWallCx2::RunSide(int side, double length) {
  const QORBody_var &profile = side == 1 ? m_Profile1 : m_Profile2, &guide = side == 1 ? m_Guide1 : m_Guide2;
  if (!IsOneWire(profile)) return false;
  m_ProfileWire = Smoothen(profile, OfLastEdge).body;  // the journal of its sweep keeps the former one
  SmoothWire smoothGuide = Smoothen(guide, FromStart);
  Replace(m_GuideWire, smoothGuide.body);
  Contact contact = FindContact(profile, guide);
  if (!contact.edge) return false;

  FlatWay way = FindFlatWay(contact, side == 1 ? m_Direction1 : m_Direction2, length);
  QORLine_var line = m_Factory->createLine(way.start, way.end);
  m_Journal->Report(JournalCreation, {}, {line});
  if (side == 2) SweepFlat(line, guide->domain(1)->orientationOf(contact.edge) * way.orientation);
  Continuation continuation = GoOn(smoothGuide, way);
  Replace(m_GuideWire, continuation.wire);
  auto* journal = side == 1 ? m_SweepJournal1 : m_SweepJournal2;
  QORBody_var sweep = qor::ResultOf(CreateFrFTopologicalSweep(m_Factory, m_ProfileWire, m_GuideWire, journal));
  journal->keep(m_ProfileWire);
  KeepSkins(side, sweep, way.along, continuation.isGuideAlone);
  return true;
}

QORMapOperSweptWallCx2::FlatWay QORMapOperSweptWallCx2::FindFlatWay(const Contact& contact,
                                                                    const QORMathVector& direction, double length) {
  QORCurve_var curve = contact.edge->curve();
  QORCrvEvalLocal local;
  curve->evaluate(EvalFirstDerivative, contact.parameter, local);
  QORCrvLimits range = curve->limits();
  int sign = contact.parameter >= (range.low + range.high) / 2 ? -1 : 1;
  int onCurve = contact.edge->orientationOnCurve();
  const QORMathVector tangent = local.firstDerivative * sign;
  const QORMathVector across = QORMathDirection(tangent ^ direction);
  const QORMathDirection along = QORMathVector(QORMathDirection(direction ^ across)) * onCurve;
  return {contact.point, contact.point + along * length, along, onCurve * sign};
}

void QORMapOperSweptWallCx2::SweepFlat(const QORLine_var& line, int orientation) {
  Replace(m_LineWire, QORWireOperator(m_Factory, line, line->limits(), orientation, nullptr, 1, m_Journal).GetResult());
  m_Result = qor::ResultOf(CreateFrFTopologicalSweep(m_Factory, m_Profile2, m_LineWire, m_Journal));
  m_Journal->Report(JournalCreation, {m_Profile2, m_LineWire}, {m_Result});
}

// The line gets the parameters of the guide, so that places on the flat wall are those on the other. Where the two do
// not follow each other the guide stays alone.
QORMapOperSweptWallCx2::Continuation QORMapOperSweptWallCx2::GoOn(const SmoothWire& guide, const FlatWay& way) const {
  bool startsHere = guide.start.DistanceTo(way.start) <= QORSqrtEpsg;
  QORMathSetOfPointsNDTwoTangents points(3);
  for (auto& point : {startsHere ? way.start : way.end, startsHere ? way.end : way.start})
    points.points.push_back({point.GetX(), point.GetY(), point.GetZ()});
  QORCurve_var line = m_Factory->createSpline(points, guide.limits);
  QORBody_var wire = QORWireOperator(m_Factory, line).GetResult();
  QORBody_var joined = qor::ResultOf(CreateHybWireAssembly(m_Factory, {guide.body, wire}));
  wire->remove();
  line->remove();
  bool isGuideAlone = joined->GetNbDomains() > 1;
  if (isGuideAlone) Replace(joined, DomainOf(m_Factory, joined, 1));
  return {joined, isGuideAlone};
}

static bool IsParallel(const QORSurface_var& surface, const QORMathVector& direction) {
  for (int i = 0; i <= 9; ++i)
    if (std::abs(surface->normal({i / 9., i / 9., surface->limits()}) * direction) > QORSqrtEpsg) return false;
  return true;
}

// The first side gives the wall itself, the second one the flat wall. A guide that stayed alone may be straight.
void QORMapOperSweptWallCx2::KeepSkins(int side, const QORBody_var& sweep, const QORMathDirection& along,
                                       bool isGuideAlone) {
  int others = 0;
  for (auto& face : sweep->cells(2)) {
    QORSurface_var surface = face->geometry();
    bool isParallel = IsParallel(surface, along);
    bool isWall = side == 1 ? !isParallel || isGuideAlone : !isParallel && others++ > 0;
    if (!isWall && !(side == 2 && isParallel)) continue;
    QORBody_var& skin = isWall ? m_SkinOther : m_SkinParallel;
    skin = QORSkinOperator(m_Factory, surface, skin, 0).GetResult();
  }
}

// The carrying surfaces of a wall: those of the first face in its first two domains.
static QORListValQORSurface_var SurfacesOf(const QORBody_var& wall) {
  QORListValQORSurface_var surfaces;
  for (int i = 1; i == 1 || (i == 2 && wall->GetNbDomains() > 1); ++i) {
    QORDomain_var domain = wall ? wall->domain(i) : QORDomain_var();
    QORFace_var face = domain ? domain->cell(1) : QORCell_var();
    if (!face) RaiseInputError();
    surfaces.Append(face->geometry());
  }
  return surfaces;
}

// What is made on the way to the result counts as the same thing in another place.
static void RetypeCreations(QORZRKJournalList& journal) {
  for (auto& item : journal.items)
    if (item.type == JournalCreation) item.type = JournalModification;
}

QORBody* QORMapOperSweptWallCx2::MapOntoWall(QORBody_var body, QORBody_var fromWall, QORBody_var toWall, QORBody_var,
                                             int mode) {
  qor::JournalPause pause;
  if (mode == Backward) std::swap(fromWall, toWall);
  QORListValQORSurface_var from = SurfacesOf(fromWall), to = SurfacesOf(toWall);
  int isValid = 0, dimension = body ? body->dimension(&isValid) : 0;
  if (!isValid || dimension == 0) RaiseInputError();

  QORBody_var onWall = dimension == 3 ? CutByWall(body, fromWall) : LayOnWall(body, fromWall);
  if (!onWall) RaiseInputError();  // it does not reach the wall
  m_Journal->keep(onWall);
  QORBody_var result = Carry(onWall, from, to);
  if (mode == Fill) {
    m_Journal->keep(result);
    result = FillInPlane(result, to[1]);
  }
  return result.Get();
}

QORBody_var QORMapOperSweptWallCx2::CutByWall(const QORBody_var& body, const QORBody_var& wall) {
  QORZRKJournalList journal;
  QORBody_var cut = qor::ResultOf(CreateHybIntersect(m_Factory, wall, body, &journal));
  if (!cut) return {};
  journal.forget(wall->cells(-1));
  RetypeCreations(journal);
  QORListValQORGeometry_var gone;
  for (auto& face : body->cells(2))
    if (std::none_of(journal.items.begin(), journal.items.end(), [&](auto& item) { return item.before.Locate(face); }))
      gone.Append(face);
  if (gone.Size()) journal.ReportDeletion(gone);
  m_Journal->InsertJournal(&journal);
  return cut;
}

// Faces are laid down by their borders.
QORBody_var QORMapOperSweptWallCx2::LayOnWall(const QORBody_var& body, const QORBody_var& wall) {
  QORBody_var wires = body;
  bool isBordered = body->dimension() == 2;
  if (isBordered) {
    QORListValQORBody_var edges;
    for (auto& edge : body->cells(1)) {
      QORListPtrQORCell one;
      one.Append(edge);
      QORBody_var wire;
      QORTopBodyTools::BuildBody(m_Factory, one, {}, wire);
      edges.Append(wire);
    }
    wires = qor::ResultOf(CreateHybWireAssembly(m_Factory, edges));
    for (auto& edge : edges) edge->remove();
  }
  QORZRKJournalList journal;
  QORBody_var laid = QORLayDownOperator(m_Factory, wires, wall, &journal).GetResult();
  if (isBordered) wires->remove();
  RetypeCreations(journal);
  m_Journal->InsertJournal(&journal);
  return laid;
}

// Each edge goes over with its curve in the parameters of the wall.
QORBody_var QORMapOperSweptWallCx2::Carry(const QORBody_var& wires, const QORListValQORSurface_var& from,
                                          const QORListValQORSurface_var& to) {
  constexpr double Same[] = {1, 0, 0, 1, 0, 0};
  QORListValQORBody_var carried;
  for (int i = 1; i <= wires->GetNbDomains(); ++i) {
    QORDomain_var wire = wires->domain(i);
    QORListValQORPCurve_var curves;
    QORListVal<QORCrvLimits> limits;
    QORRawCollint orientations;
    for (int j = 1; j <= wire->cellCount(); ++j) {
      int orientation = 1;
      QOREdge_var edge = wire->cell(j, &orientation);
      int place = 1;
      QORPCurve_var curve = edge->curve()->nextPCurve(from[1], nullptr);
      if (!curve && from.Size() > 1) curve = edge->curve()->nextPCurve(from[place = 2], nullptr);
      if (!curve || place > to.Size()) RaiseInputError();
      QORMathTransformation1D map;
      QORPCurve_var image = curve->transfer(to[place], Same, map);
      m_Journal->Report(JournalModification, {edge}, {image});
      curves.Append(image);
      limits.Append({map.Apply(edge->parameter(1)), map.Apply(edge->parameter(2))});
      orientations.Append(orientation * edge->orientationOnCurve());
    }
    QORZRKJournalList journal;
    carried.Append(QORWireOperator(m_Factory, curves, limits, orientations, nullptr, 1, &journal).GetResult());
    RetypeCreations(journal);
    m_Journal->InsertJournal(&journal);
  }
  QORBody_var all = qor::ResultOf(CreateHybWireAssembly(m_Factory, carried, m_Journal));
  for (auto& wire : carried) m_Journal->keep(wire);
  return all;
}

QORBody_var QORMapOperSweptWallCx2::FillInPlane(const QORBody_var& wires, const QORSurface_var& wall) {
  QORSurLimits limits = wall->limits();
  QORMathPlane through(wall->point({0.5, 0.5, limits}), wall->point({0.5, 1, limits}), wall->point({1, 0.5, limits}));
  QORPlane_var plane = m_Factory->createPlane(through);
  QORBody_var skin = QORSkinOperator(m_Factory, plane).GetResult();
  QORZRKJournalList journal;
  QORBody_var flat = qor::ResultOf(CreateHybProject(m_Factory, wires, skin, nullptr, &journal));
  journal.forget(skin->cells(-1));
  skin->remove();
  QORBody_var face = qor::ResultOf(CreateShellFromClosedWire(m_Factory, flat, &journal));
  RetypeCreations(journal);
  m_Journal->InsertJournal(&journal);
  m_Journal->keep(flat);
  return face;
}
