#include "ProjectOps/cylinder/QORMapOperCylCx2.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "NumKit/QORMathBox.h"
#include "ProjectOps/traces/TracedMethod.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORDistanceMin.h"
#include "geometry/QORNonLinearTransfoSurface.h"
#include "geometry/QORPointOnSurface.h"
#include "geometry/errors.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "system/files.h"

using Traces = QORMapTracesTool;

// Bent geometry follows its map that closely.
static constexpr double mappedGap = 1e-5;

QORMapOperCylCx2::QORMapOperCylCx2(const QORGeoFactory_var& factory, const QORBody_var& body, int mode,
                                   const QORMathAxis& cylinder, const QORMathAxis& plane, double angle, double length,
                                   QORZRKJournalList* journal, QORListPtrQORFace* facesIn, QORListPtrQORFace* facesOut,
                                   QORListPtrQORFace* laidFaces, QORListPtrQORSurface* laidOn)
    : m_Factory(factory),
      m_Mode(mode),
      m_QORBodyIn(body),
      m_FaceFaceIn(facesIn),
      m_FaceFaceOut(facesOut),
      m_FaceSurfIn(laidFaces),
      m_FaceSurfOut(laidOn),
      m_DefinitionViewAxis(mode == Unfold ? cylinder : plane),
      m_PassiveViewAxis(mode == Unfold ? plane : cylinder),
      m_Angle(angle),
      m_SecondReal(length),
      m_Journal(journal),
      m_resolution(factory->resolution(0)) {
  TracedMethod traced("QORMapOperCylCx2::QORMapOperCylCx2");
  if (mode != Unfold && mode != Fold) qor::RaiseInput("A body is either folded or unfolded");
  if (!std::isnormal(angle) || !std::isnormal(length)) qor::RaiseInput("No angle or no length to unfold it to");
  Traces::QORMapCheckTopology("m_QORBodyIn", m_QORBodyIn);
  Traces::QORMapDumpTopology("m_QORBodyIn", m_QORBodyIn);
  auto trace = [](const char* name, auto* list) {
    if (list) Traces::QORMapTopoTrace(name, *list);
  };
  trace("m_FaceFaceIn", m_FaceFaceIn);
  trace("m_FaceFaceOut", m_FaceFaceOut);
  trace("m_FaceSurfIn", m_FaceSurfIn);
  trace("m_FaceSurfOut", m_FaceSurfOut);
  if (m_FaceSurfIn) Traces::QORMapTopoTrace("m_FaceSurfIn->Size()", m_FaceSurfIn->Size());
  if (m_FaceSurfOut) Traces::QORMapTopoTrace("m_FaceSurfOut->Size()", m_FaceSurfOut->Size());
  Traces::QORMapTransfoTrace("m_DefinitionViewAxis", m_DefinitionViewAxis);
  Traces::QORMapTransfoTrace("m_PassiveViewAxis", m_PassiveViewAxis);
  Traces::QORMapTransfoTrace("m_resolution", m_resolution);
}

QORMapOperCylCx2::~QORMapOperCylCx2() {
  TracedMethod traced("QORMapOperCylCx2::~QORMapOperCylCx2");
  disownGeometry();  // is left when it could not run to its end
}

QORBody* QORMapOperCylCx2::GetResult() {
  TracedMethod traced("QORMapOperCylCx2::GetResult");
  return m_QORBodyOut;
}

static QORUnicodeString FileOfResult() {
  QORString directory, path;
  QORGetTempDirectory(directory);
  QORMakePath(directory, "QORMapOperCyl.NZRK", path);
  return QORUnicodeString(path.CastToCharPtr());
}

