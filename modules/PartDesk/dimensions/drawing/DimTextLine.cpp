#include "PartDesk/dimensions/drawing/DimTextLine.h"

#include <cmath>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartDesk/dimensions/drawing/QORCstDimCache.h"
#include "PartDesk/dimensions/drawing/QORD3DynamicIconGP.h"
#include "PartDesk/dimensions/drawing/QORGPFactory.h"
#include "PartDesk/dimensions/drawing/dynamic_primitives.h"
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartDesk/dimensions/placing/polar_frame.h"
#include "scene/QOR3DArcCircleGP.h"
#include "scene/QORViewpoint.h"

using qor::PolarFrame;

// ---- the text

void DimTextLine::Init(QORCstDimCache& cache) {
  using Cache = QORCstDimCache;
  const QORMathPoint& at = cache.GetGeometry().callout;
  anchor = QORMathPointf(at);
  text = cache.GetConstraint() ? cache.GetType()->ToString(cache) : "#type#";
  if (cache.GetType()->Border()) AddPrimitive(new DimTextFrameGP(*this), Both);
  AddPrimitive(QORGPFactory::UnborderdedAnnotation(at, text), Both | Text);
  AddDebugMarkers(cache);

  // The marks of its state, beside it.
  int flags = cache.QueryFlags(Cache::Dimension | Cache::Inactive | Cache::DrivenByRelation | Cache::Opposite |
                               Cache::Same | Cache::Toleranced | Cache::ValueAsShown);
  constexpr int gap = 8, iconWidth = 16, halfHeight = int(LetterHeight) / 2;
  int aside = int(LetterWidth) * text.GetLengthInChar() / 2 + gap;
  auto add = [&](const char* icon, int right) {
    AddPrimitive(QORGPFactory::Icon(at, icon, right, halfHeight), Both | Text);
  };
  if (flags & Cache::DrivenByRelation) add("f_x", aside);
  if (flags & Cache::Toleranced) add("PlusMinus", flags & Cache::DrivenByRelation ? aside + iconWidth : aside);
  if (flags & Cache::Inactive)
    add("I_MaskInactive", -aside);
  else if (flags & Cache::Same)
    add("Same", -aside);
  else if (flags & Cache::Opposite)
    add("Opposite", -aside);
}

std::vector<QORMathPointf> DimTextLine::GetTextBox(const QORRender& render) const {
  constexpr float depth = 4, margin = 2;  // below the line that the letters stand on, and around them
  float pixel = render.GetPixelFromModelRatio(anchor);
  const qor::View view = render.GetViewHere();
  QORMathVectorf half = (LetterWidth * float(text.GetLengthInChar()) / 2 + margin) * pixel * view.right,
                 up = pixel * view.up;
  QORMathPointf top = anchor + (LetterHeight + margin) * up, bottom = anchor - depth * up;
  return {top - half, top + half, bottom + half, bottom - half, top - half};
}

void DimTextLine::SetLeader(const QORMathPoint& point, const QORMathDirection& direction, bool withElbow) {
  leader = new DimLeaderGP(QORMathPointf(point), QORMathDirectionf(direction), *this);
  elbow = withElbow;
  AddPrimitive(leader, Both);
}

void DimTextLine::AddOpenLine(const std::vector<QORMathPointf>& points) {
  AddPrimitive(new DimOpenLineGP(points, *this), Both);
}

QORMathPoint DimTextLine::GetDragPoint(int part, QORCstDimCache& cache, const QORMathPoint& otherwise) const {
  QORMathPoint place = otherwise;
  if (part & TextPart)
    anchor.GetValue(place);
  else if (leader) {
    leader->GetPoint().GetValue(place);
    place = place + cache.GetType()->GetDeltaVector(cache);
  }
  return place;
}

// ---- along a line

namespace {
// Where the leader of a text leaves a dimension line: at its foot when that lies between the ends, else at the near
// end.
struct LeaderStart {
  QORMathPoint point;
  QORMathDirection direction;
  bool isInside;
};
}  // namespace

static LeaderStart FindLeaderStart(const QORMathPoint& first, const QORMathVector& along, const QORMathPoint& text) {
  double length = along.SquareNorm(), foot = length > 0 ? (text - first) * along / length : 0;
  bool isInside = foot >= 0 && foot <= 1;
  return {first + std::clamp(foot, 0., 1.) * along, foot < 0 ? -along : along, isInside};
}

void DimTextLine::LinearLook(QORCstDimCache& cache) {
  const QORDimMath& geometry = cache.GetGeometry();
  const QORMathPoint &first = geometry.firstLineEnd, &second = geometry.secondLineEnd;
  QORMathVector along = second - first;
  if (along.Norm() <= 1e-14) along = QORMathVector(geometry.axis) ^ geometry.firstWitness;
  bool hasBothArrows = !cache.QueryFlags(QORCstDimCache::Dimension | QORCstDimCache::OfParameter);
  AddArrow(second, -along, first, false, hasBothArrows);
  LeaderStart start = FindLeaderStart(first, along, geometry.callout);
  SetLeader(start.point, start.direction, start.isInside);
  AddOpenLine({QORMathPointf(first), QORMathPointf(second)});
  AddExtensionLines(geometry);
}

