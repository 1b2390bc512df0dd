// Figures in space and in a plane.
#include <algorithm>
#include <cmath>
#include <numbers>

#include "scene/QOR2DAnnotationTextGP.h"
#include "scene/QOR2DArcCircleGP.h"
#include "scene/QOR2DLineGP.h"
#include "scene/QOR2DRectangleGP.h"
#include "scene/QOR3DArcCircleGP.h"
#include "scene/QOR3DFixedArrowGP.h"
#include "scene/QOR3DMarkerGP.h"
#include "scene/QOR3DPlanarFaceGP.h"
#include "scene/QOR3DPolylineGP.h"
#include "scene/QORViewpoint.h"
#include "scene/View.h"

QOR_REGISTER(QORGraphicPrimitive, Implementation, "Visualization")
QOR_REGISTER(QORDynamicGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DLineGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DPolylineGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DArcEllipseGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DArcCircleGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DMarkerGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DFixedArrowGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DAnnotationTextGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DFaceGP, Implementation, "Visualization")
QOR_REGISTER(QOR3DPlanarFaceGP, Implementation, "Visualization")
QOR_REGISTER(QOR2DPolylineGP, Implementation, "Visualization")
QOR_REGISTER(QOR2DLineGP, Implementation, "Visualization")
QOR_REGISTER(QOR2DRectangleGP, Implementation, "Visualization")
QOR_REGISTER(QOR2DArcCircleGP, Implementation, "Visualization")
QOR_REGISTER(QOR2DAnnotationTextGP, Implementation, "Visualization")

template <class Point>
static std::vector<Point> Read(const float* coordinates, int floats) {
  std::vector<Point> all;
  for (int i = 0; i + 2 < floats; i += 3) all.emplace_back(coordinates + i);
  return all;
}

static QORMathBox BoxOf(const std::vector<QORMathPointf>& points) {
  auto first = std::ranges::find_if(points, qor::HasPlace);
  if (first == points.end()) return {};
  QORMathPointf low = *first, high = *first;
  for (auto& p : std::ranges::subrange(first, points.end())) {
    if (!qor::HasPlace(p)) continue;
    low.GetMinimum(p);
    high.GetMaximum(p);
  }
  return {low.x, high.x, low.y, high.y, low.z, high.z};
}

QOR3DLineGP::QOR3DLineGP(const float* coordinates, int pointCount, int, int)
    : points(Read<QORMathPointf>(coordinates, 3 * pointCount)) {}

QORMathBox QOR3DLineGP::GetBox() const { return BoxOf(points); }

QOR3DMarkerGP::QOR3DMarkerGP(const float* coordinates, int pointCount, int symbol)
    : points(Read<QORMathPointf>(coordinates, 3 * pointCount)), symbol(symbol) {}

QORMathBox QOR3DMarkerGP::GetBox() const { return BoxOf(points); }

QORMathBox QOR3DAnnotationTextGP::GetBox() const { return BoxOf({at}); }

// Steps of at most six degrees.
std::vector<QORMathPointf> QOR3DArcEllipseGP::GetPoints() const {
  int steps = std::max(1, int(std::ceil(std::abs(end - start) / std::numbers::pi * 30)));
  std::vector<QORMathPointf> points;
  for (int i = 0; i <= steps; ++i) {
    float angle = start + (end - start) * float(i) / float(steps);
    points.push_back(center + (std::cos(angle) * first + std::sin(angle) * second));
  }
  return points;
}

QORMathBox QOR3DArcEllipseGP::GetBox() const { return BoxOf(GetPoints()); }

void QOR3DFixedArrowGP::ImmediateDraw(QORRender& render, const QORViewpoint& viewpoint) {
  QORMathVectorf along = pixels * render.GetPixelFromModelRatio(from) * direction;
  QORMathVectorf across = along ^ viewpoint.GetSightDirection();
  QORMathPointf tip = from + along, back = from + 0.7f * along;
  const QORMathPointf arrow[] = {from, tip, back + 0.15f * across, back - 0.15f * across, tip};
  render.DrawPolyline(arrow);
}

// ---- faces

QOR3DFaceGP::QOR3DFaceGP(const float* vertices, int vertexFloats, const float* directions, int normalFloats,
                         const int* triangles, int triangleCount, const int* strips, int stripCount,
                         const int* stripLengths, const int* fans, int fanCount, const int* fanLengths, const float*,
                         int, char)
    : points(Read<QORMathPointf>(vertices, vertexFloats)), normals(Read<QORMathVectorf>(directions, normalFloats)) {
  auto add = [&](int a, int b, int c) { corners.insert(corners.end(), {a / 3, b / 3, c / 3}); };
  for (int i = 0; i < triangleCount; ++i, triangles += 3) add(triangles[0], triangles[1], triangles[2]);
  for (int strip = 0; strip < stripCount; strips += stripLengths[strip++])
    for (int i = 2; i < stripLengths[strip]; ++i)  // every other triangle turns the other way
      add(strips[i - 2 + i % 2], strips[i - 1 - i % 2], strips[i]);
  for (int fan = 0; fan < fanCount; fans += fanLengths[fan++])
    for (int i = 2; i < fanLengths[fan]; ++i) add(fans[0], fans[i - 1], fans[i]);
}

QORMathBox QOR3DFaceGP::GetBox() const { return BoxOf(points); }

// ---- in a plane

QOR2DPolylineGP::QOR2DPolylineGP(const float* coordinates, int pointCount, int) {
  for (int i = 0; i < pointCount; ++i) points.emplace_back(coordinates[2 * i], coordinates[2 * i + 1]);
}

QOR2DPolylineGP::QOR2DPolylineGP(const std::vector<QORMathPoint2Df>& given, int closed) : closed(closed) {
  for (auto& p : given) points.emplace_back(p.x, p.y);
}

QORMathBox QOR2DPolylineGP::GetBox() const { return BoxOf(points); }
