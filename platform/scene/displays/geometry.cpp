// The display of all kernel objects: bodies with their faces, edges and vertices, free points, curves and planes. What
// is picked leads back to its cell.
#include <map>
#include <numbers>

#include "NumKit/QORMathPlane.h"
#include "commands/agents/QORSelectPathAgent.h"
#include "commands/history/turn.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORBodyMesh.h"
#include "geometry/QORCurve.h"
#include "geometry/QORGeoFactory.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DPlanarFaceGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/QORSurfacicRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/displays/QORRepPath.h"
#include "scene/render/giving_way.h"
#include "system/at_load.h"
#include "system/catalogs.h"

static constexpr double Sag = 0.2, Angle = std::numbers::pi / 12;  // of triangles
static constexpr double LineReach = 100, PlaneReach = 15;          // shown of what has no end

class QORGeometryVisu : public QORExtIVisu {
  QOR_CLASS(QORGeometryVisu, QORExtIVisu)
  QORRep* BuildRep() override;

  int BuildRepPath(QORPathElement& path, QORRepPath& reps) override { return AddTo(path, reps); }

  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override { return AddTo(path, reps); }

  int DecodeGraphic(QORRepPath& picked, QORPathElement& path) override;

 private:
  void Add(QORSurfacicRep&, QORGraphicPrimitive*, QORBaseUnknown* cell = nullptr,
           unsigned color = QORGraphicAttributeSet::White, int type = 0);
  void BuildBody(QORSurfacicRep&, const QORBody_var&);
  void BuildPlane(QORSurfacicRep&, const QORPlane_var&);
  static std::vector<QORMathPointf> Follow(const QORCurve_var&);
  int AddTo(QORPathElement& path, QORRepPath& reps);
  int ElementOf(QORBaseUnknown* cell) const;

  std::shared_ptr<const QORBodyMesh> mesh;  // kept for when the body is shown again
  std::vector<QORBaseUnknown_var> cells;    // by sub-element
  std::map<QORBaseUnknown*, int> elements;
};
QOR_REGISTER(QORGeometryVisu, DataExtension, "Visualization", "QORZRKBody", "QORZRKPoint", "QORZRKPointOnCurve",
             "QORZRKPointOnSurface", "QORZRKMacroPoint", "QORZRKCurve", "QORZRKEdgeCurve", "QORZRKPlane")
QOR_DISPLAYS(QORGeometryVisu, QORI3DGeoVisu)

void QORGeometryVisu::Add(QORSurfacicRep& all, QORGraphicPrimitive* primitive, QORBaseUnknown* cell, unsigned color,
                          int type) {
  QORGraphicAttributeSet set;
  set.SetColor(color);
  set.SetType(type);
  all.AddGP(primitive, set);
  primitive->Release();
  cells.push_back(cell ? cell->GetImpl() : nullptr);
  if (cell) elements[cell->GetImpl()] = int(cells.size());
}

template <class Point, class Wide>
static std::vector<Point> Narrow(const std::vector<Wide>& all) {
  return std::vector<Point>(all.begin(), all.end());
}

void QORGeometryVisu::BuildPlane(QORSurfacicRep& all, const QORPlane_var& plane) {
  QORMathPlane math = plane->GetMathPlane();
  std::vector<QORMathPointf> border;
  for (auto [u, v] : {std::pair(-1, -1), {1, -1}, {1, 1}, {-1, 1}, {-1, -1}})
    border.push_back(QORMathPointf(math.EvalPoint(u * PlaneReach, v * PlaneReach)));
  Add(all, new QOR3DPolylineGP(border), nullptr, QORGraphicAttributeSet::White, qor::GivingWayOnEdge);
}

// That of the one face of a body, when the face goes on to the end of the model: the body stands for the plane.
static QORPlane_var FindPlane(const QORBody_var& body) {
  QORCellTable faces = body->cells(2);
  QORGeoFactory_var factory = body->factory();
  if (faces.Size() != 1 || !factory) return nullptr;
  QORMathBox box = body->box();
  bool isEndless = box.GetStartPoint().DistanceTo(box.GetEndPoint()) >= 2 * factory->modelSize();
  return isEndless ? faces.Next()->geometry() : nullptr;
}

