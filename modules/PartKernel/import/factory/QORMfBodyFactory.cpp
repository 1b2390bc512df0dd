// Bodies for imports. Everything that they stand on is copied into the geometry of the part.
#include <memory>
#include <utility>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/import/factory/QORIMfBodyFactory.h"
#include "PartKernel/interfaces/QORICharacteristicAxis.h"
#include "PartKernel/interfaces/QORICharacteristicExtremity.h"
#include "geometry/QORBody.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "geometry/QORIBasicBodyFactory.h"
#include "geometry/QORINewDuplicate.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORTransfoManager.h"
#include "geometry/QORVertex.h"
#include "geometry/operators/QORGeoToTopOperator.h"

class QORMfBodyFactory : public qor::Answers<qor::Object, QORIMfBodyFactory> {
  QOR_CLASS(QORMfBodyFactory, QORBaseUnknown)
  QORBody_var CreateBodyFromSubElement(const QORIBRepAccess_var& element, const QORMathTransformation& move) override;
  QORBody_var CreateBodyFromGeometry(const QORINewDuplicate_var& geometry, const QORMathTransformation& move) override;
  QORBody_var CreateBodyFromCanonicalGeometry(const QORGeometry_var& geometry,
                                              const QORMathTransformation& move) override;

 private:
  QORGeoFactory_var Geometry() const { return QORIPrtContainer_var(GetImpl())->GetGeometryContainer(); }

  QORBody_var BuildCanonicalBody(const QORGeometry_var& geometry, const QORMathTransformation& move, bool mayReuse);
  QORBody_var CopyCells(const QORIBRepAccess_var& element, const QORMathTransformation& move);
};
QOR_REGISTER(QORMfBodyFactory, DataExtension, "RidadudovaZavuzaz", "QORPrtCont")
QOR_ANSWERS(QORMfBodyFactory, QORIMfBodyFactory)

static QORGeometry_var ImageOf(const QORGeometry_var& geometry, const QORMathTransformation& move,
                               const QORGeoFactory_var& factory, QORCloneManager::Type type) {
  QORTransfoManager copies(move, factory, type);
  copies.Add(geometry);
  for (const QORGeometry_var& below : geometry->geometries()) copies.Add(below);
  copies.Run();
  return copies.ReadImage(geometry);
}

// --- Bodies on a surface, a curve or a point ---

QORBody_var QORMfBodyFactory::BuildCanonicalBody(const QORGeometry_var& geometry, const QORMathTransformation& move,
                                                 bool mayReuse) {
  if (!geometry) return nullptr;
  QORGeoFactory_var factory = Geometry();
  QORGeometry_var own =
      ImageOf(geometry, move, factory, mayReuse ? QORCloneManager::NewWhenChanged : QORCloneManager::AlwaysNew);
  if (QORSurface_var surface = own) {
    QORBody_var skin = QORSkinOperator(factory, surface).GetResult();
    QORIBasicBodyFactory_var bodies = factory;
    return QORPlane_var(surface) ? bodies->createInfinitePlane(5, 11, skin, 0, 1, 0) : skin;
  }
  if (QORCurve_var curve = own) return QORWireOperator(factory, curve).GetResult();
  if (QORPoint_var point = own) return QORVertexOperator(factory, point).GetResult();
  return nullptr;
}

QORBody_var QORMfBodyFactory::CreateBodyFromCanonicalGeometry(const QORGeometry_var& geometry,
                                                              const QORMathTransformation& move) {
  return BuildCanonicalBody(geometry, move, false);
}

QORBody_var QORMfBodyFactory::CreateBodyFromGeometry(const QORINewDuplicate_var& geometry,
                                                     const QORMathTransformation& move) {
  QORGeoFactory_var factory = Geometry();
  std::unique_ptr<QORListValQORBaseUnknown_var> copies(geometry ? geometry->Duplicate(factory) : nullptr);
  if (!copies || !copies->Size()) return nullptr;
  QORGeometry_var copy = (*copies)[1];
  QORBody_var body = copy;
  if (!body && (QORPoint_var(copy) || QORLine_var(copy) || QORPlane_var(copy)))
    body = BuildCanonicalBody(copy, QORMathTransformation(), true);
  return body ? ImageOf(body, move, factory, QORCloneManager::NewWhenChanged) : QORGeometry_var();
}

