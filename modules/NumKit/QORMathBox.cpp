#include "NumKit/QORMathBox.h"

#include <algorithm>
#include <limits>

#include "NumKit/QORMathErrors.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/dump.h"

static QORMathPoint Lower(const QORMathPoint& p, const QORMathPoint& q) {
  return {std::min(p.GetX(), q.GetX()), std::min(p.GetY(), q.GetY()), std::min(p.GetZ(), q.GetZ())};
}

static QORMathPoint Higher(const QORMathPoint& p, const QORMathPoint& q) {
  return {std::max(p.GetX(), q.GetX()), std::max(p.GetY(), q.GetY()), std::max(p.GetZ(), q.GetZ())};
}

// No coordinate of p is greater than that of q.
static bool Below(const QORMathPoint& p, const QORMathPoint& q, double tolerance = 0) {
  return p.GetX() <= q.GetX() + tolerance && p.GetY() <= q.GetY() + tolerance && p.GetZ() <= q.GetZ() + tolerance;
}

QORMathBox::QORMathBox(const QORMathPoint& p1, const QORMathPoint& p2, unsigned char sort)
    : low(sort ? Lower(p1, p2) : p1), high(sort ? Higher(p1, p2) : p2), empty(false) {}

void QORMathBox::SetExtremities(double xmin, double xmax, double ymin, double ymax, double zmin, double zmax) {
  low.SetCoord(xmin, ymin, zmin);
  high.SetCoord(xmax, ymax, zmax);
  empty = false;
}

void QORMathBox::Require(const char* method) const {
  if (!empty) return;
  auto* error = new QORMathInternalError(QORMathInternalError::GetLimitEmptyBox);
  error->SetParameters(2, method, "QORMathBox");
  qor::Raise(error);
}

void QORMathBox::GetExtremities(double& xmin, double& xmax, double& ymin, double& ymax, double& zmin,
                                double& zmax) const {
  Require("GetExtremities");
  low.GetCoord(xmin, ymin, zmin);
  high.GetCoord(xmax, ymax, zmax);
}

const QORMathPoint& QORMathBox::GetStartPoint() const {
  Require("GetStartPoint");
  return low;
}

const QORMathPoint& QORMathBox::GetEndPoint() const {
  Require("GetEndPoint");
  return high;
}

void QORMathBox::GetLow(QORMathPoint& out) const {
  Require("GetLow");
  out = low;
}

void QORMathBox::GetHigh(QORMathPoint& out) const {
  Require("GetHigh");
  out = high;
}

void QORMathBox::SetLow(const QORMathPoint& p) { *this = QORMathBox(p, empty ? p : high, false); }

void QORMathBox::SetHigh(const QORMathPoint& p) { *this = QORMathBox(empty ? p : low, p, false); }

void QORMathBox::AddInside(const QORMathPoint& p) { SetToUnion(*this, QORMathBox(p, p, false)); }

void QORMathBox::AddInside(const QORMathBox& box) { SetToUnion(*this, box); }

void QORMathBox::SetToUnion(const QORMathBox& a, const QORMathBox& b) {
  if (a.empty || b.empty)
    *this = a.empty ? b : a;
  else
    *this = QORMathBox(Lower(a.low, b.low), Higher(a.high, b.high), false);
}

void QORMathBox::SetToIntersection(const QORMathBox& a, const QORMathBox& b) {
  bool apart = a.empty || b.empty || !Below(a.low, b.high) || !Below(b.low, a.high);
  *this = apart ? QORMathBox() : QORMathBox(Higher(a.low, b.low), Lower(a.high, b.high), false);
}

void QORMathBox::Inflate(double distance) {
  if (empty) return;
  QORMathVector all(distance, distance, distance);
  low = low - all;
  high = high + all;
}

void QORMathBox::LocalScale(double ratio) {
  if (!(ratio > 0)) empty = true;
  if (empty) return;
  QORMathVector growth = (ratio - 1) / 2 * (high - low);
  low = low - growth;
  high = high + growth;
}

double QORMathBox::Volume() const {
  QORMathVector size = high - low;
  return empty ? 0 : size.GetX() * size.GetY() * size.GetZ();
}

double QORMathBox::SquareDistanceTo(const QORMathPoint& p) const {
  return p.SquareDistanceTo(Lower(Higher(p, low), high));
}

bool QORMathBox::IsContaining(const QORMathPoint& p, double tolerance) const {
  return !empty && Below(low, p, tolerance) && Below(p, high, tolerance);
}

bool QORMathBox::IsContaining(const QORMathBox& box) const {
  return !empty && (box.empty || (Below(low, box.low) && Below(box.high, high)));
}

bool QORMathBox::IsIntersecting(const QORMathBox& box, double tolerance) const {
  return !empty && !box.empty && Below(low, box.high, tolerance) && Below(box.low, high, tolerance);
}

// Whether a line is inside the box anywhere between two parameters: it is when all three pairs of faces agree.
bool QORMathBox::IsCrossed(const QORMathPoint& origin, const QORMathVector& direction, double from, double to) const {
  double o[3], d[3], min[3], max[3];
  origin.GetCoord(o);
  direction.GetCoord(d);
  low.GetCoord(min);
  high.GetCoord(max);
  for (int i = 0; i < 3; ++i) {
    if (std::abs(d[i]) <= QOREpsilon) {
      if (o[i] < min[i] || o[i] > max[i]) return false;
    } else {
      auto [entry, exit] = std::minmax({(min[i] - o[i]) / d[i], (max[i] - o[i]) / d[i]});
      from = std::max(from, entry);
      to = std::min(to, exit);
    }
  }
  return from <= to;
}

bool QORMathBox::IsIntersecting(const QORMathPoint& p1, const QORMathPoint& p2) const {
  return !empty && IsCrossed(p1, p2 - p1, 0, 1);
}

bool QORMathBox::IsIntersecting(const QORMathLine& line) const {
  Require("GetExtremities");
  constexpr double infinity = std::numeric_limits<double>::infinity();
  return IsCrossed(line.GetOrigin(), line.GetDirection(), -infinity, infinity);
}

bool QORMathBox::IsIntersecting(const QORMathPlane& plane) const {
  Require("GetExtremities");
  QORMathVector normal;
  plane.GetNormal(normal);
  auto side = [&](int corner) {
    QORMathPoint p(corner & 1 ? high.GetX() : low.GetX(), corner & 2 ? high.GetY() : low.GetY(),
                   corner & 4 ? high.GetZ() : low.GetZ());
    return (p - plane.GetOrigin()) * normal;
  };
  for (int corner = 1; corner < 8; ++corner)
    if (side(corner) * side(0) <= 0) return true;
  return false;
}

void QORMathBox::Dump(std::ostream* stream) const {
  auto& s = qor::StreamOrOutput(stream);
  if (empty) {
    s << " *** Empty QORMathBox *** \n";
    return;
  }
  s << "Low  corner= ";
  low.Dump(&s);
  s << "High corner= ";
  high.Dump(&s);
}

std::ostream& operator<<(std::ostream& s, const QORMathBox& box) {
  if (box.empty) return s << " ( QORMathBox is empty ) ";
  return s << " (" << box.low.GetX() << "<x<" << box.high.GetX() << "," << box.low.GetY() << "<y<" << box.high.GetY()
           << "," << box.low.GetZ() << "<z<" << box.high.GetZ() << ") ";
}
