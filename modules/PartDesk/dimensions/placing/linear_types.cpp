// Dimensions along a line, and marks between two places.
#include <algorithm>

#include "NumKit/QORMathLine.h"
#include "PartDesk/dimensions/drawing/DimTextLine.h"
#include "PartDesk/dimensions/drawing/QORGPFactory.h"
#include "PartDesk/dimensions/placing/dimension_types.h"
#include "PartDesk/dimensions/placing/element_geometry.h"

QOR_REGISTER(QORCstDimError, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimValued, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimDistance, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimLength, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimParallelLine, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimParallel, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimTangency, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimChamfer, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimRadiusBase, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimCylinderRadius, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORCstDimEllipseRadius, Implementation, "RidadudovaZavuzazUI")

static QORDim_LineGP* MakeLinearLook(QORCstDimCache& cache) {
  auto* line = new DimTextLine;
  line->LinearLook(cache);
  return line;
}

// The text at the offsets along and across the dimension line, whose ends lie opposite of the points.
static void PlaceAlongLine(const QORCstDimOffsets& offsets, QORDimMath& geometry, const QORMathDirection& textShift) {
  const QORMathDirection& witness = geometry.firstWitness;
  geometry.centre = (geometry.firstPoint + geometry.secondPoint) / 2;
  geometry.callout = geometry.centre + qor::LineOffsetInForce(offsets, geometry) * witness;
  geometry.firstLineEnd = Projection(geometry.callout, QORMathLine(geometry.firstPoint, witness));
  geometry.secondLineEnd = Projection(geometry.callout, QORMathLine(geometry.secondPoint, witness));
  geometry.callout = geometry.callout + (offsets.text * witness + offsets.centre * textShift);
}

static QORMathDirection AlongLine(const QORDimMath& geometry) { return geometry.axis ^ geometry.firstWitness; }

QORDim_LineGP* QORCstDimError::MakeInit(QORCstDimCache& cache) const {
  auto* line = new DimTextLine;
  line->ConcentricLook(cache);
  return line;
}

// --- Distances and lengths ---

QORDim_LineGP* QORCstDimDistance::MakeInit(QORCstDimCache& cache) const { return MakeLinearLook(cache); }

// The distance of two skew lines counts where they come closest. The dimension lies in the plane through both places.
void QORCstDimDistance::AdjustToExactPoint(QORCstDimCache& cache) const {
  auto& elements = cache.GetElements();
  if (elements.size() == 2) {
    qor::ElementGeometry first = qor::ReadElement(elements[0]), second = qor::ReadElement(elements[1]);
    if (first.kind == qor::ElementGeometry::Line && second.kind == qor::ElementGeometry::Line) {
      QORMathLine a(first.centre, first.direction), b(second.centre, second.direction);
      double onFirst, onSecond;
      long relation;
      Distance(a, b, onFirst, onSecond, relation);
      if (relation == 1) {
        QORDimMath& geometry = cache.GetGeometry();
        geometry.firstPoint = a.EvalPoint(onFirst);
        geometry.secondPoint = b.EvalPoint(onSecond);
        QORMathVector axis = (geometry.secondPoint - geometry.firstPoint) ^ geometry.firstWitness;
        if (axis.SquareNorm() > 1e-14) geometry.axis = axis;
        return;
      }
    }
  }
  QORCstDimValued::AdjustToExactPoint(cache);
}

// A witness line that runs along its element begins where that ends. Else it would hide the element, also from the
// mouse.
static QORMathPoint FindWitnessStart(const QORBaseUnknown_var& element, const QORMathPoint& from,
                                     const QORMathPoint& to) {
  constexpr double slack = 1e-9;
  qor::ElementGeometry line = qor::ReadElement(element);
  QORMathVector whole = line.second - line.first, reach = to - from;
  if (line.kind != qor::ElementGeometry::Line || !line.bounded || whole.Norm() < slack) return from;
  if ((reach ^ whole).Norm() > slack * reach.Norm() * whole.Norm()) return from;
  return line.first + std::clamp((to - line.first) * whole / whole.SquareNorm(), 0., 1.) * whole;
}

void QORCstDimDistance::EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.GetGeometry();
  PlaceAlongLine(offsets, geometry, AlongLine(geometry));
  auto& elements = cache.GetElements();
  if (elements.size() < 2) return;
  geometry.firstPoint = FindWitnessStart(elements[0], geometry.firstPoint, geometry.firstLineEnd);
  geometry.secondPoint = FindWitnessStart(elements[1], geometry.secondPoint, geometry.secondLineEnd);
}

// --- Marks ---

