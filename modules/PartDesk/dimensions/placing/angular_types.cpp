// Angles, right angles and radii: what turns around a centre.
#include <algorithm>

#include "PartDesk/dimensions/drawing/DimTextLine.h"
#include "PartDesk/dimensions/drawing/QORGPFactory.h"
#include "PartDesk/dimensions/placing/dimension_types.h"
#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartDesk/dimensions/placing/polar_frame.h"
#include "PartDesk/dimensions/providing/QORNotifySectorChangedOnDrag.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeParm.h"

QOR_REGISTER(QORCstDimAngleBase, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimAngle, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimAngleBiSector, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimAngleMonoSector, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimPerpendicular, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimRadius, Implementation, "RidadudovaZavuzazUI")

using qor::PolarFrame, qor::LineOffsetInForce;

// --- Angles ---

void QORCstDimAngleBase::GetRawPosition(QORCstDimCache& cache) const { cache.ReadGeometry(true); }

int QORCstDimAngleBase::GetSectorCode(QORCstDimCache& cache) const {
  return cache.GetConstraint() ? cache.GetConstraint()->GetSector() : 0;
}

double QORCstDimAngleBase::GetAngleValue(QORCstDimCache& cache) const {
  QORICkeParm_var value = cache.GetConstraint() ? cache.GetConstraint()->GetValue() : nullptr;
  return value ? std::abs(value->Value()->AsReal()) : 0;
}

void QORCstDimAngleBase::EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const {
  enum Side { None, Across, Same, Open };

  QORDimMath& geometry = cache.GetGeometry();
  const QORMathPoint& centre = geometry.centre;
  PolarFrame frame = PolarFrame::BySector(geometry, 0);
  double reach = AdjustOffset(frame.RadiusOf(LineOffsetInForce(offsets, geometry)));
  geometry.callout = frame.At(std::abs(reach + offsets.text), offsets.centre);

  int code = HasSector() && cache.GetConstraint() ? GetSectorCode(cache) : 0;
  auto& record = qor::ChooseSectorRecord(frame.AngleOf(centre + geometry.firstWitness), offsets.centre, code);
  geometry.layout.sector = unsigned(record.code) & 7;
  geometry.firstLineEnd = centre + record.a * reach * frame.GetFirstRay();
  geometry.secondLineEnd = centre + record.b * reach * frame.GetSecondRay();
  geometry.layout.side = Open;

  double ray = std::abs(frame.AngleOf(centre + frame.GetFirstRay())) * QORDegreeToRadian;
  if (ray > QOREpsilon && std::abs(ray - QORPI) > QOREpsilon) return;
  double value = GetAngleValue(cache);
  geometry.layout.side = value < QOREpsilon ? None : value < QORPI + QOREpsilon ? Across : Same;
  geometry.firstLineEnd = centre + reach * frame.GetFirstRay();
  geometry.secondLineEnd = centre + (geometry.layout.side == Across ? -reach : reach) * frame.GetFirstRay();
}

void QORCstDimAngleBase::ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets& offsets,
                                          int part) const {
  const QORDimMath& geometry = cache.GetGeometry();
  PolarFrame frame = PolarFrame::BySector(geometry, 0);
  PolarFrame::Place place = frame.Locate(point);
  offsets.centre = place.angle;
  if (part & QORDim_LineGP::TextPart)
    offsets.text = place.offset - LineOffsetInForce(offsets, geometry);
  else
    offsets.line = place.offset;
  const QORIDimCst_var& constraint = cache.GetConstraint();
  if (!HasSector() || !constraint) return;
  int former = GetSectorCode(cache), code = (former & ~1) | frame.SectorOf(point);
  if (former == code) return;
  QORNotifySectorChangedOnDrag notice(constraint, former, code);
  GetDefaultCallbackManager(constraint)->DispatchCallbacks(QORNotifySectorChangedOnDrag::ClassName(), &notice);
}

QORDim_LineGP* QORCstDimAngle::MakeInit(QORCstDimCache& cache) const {
  auto* line = new DimTextLine;
  line->AngularLook(cache);
  return line;
}

// From the corner both witness rays lead to the elements, whichever way these run.
void QORCstDimPerpendicular::GetRawPosition(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.ReadGeometry(true);
  auto& elements = cache.GetElements();
  if (elements.size() < 2) return;
  auto towards = [&](std::size_t i, const QORMathDirection& along) {
    return (qor::ReadElement(elements[i]).centre - geometry.centre) * along;
  };
  if (towards(0, geometry.firstWitness) < -QOREpsilon) geometry.firstWitness = -geometry.firstWitness;
  if (towards(1, geometry.secondWitness) < -QOREpsilon) geometry.secondWitness = -geometry.secondWitness;
}