void QORMapOperCylCx2::Run() {
  TracedMethod traced("QORMapOperCylCx2::Run");
  if (!m_QORBodyIn) qor::RaiseInput("No body to map");
  m_SourceSurfaces.RemoveAll();
  m_TargetSurfaces.RemoveAll();
  m_QORBodyOut = nullptr;
  Traces::QORMapCheckTopology("after relimit edges m_QORBodyIn", m_QORBodyIn);
  requireRoom();
  removeSomePoints();
  createTransformation();
  m_TransfoManager = std::make_unique<QORTransfoManager>(*m_NonLinearTransfo, m_Factory);
  if (m_Mode == Unfold) {
    computeCanonicAxies();
    ComputeTransfoCurvesForAccelerating();
  }
  replaceNonLinearTransfoSurface();
  m_TransfoManager->Add(m_QORBodyIn);
  Traces::QORMapStep(1, "run the transfomanager");
  m_TransfoManager->Run();
  m_QORBodyOut = m_TransfoManager->ReadImage(m_QORBodyIn);
  Traces::QORMapTopoTrace("m_QORBodyOut", m_QORBodyOut);
  Traces::QORMapCheckTopology("m_QORBodyOut", m_QORBodyOut);
  Traces::QORMapNZRKSaveBody(FileOfResult(), m_QORBodyOut);
  updateJournal();
  m_TransfoManager.reset();
  m_NonLinearTransfo.reset();
  disownGeometry();
}

void QORMapOperCylCx2::disownGeometry() {
  for (auto& geometry : m_Made) m_Factory->disown(geometry);
  m_Made.clear();
}

namespace {
struct Hull {
  std::vector<QORMathPoint> points;
  std::vector<std::array<int, 3>> triangles;
};

Hull BoxAround(const QORBody_var& body) {
  QORMathPoint low = body->box().GetStartPoint(), high = body->box().GetEndPoint();
  Hull hull;
  for (int i = 0; i < 8; ++i)
    hull.points.emplace_back(i & 1 ? high.GetX() : low.GetX(), i & 2 ? high.GetY() : low.GetY(),
                             i & 4 ? high.GetZ() : low.GetZ());
  for (int bit : {1, 2, 4}) {  // the two sides across each direction
    int a = bit == 1 ? 2 : 1, b = 7 - bit - a;
    for (int side : {0, bit}) {
      hull.triangles.push_back({side, side + a, side + b});
      hull.triangles.push_back({side + a, side + b, side + a + b});
    }
  }
  return hull;
}

Hull MeshOf(const QORBody_var& body) {
  constexpr double sag = 0.1, angle = 0.3;
  Hull hull;
  auto mesh = GetBodyMesh(body, sag, angle);
  if (!mesh->isWhole) return BoxAround(body);
  for (auto& [cell, figure] : mesh->faces) {
    int first = int(hull.points.size());
    hull.points.insert(hull.points.end(), figure->points.begin(), figure->points.end());
    for (auto& [a, b, c] : figure->triangles) hull.triangles.push_back({first + a, first + b, first + c});
  }
  return hull;
}

// A flat body must lie off the axis, and one longer than a turn would lie on itself.
bool CanBeFolded(const Hull& hull, double ratio, double resolution) {
  auto isLower = [](auto& a, auto& b) { return a.GetY() < b.GetY(); };
  auto [low, high] = std::minmax_element(hull.points.begin(), hull.points.end(), isLower);
  return (high->GetY() - low->GetY()) * std::abs(ratio) < QOR2PI &&
         std::all_of(hull.points.begin(), hull.points.end(), [&](auto& point) { return point.GetX() > resolution; });
}

// What reaches the axis has no image, and what crosses the highest angle would be torn.
bool CanBeUnfolded(const Hull& hull, double highestAngle, double resolution) {
  // Seen along the axis, with the first direction at that angle: nothing may touch its positive half.
  const double cosine = std::cos(highestAngle), sine = std::sin(highestAngle);
  std::vector<std::pair<double, double>> seen;
  for (auto& point : hull.points)
    seen.emplace_back(point.GetX() * cosine + point.GetY() * sine, point.GetY() * cosine - point.GetX() * sine);
  for (auto& corners : hull.triangles)
    for (int i = 0; i < 3; ++i) {
      auto [x, y] = seen[std::size_t(corners[i])];
      auto [nextX, nextY] = seen[std::size_t(corners[(i + 1) % 3])];
      bool touches = std::abs(y) < resolution && x > -resolution;
      if (touches || (y * nextY < 0 && x + (nextX - x) * y / (y - nextY) > -resolution)) return false;
    }
  return true;
}
}  // namespace