void QORGeometryVisu::BuildBody(QORSurfacicRep& all, const QORBody_var& body) {
  mesh = GetBodyMesh(body, Sag, Angle);
  if (!mesh->isWhole) qor::TellTogether([] { return QORMsgCatalog::BuildMessage("QORGeometryVisu", "EdgesAlone"); });
  for (auto& [cell, figure] : mesh->faces) {
    std::vector<int> corners;
    corners.reserve(3 * figure->triangles.size());
    for (auto& triangle : figure->triangles) corners.insert(corners.end(), triangle.begin(), triangle.end());
    Add(all,
        new QOR3DFaceGP(Narrow<QORMathPointf>(figure->points), Narrow<QORMathVectorf>(figure->normals),
                        std::move(corners)),
        cell);
  }
  // Edges are black beside faces; their ends are there to be picked, and only free points catch the eye.
  unsigned lineColor = mesh->faces.empty() ? unsigned(QORGraphicAttributeSet::White) : 0;
  for (auto& [cell, figure] : mesh->edges)
    Add(all, new QOR3DPolylineGP(Narrow<QORMathPointf>(figure->points)), cell, lineColor);
  for (auto& vertex : mesh->vertices)
    Add(all,
        new QOR3DMarkerGP(QORMathPointf(vertex.point), mesh->edges.empty() ? QOR3DMarkerGP::Cross : QOR3DMarkerGP::Dot),
        vertex.cell, lineColor);
}

std::vector<QORMathPointf> QORGeometryVisu::Follow(const QORCurve_var& curve) {
  QORCrvLimits range = curve->limits();
  bool straight = !!QORLine_var(curve);
  if (range.IsEmpty()) range = straight ? QORCrvLimits(-LineReach, LineReach) : QORCrvLimits(0, 2 * std::numbers::pi);
  int steps = straight ? 1 : 64;
  std::vector<QORMathPointf> points;
  for (int i = 0; i <= steps; ++i) {
    double parameter = range.low + (range.high - range.low) * i / steps;
    points.push_back(QORMathPointf(curve->point(parameter)));
  }
  return points;
}

QORRep* QORGeometryVisu::BuildRep() {
  cells.clear();
  elements.clear();
  QORBaseUnknown_var object(GetImpl());
  if (!object) return nullptr;
  auto held = qor::Take(new QORSurfacicRep);
  QORSurfacicRep& all = *held.operator->();
  if (QORBody_var body(object); body) {
    if (QORPlane_var plane = FindPlane(body))
      BuildPlane(all, plane);
    else
      BuildBody(all, body);
  } else if (QORPoint_var point(object); point) {
    Add(all, new QOR3DMarkerGP(QORMathPointf(point->GetPoint()), QOR3DMarkerGP::Cross));
  } else if (QORCurve_var curve(object); curve) {
    Add(all, new QOR3DPolylineGP(Follow(curve)));
  } else if (QORPlane_var plane(object); plane) {
    BuildPlane(all, plane);
  }
  if (!all.GetGPNumber()) return nullptr;
  all.AddRef();
  return &all;
}

int QORGeometryVisu::ElementOf(QORBaseUnknown* cell) const {
  auto found = cell ? elements.find(cell->GetImpl()) : elements.end();
  return found == elements.end() ? 0 : found->second;
}

// The path may end in a cell; without one it means the whole. A cell that is not here any more means nothing.
int QORGeometryVisu::AddTo(QORPathElement& path, QORRepPath& reps) {
  QORBaseUnknown* cell = path.GetFollowingElement();
  int element = ElementOf(cell);
  if (!cell || element) reps.AddRep(GiveRep(), element);
  return 0;
}

int QORGeometryVisu::DecodeGraphic(QORRepPath& picked, QORPathElement& path) {
  std::size_t element = std::size_t(picked.GetSubElement());
  QORBaseUnknown* cell = element >= 1 && element <= cells.size() ? (QORBaseUnknown*)cells[element - 1] : nullptr;
  path.AddChildElement(GetImpl());
  path.AddChildElement(cell);
  return 0;
}

// For agents that take points, lines and planes: what a picked cell lies on.
static QORBaseUnknown_var GeometryOf(QORBaseUnknown* picked) {
  QORCell_var cell(picked);
  return cell ? QORBaseUnknown_var(cell->geometry()) : nullptr;
}

QOR_AT_LOAD { QORSelectPathAgent::SetGeometryReader(GeometryOf); };