QORDim_LineGP* QORCstDimPerpendicular::MakeInit(QORCstDimCache& cache) const {
  const QORDimMath& geometry = cache.GetGeometry();
  auto& record = qor::GetSectorRecord(PolarFrame::BySector(geometry, 0).SectorOf(geometry.callout));
  auto* line = new QORDim_LineGP;
  line->AddPrimitive(QORGPFactory::PerpendicularCorner(-record.a * geometry.firstWitness,
                                                       record.b * geometry.secondWitness, geometry.centre),
                     QORDim_LineGP::Both);
  line->AddLine(geometry.centre, geometry.firstPoint);
  line->AddLine(geometry.centre, geometry.secondPoint);
  return line;
}

// --- Radii ---

// On an arc the text stays between its ends.
static double ClampToArc(const PolarFrame& frame, const QORDimMath& geometry, double angle) {
  auto [low, high] = std::minmax({frame.AngleOf(geometry.firstPoint), frame.AngleOf(geometry.secondPoint)});
  return high - low <= 1e-6 ? angle : std::clamp(angle, low, high);
}

static QORMathDirection DirectionAt(const PolarFrame& frame, const QORDimMath& geometry, double angle) {
  QORMathVector ray = frame.At(geometry.centre.DistanceTo(geometry.firstPoint), angle) - geometry.centre;
  return ray.SquareNorm() > 0 ? QORMathDirection(ray) : geometry.firstWitness;
}

QORDim_LineGP* QORCstDimRadius::MakeInit(QORCstDimCache& cache) const {
  auto* line = new DimTextLine;
  line->RadiusLook(cache);
  return line;
}

// The text of a radius stands clear of the circle, that of a diameter in its middle.
void QORCstDimRadius::GetRawPosition(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.ReadGeometry(true);
  double radius = geometry.centre.DistanceTo(geometry.firstPoint);
  if (geometry.GetDefaultOffset() == 0) geometry.SetDefaultOffset(cache.GetDimensionFlag() ? radius : -radius);
}

void QORCstDimRadius::EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.GetGeometry();
  PolarFrame frame = PolarFrame::ByWitnesses(geometry);
  double radius = geometry.centre.DistanceTo(geometry.firstPoint), angle = ClampToArc(frame, geometry, offsets.centre);
  QORMathDirection ray = DirectionAt(frame, geometry, angle);
  geometry.firstLineEnd = frame.At(radius, angle);
  geometry.secondLineEnd = cache.GetDimensionFlag() ? geometry.centre : frame.At(-radius, angle);
  geometry.callout = frame.At(frame.RadiusOf(LineOffsetInForce(offsets, geometry)), angle) +
                     offsets.text * QORMathDirection(geometry.axis ^ ray);
}

void QORCstDimRadius::ComputeCacheDrag(QORCstDimCache& cache, const QORMathPoint& point, QORCstDimOffsets& offsets,
                                       int part) const {
  const QORDimMath& geometry = cache.GetGeometry();
  PolarFrame frame = PolarFrame::ByWitnesses(geometry);
  offsets.centre = ClampToArc(frame, geometry, offsets.centre);  // where it is drawn
  if (part & QORDim_LineGP::TextPart) {
    QORMathDirection aside = geometry.axis ^ DirectionAt(frame, geometry, offsets.centre);
    double off = (point - geometry.centre) * aside;
    PolarFrame::Place place = frame.Locate(point - off * aside);
    if (std::abs(std::remainder(offsets.centre - place.angle, 360)) >= 90) return;
    offsets.text = off;
    offsets.line = place.offset;
  } else {
    PolarFrame::Place place = frame.Locate(point);
    offsets.centre = ClampToArc(frame, geometry, place.angle);
    offsets.line = place.offset;
  }
}

QORMathVector QORCstDimRadius::GetDeltaVector(QORCstDimCache& cache) const {
  const QORDimMath& geometry = cache.GetGeometry();
  return LineOffsetInForce(QORCstDimOffsets(cache.GetStyle()), geometry) *
         QORMathDirection(geometry.firstLineEnd - geometry.centre);
}