QORDim_LineGP* QORCstDimParallelLine::MakeInit(QORCstDimCache& cache) const {
  const QORDimMath& geometry = cache.GetGeometry();
  auto* line = new QORDim_LineGP;
  line->AddPrimitive(QORGPFactory::Parallel(geometry.firstLineEnd, geometry.secondLineEnd, geometry.firstWitness),
                     QORDim_LineGP::Both);
  return line;
}

static bool AreEqual(const QORMathVector& a, const QORMathVector& b) { return (a - b).SquareNorm() < 1e-13; }

QORCstDimType* QORCstDimParallel::RealType(const QORIDimCst_var& constraint) {
  static QORCstDimType *horizontal = qor::FindDimensionType("CstType_Horizontal"),
                       *vertical = qor::FindDimensionType("CstType_Vertical"), *line = new QORCstDimParallelLine;
  line->SetTypeFiltering(GetTypeFiltering());
  QORBaseUnknown_var elements[3];
  int count = 0;
  if (constraint) constraint->GetElements(nullptr, count, elements);
  qor::ElementGeometry read = qor::ReadElement(qor::IsSketchDirection(elements[1]) ? elements[1] : elements[0]);
  if (!read.onSketch || read.kind != qor::ElementGeometry::Line) return line;
  if (horizontal && AreEqual(read.direction, read.plane.GetFirstDirection())) return horizontal;
  if (vertical && AreEqual(read.direction, read.plane.GetSecondDirection())) return vertical;
  return line;
}

QORDim_LineGP* QORCstDimTangency::MakeInit(QORCstDimCache& cache) const {
  const QORDimMath& geometry = cache.GetGeometry();
  auto* line = new QORDim_LineGP;
  line->AddPrimitive(QORGPFactory::Tangency(geometry.firstPoint, geometry.firstWitness), QORDim_LineGP::Both);
  return line;
}

void QORCstDimTangency::EvaluatePosition(QORCstDimCache& cache) const {
  GetRawPosition(cache);
  QORDimMath& geometry = cache.GetGeometry();
  geometry.centre = geometry.callout = (geometry.firstPoint + geometry.secondPoint) / 2;
  geometry.firstLineEnd = geometry.secondLineEnd = geometry.firstPoint;
}

QORDim_LineGP* QORCstDimChamfer::MakeInit(QORCstDimCache& cache) const {
  const QORDimMath& geometry = cache.GetGeometry();
  auto* line = new DimTextLine;
  line->AddLine(geometry.firstPoint, geometry.secondPoint);
  if (!(geometry.firstPoint == geometry.secondPoint)) {
    line->AddLine(geometry.firstPoint, geometry.centre);
    line->AddLine(geometry.centre, geometry.secondPoint);
  }
  QORMathPoint middle = (geometry.firstPoint + geometry.secondPoint) / 2;
  line->AddOpenLine({QORMathPointf(middle), QORMathPointf(geometry.callout)});
  line->AddArrow(middle, geometry.firstWitness, geometry.callout, true, false);
  return line;
}

// --- Radii that are shown as lengths ---

QORDim_LineGP* QORCstDimCylinderRadius::MakeInit(QORCstDimCache& cache) const { return MakeLinearLook(cache); }

void QORCstDimCylinderRadius::AdjustToExactPoint(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.GetGeometry();
  if (!cache.GetDimensionFlag())
    geometry.firstPoint = geometry.firstPoint + (geometry.firstPoint - geometry.secondPoint);
}

void QORCstDimCylinderRadius::EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const {
  PlaceAlongLine(offsets, cache.GetGeometry(), AlongLine(cache.GetGeometry()));
}

QORDim_LineGP* QORCstDimEllipseRadius::MakeInit(QORCstDimCache& cache) const { return MakeLinearLook(cache); }

// The ellipse gives the end of its first axis as first point, that of the second as second point.
void QORCstDimEllipseRadius::GetRawPosition(QORCstDimCache& cache) const {
  QORDimMath& geometry = cache.ReadGeometry(true);
  QORMathPoint centre = geometry.centre, end = major ? geometry.firstPoint : geometry.secondPoint;
  QORMathDirection along = end - centre;
  geometry.firstPoint = cache.GetDimensionFlag() ? centre : end;
  geometry.secondPoint = cache.GetDimensionFlag() ? end : centre - (end - centre);
  geometry.firstWitness = geometry.axis ^ along;
  geometry.secondWitness = -along;
}

void QORCstDimEllipseRadius::EvaluatePositionDelta(const QORCstDimOffsets& offsets, QORCstDimCache& cache) const {
  PlaceAlongLine(offsets, cache.GetGeometry(), cache.GetGeometry().secondWitness);
}
