#include "neighbours/shapes/dressed_planes.h"

#include <optional>

#include "NumKit/QORMathLine.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORINamingContext.h"
#include "geometry/QORCell.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORVertex.h"
#include "neighbours/catalog.h"
#include "neighbours/shapes/keep_faces.h"
#include "neighbours/shapes/makers.h"

namespace neighbours {
// Where the shape counts from that made the edge or corner. The last one of several stands on the others.
static std::optional<QORMathPlane> PlaneOfCarrier(const QORISpecObject_var& dressUp, const std::set<int>& makers) {
  QORListValQORISpecObject_var shapes = QORIShapeFeatureBody_var(dressUp)->ListPreviousShapeFeatures();
  for (auto maker = makers.rbegin(); maker != makers.rend(); ++maker)  // of bodies that this one took in
    if (QORISpecObject_var feature = QORMfFindSpecObject(*maker, dressUp->GetFeatContainer())) shapes.Append(feature);
  for (const QORISpecObject_var& shape : shapes) {
    QORISpecAttribute_var profile = shape->GetAttribute("Profile");
    if (profile && profile->GetSpecObject() && makers.count(QORMfGetDiezele(shape))) return PlaneOfFaces(shape);
  }
  return {};
}

// Faces of a copied solid tell by their planes where those of its source count from.
static QORMathPlane PlaneOfCopy(const QORCell_var& source, const QORBody_var& solid) {
  QORMathPlane plane;
  for (const QORBoundedCell& beside : source->bounded(solid))
    if (const QORPlane_var flat = QORMfTopoServices::GetCellGeometry(beside.cell))
      plane.SetOrigin(flat->GetMathPlane().GetOrigin());
  return plane;
}

static QORMathPoint NearestPlace(const QORCell_var& source, const QORMathPoint& place) {
  if (QORVertex_var corner = source) return QORMfTopoServices::GetVertexPoint(corner);
  QORLine_var line = QORMfTopoServices::GetCellGeometry(source);
  return line ? Projection(place, QORMathLine(line->GetOrigin(), line->GetDirection())) : place;
}

qor::PlaneOfSource PlanesOfDressUp(const QORISpecObject_var& dressUp) {
  int steadiness = dressUp->GetAttribute(SteadyFaces)->GetInteger();
  if (!steadiness) return {};
  if (steadiness < GoingWithEdges) return [](const QORCell_var&) { return QORMathPlane(); };
  return [dressUp, steadiness](const QORCell_var& source) {
    QORIGeometricalElement_var solid = dressUp->GetAttribute("ResultIN")->GetSpecObject();
    const auto carried = PlaneOfCarrier(dressUp, MakersBeside(source, solid));
    const bool isOfCopy = !carried && steadiness >= GoingWithCopies;
    QORMathPlane plane = isOfCopy ? PlaneOfCopy(source, solid->GetBodyResult()) : carried.value_or(QORMathPlane());
    plane.SetOrigin(NearestPlace(source, plane.GetOrigin()));
    return plane;
  };
}
}  // namespace neighbours
