#include "PartDesk/dimensions/drawing/dynamic_primitives.h"

#include <cmath>
#include <numbers>

#include "PartDesk/dimensions/drawing/DimTextLine.h"
#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartPrefs/settings/QORVisuCstSettings.h"
#include "scene/QORViewpoint.h"
#include "scene/render/giving_way.h"

QOR_REGISTER(DimArrowsGP, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(DimOpenLineGP, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(DimTextFrameGP, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(DimLeaderGP, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(DimCornerGP, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(DimTicksGP, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(DimExtensionsGP, Implementation, "RidadudovaZavuzazUI")

static QORMathPointf MiddleOf(const QORMathPointf& a, const QORMathPointf& b) { return a + 0.5f * (b - a); }

static bool RunsAlong(const QORMathVectorf& direction, const QORMathVectorf& sight) {
  return std::abs(direction * sight) > 1 - 1e-6f;
}

void DimArrowsGP::ImmediateDraw(QORRender& render, const QORViewpoint&) {
  QORMathVectorf sight = render.GetViewHere().sight, inwards = direction;
  if (RunsAlong(inwards, sight)) return;
  QORMathPointf middle = MiddleOf(first, second);
  float millimetre = render.GetMMFromModelRatio(middle);
  QORMathVectorf half = middle - first;
  float seen = (half - (half * sight) * sight).Norm();
  bool isShort = seen < millimetre * length * 1.25f;
  if (outward != isShort) inwards = -inwards;
  QORMathVectorf along = millimetre * length * inwards, aside = millimetre * halfWidth * (inwards ^ sight);
  render.DrawPolyline(std::vector{first + along + aside, first, first + along - aside});
  if (both) render.DrawPolyline(std::vector{second - along - aside, second, second - along + aside});
}

// Which share of a segment lies between two bounds of one coordinate; it may only become smaller.
static void Narrow(float from, float to, float low, float high, float& enters, float& leaves) {
  float along = to - from;
  if (std::abs(along) < 1e-9f) {
    if (from < low || from > high) leaves = enters;
    return;
  }
  float first = (low - from) / along, second = (high - from) / along;
  enters = std::max(enters, std::min(first, second));
  leaves = std::min(leaves, std::max(first, second));
}

// Joins the points, but leaves room for the text that stands there.
static void DrawAroundText(QORRender& render, const DimTextLine& line, const std::vector<QORMathPointf>& points) {
  const qor::View view = render.GetViewHere();
  constexpr float margin = 3;
  float pixel = render.GetPixelFromModelRatio(line.GetAnchor());
  float half = DimTextLine::LetterWidth * float(line.GetText().GetLengthInChar()) / 2 + margin;
  auto asSeen = [&](const QORMathPointf& point, const QORMathVectorf& direction) {
    return (point - line.GetAnchor()) * direction / pixel;
  };
  std::vector<QORMathPointf> ends;
  for (std::size_t i = 1; i < points.size(); ++i) {
    const QORMathPointf &from = points[i - 1], &to = points[i];
    float enters = 0, leaves = 1;
    Narrow(asSeen(from, view.right), asSeen(to, view.right), -half, half, enters, leaves);
    Narrow(asSeen(from, view.up), asSeen(to, view.up), -margin, DimTextLine::LetterHeight + margin, enters, leaves);
    if (enters >= leaves) {
      ends.insert(ends.end(), {from, to});
      continue;
    }
    if (enters > 0) ends.insert(ends.end(), {from, from + enters * (to - from)});
    if (leaves < 1) ends.insert(ends.end(), {from + leaves * (to - from), to});
  }
  render.DrawSegments(ends);
}

void DimOpenLineGP::ImmediateDraw(QORRender& render, const QORViewpoint&) { DrawAroundText(render, line, points); }

void DimTextFrameGP::ImmediateDraw(QORRender& render, const QORViewpoint&) {
  render.DrawPolyline(line.GetTextBox(render));
}

// ---- leaders

// The text as seen, but as far away as the point.
static QORMathPointf AtDepthOf(const qor::View& view, const QORMathPointf& text, const QORMathPointf& point) {
  float depth = (point - text) * view.sight;
  if (!view.perspective) return text + depth * view.sight;
  QORMathVectorf ray = text - view.eye;
  return text + depth / (ray * view.sight) * ray;
}

// An arrow at the point, a first leg at 45 degrees, then on to the text.
void DimLeaderGP::DrawElbow(QORRender& render) const {
  const qor::View view = render.GetViewHere();
  QORMathPointf text = AtDepthOf(view, line.GetAnchor(), point);
  QORMathVectorf reach = text - point;
  float distance = reach.Norm();
  if (distance < 1e-6f) return;
  float x = reach * view.right, y = reach * view.up;
  const float legs[][2] = {{y, y}, {x, x}, {x, -x}, {-y, y}};
  auto& leg = legs[int(std::floor(std::atan2(y, x) / (std::numbers::pi_v<float> / 4))) & 3];
  QORMathVectorf first = leg[0] * view.right + leg[1] * view.up;
  if (first.Norm() > 1e-6f && first.Norm() <= 2 * distance)
    DrawAroundText(render, line, {point, point + first, text});
  else
    DrawAroundText(render, line, {point, text});
  float millimetre = render.GetMMFromModelRatio(point);
  QORMathVectorf along = first.Norm() > 1e-6f ? first : reach;
  along = along / along.Norm();
  QORMathPointf wings = point + 2 * millimetre * along;
  QORMathVectorf aside = millimetre * (along ^ view.sight);
  render.DrawPolyline(std::vector{wings + aside, point, wings - aside});
}

// Along the direction until the text lies straight above, below or beside.
QORMathPointf DimLeaderGP::FindBend(const qor::View& view) const {
  float ahead = 0;
  bool found = false;
  for (const QORMathVectorf& across : {view.right, view.up}) {
    float along, distance;
    qor::FindClosestApproach(point, direction, line.GetAnchor(), across, along, distance);
    if (along < 0 || distance >= 1e8f || (found && along > ahead)) continue;
    ahead = along;
    found = true;
  }
  return point + ahead * direction;
}

void DimLeaderGP::ImmediateDraw(QORRender& render, const QORViewpoint&) {
  constexpr float least = 10;
  const QORMathPointf& text = line.GetAnchor();
  if (point.DistanceTo(text) / render.GetMMFromModelRatio(point) < least) return;
  if (line.HasElbow()) return DrawElbow(render);
  QORMathPointf bend = FindBend(render.GetViewHere());
  if (point.DistanceTo(bend) <= 2 * point.DistanceTo(text))
    DrawAroundText(render, line, {point, bend, text});
  else
    DrawAroundText(render, line, {point, text});
}

// ---- marks

static QORMathVectorf AsSeen(const QORMathDirectionf& direction, const QORMathVectorf& sight) {
  return QORMathDirectionf((sight ^ QORMathVectorf(direction)) ^ sight);
}

void DimCornerGP::ImmediateDraw(QORRender& render, const QORViewpoint&) {
  float size = float(QORVisuCstSettings::GetVisuCstSettings()->GetTailleperpand()) * render.GetMMFromModelRatio(at);
  QORMathVectorf sight = render.GetViewHere().sight, u = size * AsSeen(a, sight), w = size * AsSeen(b, sight);
  render.DrawPolyline(std::vector{at, at - u, at - u + w, at + w}, 1);
}

void DimTicksGP::ImmediateDraw(QORRender& render, const QORViewpoint&) {
  constexpr int tickLine = 3;
  QORMathVectorf sight = render.GetViewHere().sight;
  if (RunsAlong(direction, sight)) return;
  QORMathPointf middle = MiddleOf(first, second);
  float millimetre = render.GetMMFromModelRatio(middle);
  QORMathVectorf along = millimetre * halfLength * direction, aside = millimetre * halfSpacing * (direction ^ sight);
  QORGraphicAttributeSet before = render.GetCurrentAttribute(), ticks = before;
  ticks.SetLineType(tickLine);
  render.SetCurrentAttribute(ticks);
  render.DrawSegments(
      std::vector{middle - along + aside, middle + along + aside, middle - along - aside, middle + along - aside});
  render.SetCurrentAttribute(before);
  if (first.DistanceTo(second) >= 1e-4f) render.DrawSegments(std::vector{first, second});
}

// They often run along lines of a sketch, or its axes.
void DimExtensionsGP::ImmediateDraw(QORRender& render, const QORViewpoint&) {
  float millimetre = render.GetMMFromModelRatio(MiddleOf(extensions[0].end, extensions[1].end));
  std::vector<QORMathPointf> ends;
  for (auto& [point, end] : extensions) {
    QORMathVectorf reach = end - point;
    float length = reach.Norm();
    if (length < 1e-7f) continue;
    ends.push_back(point + gap * millimetre / length * reach);
    ends.push_back(end + overrun * millimetre / length * reach);
  }
  QORGraphicAttributeSet before = render.GetCurrentAttribute(), behind = before;
  behind.SetType(qor::GivingWay);
  render.SetCurrentAttribute(behind);
  render.DrawSegments(ends);
  render.SetCurrentAttribute(before);
}