// Most bodies fit with the whole box around them; the others are looked at closely.
void QORMapOperCylCx2::requireRoom() const {
  const QORMathTransformation toView(m_DefinitionViewAxis, QORMathOIJK);
  for (auto* hullOf : {BoxAround, MeshOf}) {
    Hull hull = hullOf(m_QORBodyIn);
    for (auto& point : hull.points) point = toView * point;
    if (m_Mode == Fold ? CanBeFolded(hull, m_Angle / m_SecondReal, m_resolution)
                       : CanBeUnfolded(hull, m_AngularBound, m_resolution))
      return;
  }
  qor::RaiseInput("The body reaches the axis or goes too far round it");
}

// Points that lie on surfaces would tie the vertices of the image to surfaces of the source.
void QORMapOperCylCx2::removeSomePoints() {
  TracedMethod traced("QORMapOperCylCx2::removeSomePoints");
  QORCellTable vertices = m_QORBodyIn->cells(0);
  Traces::QORMapTopoTrace("ListVertecies.Size()", vertices.Size());
  for (QORVertex_var vertex : vertices) {
    Traces::QORMapStep(1, "new iteration");
    Traces::QORMapTopoTrace("McPt", vertex->geometry());
    QORPoint_var next;
    for (QORPoint_var point = vertex->nextPoint(nullptr); point; point = next) {
      next = vertex->nextPoint(point);
      if (!QORPointOnSurface_var(point)) continue;
      Traces::QORMapTopoDump("QORPointOnSurfaceType");
      m_Factory->remove(point, 0);
    }
  }
}

void QORMapOperCylCx2::createTransformation() {
  TracedMethod traced("QORMapOperCylCx2::createTransformation");
  Traces::QORMapStep(1, "Deal with the math transfo");
  QORMathTransformation toView(m_DefinitionViewAxis, QORMathOIJK);
  Traces::QORMapTransfoTrace("OIJKToDefinitionViewTransfo", toView);
  m_DefinitionViewToOIJKTransfo = toView.Inverse();
  m_PassiveViewToOIJKTransfo = QORMathTransformation(QORMathOIJK, m_PassiveViewAxis);
  Traces::QORMapTransfoTrace("m_PassiveViewToOIJKTransfo", m_PassiveViewToOIJKTransfo);
  if (m_Mode == Unfold) {
    double ratio = m_SecondReal / m_Angle;
    Traces::QORMapTopoTrace("Depliage ValC", int(ratio));
    m_NonLinearTransfo = QORMathCylindricDeformationFolded(ratio);
  } else {
    double ratio = m_Angle / m_SecondReal;
    Traces::QORMapTopoTrace("Pliage ValC", int(ratio));
    m_NonLinearTransfo = QORMathCylindricDeformationUnfolded(ratio);
  }
  m_NonLinearTransfo->ComposeRight(toView);
  m_NonLinearTransfo->ComposeLeft(m_PassiveViewToOIJKTransfo);
}

static void CollectBentSurfaces(const QORIZRKObject_var& object, QORListPtrQORGeometry& found) {
  for (QORGeometry_var child : object->children()) {
    if (!child) continue;
    if (QORNonLinearTransfoSurface_var(child)) found.Append(child);
    CollectBentSurfaces(child, found);
  }
}

