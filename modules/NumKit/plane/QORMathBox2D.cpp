#include "NumKit/plane/QORMathBox2D.h"

#include <algorithm>

#include "NumKit/dump.h"

static QORMathPoint2D Lower(const QORMathPoint2D& p, const QORMathPoint2D& q) {
  return {std::min(p.GetX(), q.GetX()), std::min(p.GetY(), q.GetY())};
}

static QORMathPoint2D Higher(const QORMathPoint2D& p, const QORMathPoint2D& q) {
  return {std::max(p.GetX(), q.GetX()), std::max(p.GetY(), q.GetY())};
}

// Neither coordinate of p is greater than that of q.
static bool Below(const QORMathPoint2D& p, const QORMathPoint2D& q, double tolerance = 0) {
  return p.GetX() <= q.GetX() + tolerance && p.GetY() <= q.GetY() + tolerance;
}

QORMathBox2D::QORMathBox2D(const QORMathPoint2D& p1, const QORMathPoint2D& p2, unsigned char sort)
    : low(sort ? Lower(p1, p2) : p1), high(sort ? Higher(p1, p2) : p2), empty(0) {}

void QORMathBox2D::SetExtremities(double xmin, double xmax, double ymin, double ymax) {
  *this = QORMathBox2D({xmin, ymin}, {xmax, ymax}, 0);
}

void QORMathBox2D::GetExtremities(double& xmin, double& xmax, double& ymin, double& ymax) const {
  low.GetCoord(xmin, ymin);
  high.GetCoord(xmax, ymax);
}

void QORMathBox2D::SetLow(const QORMathPoint2D& p) { *this = QORMathBox2D(p, empty ? p : high, 0); }

void QORMathBox2D::SetHigh(const QORMathPoint2D& p) { *this = QORMathBox2D(empty ? p : low, p, 0); }

void QORMathBox2D::AddInside(const QORMathPoint2D& p) { SetToUnion(*this, QORMathBox2D(p, p, 0)); }

void QORMathBox2D::AddInside(const QORMathBox2D& box) { SetToUnion(*this, box); }

void QORMathBox2D::SetToUnion(const QORMathBox2D& a, const QORMathBox2D& b) {
  *this = b.empty ? a : a.empty ? b : QORMathBox2D(Lower(a.low, b.low), Higher(a.high, b.high), 0);
}

void QORMathBox2D::SetToIntersection(const QORMathBox2D& a, const QORMathBox2D& b, double tolerance) {
  if (a.IsIntersecting(b, tolerance)) {
    *this = QORMathBox2D(Higher(a.low, b.low), Lower(a.high, b.high), 0);
  } else {
    empty = 1;
  }
}

void QORMathBox2D::Inflate(double distance) {
  if (empty) return;
  low = low - QORMathVector2D(distance, distance);
  high = high + QORMathVector2D(distance, distance);
}

bool QORMathBox2D::IsContaining(const QORMathPoint2D& p) const { return !empty && Below(low, p) && Below(p, high); }

bool QORMathBox2D::IsIntersecting(const QORMathBox2D& box, double tolerance) const {
  return !empty && !box.empty && Below(low, box.high, tolerance) && Below(box.low, high, tolerance);
}

// The segment meets the box when it is between both pairs of sides for some of its parameters from 0 to 1.
bool QORMathBox2D::IsIntersecting(const QORMathPoint2D& p1, const QORMathPoint2D& p2) const {
  if (empty) return false;
  double from = 0, to = 1, o[2], d[2], min[2], max[2];
  p1.GetCoord(o);
  (p2 - p1).GetCoord(d);
  low.GetCoord(min);
  high.GetCoord(max);
  for (int i = 0; i < 2; ++i) {
    if (d[i] == 0) {
      if (o[i] < min[i] || o[i] > max[i]) return false;
    } else {
      auto [entry, exit] = std::minmax({(min[i] - o[i]) / d[i], (max[i] - o[i]) / d[i]});
      from = std::max(from, entry);
      to = std::min(to, exit);
    }
  }
  return from <= to;
}

int QORMathBox2D::Project(QORMathPoint2D& point) const {
  if (empty || IsContaining(point)) return 0;
  point = Lower(Higher(point, low), high);
  return 1;
}

void QORMathBox2D::Dump(std::ostream* stream) const {
  std::ostream& out = qor::StreamOrOutput(stream);
  if (empty) {
    out << " *** Empty QORMathBox2D *** " << std::endl;
    return;
  }
  low.Dump(&(out << "Low  corner= "));
  high.Dump(&(out << "High corner= "));
}

std::ostream& operator<<(std::ostream& out, const QORMathBox2D& box) {
  if (box.IsEmpty()) return out << " ( QORMathBox2D is empty ) ";
  return out << " (" << box.GetLow().GetX() << "<x<" << box.GetHigh().GetX() << "," << box.GetLow().GetY() << "<y<"
             << box.GetHigh().GetY() << ") ";
}