// --- Bodies of picked cells ---

QORBody_var QORMfBodyFactory::CreateBodyFromSubElement(const QORIBRepAccess_var& element,
                                                       const QORMathTransformation& move) {
  if (!element) return nullptr;
  QORGeoFactory_var factory = Geometry();
  QORBody_var body;
  if (QORLine_var axis = element; axis && QORICharacteristicAxis_var(element))
    body = BuildCanonicalBody(factory->createLine(axis->GetOrigin(), axis->GetDirection()), move, false);
  else if (QORPoint_var end = element; end && QORICharacteristicExtremity_var(element))
    body = BuildCanonicalBody(factory->createPoint(end->GetPoint()), move, false);
  else if (end)
    body = BuildCanonicalBody(end, move, false);
  else
    body = CopyCells(element, move);
  if (!body) return nullptr;
  body->complete();
  body->freeze(0, "");
  return body;
}

// The face lies as in its body. Between two volumes it has two orientations there, and so none.
static int OrientationOfFace(const QORFace_var& face, const QORBody_var& body) {
  QORListVal<QORBoundedCell> volumes = face->bounded(body);
  if (volumes.Size()) return volumes.Size() > 1 || volumes[1].side == QORBoundedCell::BothSides ? 1 : -volumes[1].side;
  for (int i = 1; i <= body->GetNbDomains(); ++i)
    if (QORDomain_var domain = body->domain(i); domain->contains(face)) return domain->orientationOf(face);
  return 1;
}

// Edges run in one direction, as far as they follow each other. The second one decides how the first one runs. One that
// touches nothing keeps its own direction.
static std::vector<int> ChainEdges(const std::vector<QOREdge_var>& edges) {
  std::vector<int> orientations(edges.size(), 1);
  QORVertex_var end;
  for (std::size_t i = 1; i < edges.size(); ++i) {
    QORVertex_var from = edges[i]->vertex(1), to = edges[i]->vertex(2);
    if (!end) {
      QORVertex_var firstStart = edges[0]->vertex(1), firstEnd = edges[0]->vertex(2);
      bool meetsEnd = from == firstEnd || to == firstEnd, meetsStart = from == firstStart || to == firstStart;
      if (!meetsEnd && !meetsStart) continue;
      orientations[0] = from == firstEnd || (to == firstEnd && from != firstStart) ? 1 : -1;
      end = orientations[0] > 0 ? firstEnd : firstStart;
    }
    if (!(from == end) && to == end) orientations[i] = -1;
    end = orientations[i] > 0 ? to : from;
  }
  return orientations;
}

// A selection can stand for several cells: an edge that a later shape cut in two.
QORBody_var QORMfBodyFactory::CopyCells(const QORIBRepAccess_var& element, const QORMathTransformation& move) {
  QORGeoFactory_var factory = Geometry();
  QORBody_var master = element->GetBody(), body = factory->createBody();
  QORListValQORCell_var cells, ordered;
  for (const QORCell_var cell : element->ResolveCells())
    if (cell) cells.Append(cell);
  if (!master || !cells.Size()) return body;
  QORRawCollint ends;
  master->regroup(cells, ordered, ends);

  QORTransfoManager copies(move, factory, QORCloneManager::AlwaysNew);
  for (const QORCell_var& cell : ordered) copies.Add(cell);
  copies.Run();
  int position = 1;
  for (int last : ends) {
    QORDomain_var domain = factory->createDomain(ordered[1]->GetDimension(), 3);
    body->addDomain(domain);
    std::vector<QOREdge_var> edges;
    for (int i = position; i <= last; ++i)
      if (QOREdge_var edge = ordered[i]) edges.push_back(edge);
    std::vector<int> chained = ChainEdges(edges);
    for (int first = position; position <= last; ++position) {
      QORFace_var face = ordered[position];
      int orientation = face ? OrientationOfFace(face, master) : edges.empty() ? 1 : chained[position - first];
      domain->addCell(copies.ReadImage(ordered[position]), orientation);
    }
  }
  return body;
}