void QORMapOperCylCx2::replaceNonLinearTransfoSurface() {
  TracedMethod traced("QORMapOperCylCx2::replaceNonLinearTransfoSurface");
  QORListPtrQORGeometry surfaces;
  CollectBentSurfaces(m_QORBodyIn, surfaces);
  Traces::QORMapTopoTrace("List.Size()", surfaces.Size());
  surfaces.RemoveDuplicates();
  Traces::QORMapTopoTrace("List.Size()", surfaces.Size());
  for (int i = 1; i <= surfaces.Size(); ++i) {
    Traces::QORMapTopoTrace("toto", i);
    QORNonLinearTransfoSurface_var source = surfaces[i];
    QORSurface_var target = source->baseSurface();
    Traces::QORMapTopoTrace("pSourceSurface", source);
    Traces::QORMapTopoTrace("pTargetSurface", target);
    QORMathTransformation2D parameters;
    double gap = 0;
    if (!CalculateTransfo2D(source, target, source->limits(), *m_NonLinearTransfo, parameters, &gap)) return;
    if (gap > mappedGap) continue;  // it was bent in another way
    m_TransfoManager->Add(source, target);
    m_TransfoManager->SetTransfoUV(source, parameters);
  }
}

bool QORMapOperCylCx2::CalculateTransfo2D(const QORSurface_var& source, const QORSurface_var& target,
                                          const QORSurLimits& limits,
                                          const QORMathNonLinearTransformation& transformation,
                                          QORMathTransformation2D& parameters, double* gap) const {
  TracedMethod traced("QORMapOperCylCx2::CalculateTransfo2D");
  double from[6], to[6];
  for (int i = 0; i < 5; ++i) {
    double a = 0.3 + 0.1 * i, b = 0.5 - 2 * (a - 0.5) * (a - 0.5);
    QORSurParam at(a, b, limits), image;
    QORMathPoint point = transformation.Eval(source->point(at), m_AngularBound);
    if (target->invertsPoints()) {
      if (!target->invert(point, image)) return false;
    } else {
      QORCartesianPoint_var sample = m_Factory->createPoint(point);
      std::unique_ptr<QORDistanceMin> nearest(CreateDistanceMin(m_Factory, sample, target, 1, 0));
      image = nearest->surfaceParameter(2);
      m_Factory->remove(sample);
    }
    double distance = target->point(image).SquareDistanceTo(point);
    double tolerance = 100 * (point.SquareDistanceTo(QORMathO) + 1) * QORSquareEpsg;
    if (distance > tolerance) {
      Traces::QORMapTopoDump("~~~~~~~~~~~~~~~~~~~~");
      Traces::QORMapTransfoTrace("Dist : ", distance * 1e13);
      Traces::QORMapTransfoTrace("Tol  : ", tolerance * 1e13);
      Traces::QORMapTopoDump("~~~~~~~~~~~~~~~~~~~~");
    }
    if (gap) *gap = std::max(*gap, std::sqrt(distance));
    if (i > 2) continue;
    // Three points make an affine map. An angle goes on where the surface begins anew.
    if (i && target->isA(qor::RunsRoundAxis)) image.u += QOR2PI * std::round((to[0] - image.u) / QOR2PI);
    from[2 * i] = at.u;
    from[2 * i + 1] = at.v;
    to[2 * i] = image.u;
    to[2 * i + 1] = image.v;
  }
  parameters = QORMathTransformation2D(from, to);
  return true;
}

void QORMapOperCylCx2::updateJournal() {
  TracedMethod traced("QORMapOperCylCx2::updateJournal");
  if (!m_Journal) return;
  QORCellTable faces = m_QORBodyIn->cells(2);
  Traces::QORMapTopoTrace("NbFaces", faces.Size());
  for (auto& face : faces) {
    QORZRKJournalInfo info(0);
    m_Journal->Report(JournalModification, {face}, {m_TransfoManager->ReadImage(face)}, &info);
  }
  Traces::QORMapDumpZRKJournal("m_Journal", m_Journal);
  Traces::QORMapCheckZRKJournal("m_Journal", m_Journal, m_QORBodyIn, m_QORBodyOut);
}