void DimTextLine::ConcentricLook(QORCstDimCache& cache) {
  const QORMathPoint &first = cache.GetGeometry().firstPoint, &second = cache.GetGeometry().secondPoint;
  auto mark = [this](const QORMathPoint& at, const QORMathPoint& other) {
    SetLeader(at, other - at, false);
    AddPrimitive(QORGPFactory::ConcentricMarker(at), Both);
  };
  mark(first, second);
  if (!(first == second)) mark(second, first);
}

// ---- around a centre

static std::vector<QORMathPointf> FollowArc(const QORDimMath& geometry, double radius,
                                            const QORMathDirection& reference, double from, double to,
                                            const QORMathDirection& normal) {
  return QOR3DArcCircleGP(QORMathPointf(geometry.centre), QORMathDirectionf(normal), float(radius),
                          QORMathDirectionf(reference), float(from * QORDegreeToRadian), float(to * QORDegreeToRadian))
      .GetPoints();
}

static QORDimMath InItsPlane(const QORDimMath& geometry) {
  QORDimMath flat = geometry;
  QORMathPlane plane(geometry.centre, geometry.axis);
  for (QORMathPoint* point :
       {&flat.firstPoint, &flat.secondPoint, &flat.firstLineEnd, &flat.secondLineEnd, &flat.callout})
    *point = Projection(*point, plane);
  return flat;
}

void DimTextLine::AngularLook(QORCstDimCache& cache) {
  enum Side { None, Across, Same, Open };

  const QORDimMath& geometry = cache.GetGeometry();
  QORDimMath flat = InItsPlane(geometry);
  const QORMathPoint& centre = flat.centre;
  auto& record = qor::GetSectorRecord(int(flat.layout.sector));
  PolarFrame frame = PolarFrame::BySector(flat, record.code);
  PolarFrame::Place end = frame.Locate(flat.firstLineEnd);
  double radius = frame.RadiusOf(end.offset), text = frame.AngleOf(flat.callout);

  // Half of the angle, on both sides of the reference.
  QORMathDirection reference = frame.GetMiddle(), around = flat.axis ^ reference;
  QORMathPoint tips[2] = {flat.firstLineEnd, flat.secondLineEnd};
  QORMathDirection inwards[2];  // from the tips along the arc
  double half = 0, atReference = text;
  if (flat.layout.side == Open) {
    half = std::abs(end.angle);
    inwards[0] = flat.axis ^ frame.GetFirstRay();
    inwards[1] = frame.GetSecondRay() ^ flat.axis;
    if ((record.code & 1) != (record.bisector < 0))
      for (QORMathDirection& direction : inwards) direction = -direction;
  } else if (flat.layout.side == Across) {
    half = 90;
    reference = around;
    atReference = std::remainder(text + 90, 360);
    tips[0] = centre + radius * frame.GetFirstRay();
    tips[1] = centre - radius * frame.GetFirstRay();
    inwards[0] = inwards[1] = around;
  } else {
    half = flat.layout.side == Same ? 180 : 0;
    tips[0] = tips[1] = centre - radius * frame.GetFirstRay();
    inwards[0] = around;
    inwards[1] = -around;
  }
  bool isInside = std::abs(atReference) <= half;
  if (radius != 0)
    AddOpenLine(
        FollowArc(flat, radius, reference, std::min(-half, atReference), std::max(half, atReference), -flat.axis));
  AddLine(centre - flat.axis, centre + flat.axis);
  for (int i : {0, 1}) AddArrow(tips[i], inwards[i], tips[1 - i], false, false);
  AddLine(geometry.firstPoint, flat.firstPoint);
  AddLine(geometry.secondPoint, flat.secondPoint);
  QORMathPoint onArc = frame.At(radius, text);
  SetLeader(onArc, (onArc - centre) ^ flat.axis, isInside);
  AddExtensionLines(flat);
}

void DimTextLine::RadiusLook(QORCstDimCache& cache) {
  const QORDimMath& geometry = cache.GetGeometry();
  const QORMathPoint &first = geometry.firstLineEnd, &second = geometry.secondLineEnd, &centre = geometry.centre;
  if (first == second) return;
  if (cache.GetConstraint() && cache.GetConstraint()->IsPreview()) {
    PolarFrame frame = PolarFrame::BySector(geometry, 0);
    double angle = frame.AngleOf(geometry.firstPoint);
    AddOpenLine(FollowArc(geometry, centre.DistanceTo(geometry.firstPoint),
                          angle >= 0 ? frame.GetFirstRay() : frame.GetSecondRay(), 0, 2 * std::abs(angle),
                          geometry.axis));
  }
  LeaderStart start = FindLeaderStart(first, second - first, geometry.callout);
  SetLeader(start.point, start.direction, start.isInside);
  if (cache.GetDimensionFlag()) {
    AddOpenLine({QORMathPointf(centre), QORMathPointf(first)});
    AddArrow(first, centre - first, start.point, true, false);
  } else if (start.isInside) {
    AddArrow(first, centre - first, second, false, true);
    AddOpenLine({QORMathPointf(first), QORMathPointf(second)});
  } else {
    AddArrow(first, second - first, start.point, false, false);
  }
}
