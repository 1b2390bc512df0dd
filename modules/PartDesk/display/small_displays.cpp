// Displays of one figure each.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "PartDesk/display/QORErrorBagRep.h"
#include "PartDesk/services/MMUITrace.h"
#include "geometry/QORLine.h"
#include "geometry/QORPoint.h"
#include "scene/QOR3DLineRep.h"
#include "scene/QOR3DPointRep.h"
#include "scene/displays/QORExtIVisu.h"
#include "scene/representations/QORColormap.h"

QOR_REGISTER(QORErrorBagRep, Implementation, "RidadudovaZavuzazUI")

// The axis of a selected round face, far beyond the face on both sides.
class QORAxisImplVisu : public QORExtIVisu {
  QOR_CLASS(QORAxisImplVisu, QORExtIVisu)
  QORRep* BuildRep() override;
};
QOR_REGISTER(QORAxisImplVisu, DataExtension, "RidadudovaZavuzazUI", "QORAxisImpl")
QOR_DISPLAYS(QORAxisImplVisu, QORI3DGeoVisu)

QORRep* QORAxisImplVisu::BuildRep() {
  visuTrace("QORAxisImplVisu::BuildRep");
  QORLine_var axis = GetImpl();
  if (!axis) return nullptr;
  constexpr double Reach = 100;
  QORMathPoint origin = axis->GetOrigin();
  QORMathDirection direction = axis->GetDirection();
  auto* line = new QOR3DLineRep(QORMathPointf(origin - Reach * direction), QORMathPointf(origin + Reach * direction));
  line->SetBoundingElement(QOR3DBoundingSphere::Infinite());
  line->SetColor(QORColormap::Axis);
  line->SetThickness(3);
  return line;
}

// The end of a selected edge.
class QORPointImplVisu : public QORExtIVisu {
  QOR_CLASS(QORPointImplVisu, QORExtIVisu)
  QORRep* BuildRep() override;
};
QOR_REGISTER(QORPointImplVisu, DataExtension, "RidadudovaZavuzazUI", "QORExtremityImpl")
QOR_DISPLAYS(QORPointImplVisu, QORI3DGeoVisu)

QORRep* QORPointImplVisu::BuildRep() {
  visuTrace("QORPointImplVisu::BuildRep");
  QORPoint_var end = GetImpl();
  if (!end) return nullptr;
  auto* point = new QOR3DPointRep(QORMathPointf(end->GetPoint()));
  point->SetColor(QORColormap::Axis);
  return point;
}
