// How dimensions end on lines in space, and where faces, edges and connectors gather their icons.
#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartDesk/dimensions/providing/QORDimElementAdapter.h"

class QORDimElements3DRep : public QORDimElementAdapter {
  QOR_CLASS(QORDimElements3DRep, QORBaseUnknown)
};
QOR_REGISTER(QORDimElements3DRep, CodeExtension, "RidadudovaZavuzazUI", "CONNECTOR", "GeometricalData")
QOR_ANSWERS(QORDimElements3DRep, QORIDimElementExtension)

class QORDimLineAdapter : public QORDimElementAdapter {
  QOR_CLASS(QORDimLineAdapter, QORBaseUnknown)
  QORMathPoint AdjustPoint(const QORMathPoint& point, const QORMathPoint& reference) override;
};
QOR_REGISTER(QORDimLineAdapter, CodeExtension, "RidadudovaZavuzazUI", "3DLine", "HSXLine")
QOR_ANSWERS(QORDimLineAdapter, QORIDimElementExtension)

// A line takes the dimension where that comes from, but not beyond its ends.
QORMathPoint QORDimLineAdapter::AdjustPoint(const QORMathPoint&, const QORMathPoint& reference) {
  qor::ElementGeometry line = qor::ReadElement(GetImpl());
  QORMathVector along = line.second - line.first;
  double length = along * along;
  if (!line.bounded || length == 0) return reference;
  double place = (reference - line.first) * along / length;
  if (place > 1) return line.second;
  return place < 0 ? line.first : reference;
}
