#pragma once
// A box along the axes of the plane, or nothing at all. An empty one keeps its former corners.
#include "NumKit/plane/QORMathPoint2D.h"

class QORMathBox2D {
 public:
  constexpr QORMathBox2D() = default;  // empty
  // With sort the corners may be any two opposite ones.
  QORMathBox2D(const QORMathPoint2D& p1, const QORMathPoint2D& p2, unsigned char sort);

  QORMathBox2D(double xmin, double xmax, double ymin, double ymax) { SetExtremities(xmin, xmax, ymin, ymax); }

  bool IsEmpty() const { return empty; }

  void SetToEmpty() { empty = 1; }

  void SetExtremities(double xmin, double xmax, double ymin, double ymax);
  void GetExtremities(double& xmin, double& xmax, double& ymin, double& ymax) const;

  QORMathPoint2D GetLow() const { return low; }

  QORMathPoint2D GetHigh() const { return high; }

  void GetLow(QORMathPoint2D& out) const { out = low; }

  void GetHigh(QORMathPoint2D& out) const { out = high; }

  // An empty box becomes the point.
  void SetLow(const QORMathPoint2D&);
  void SetHigh(const QORMathPoint2D&);
  void AddInside(const QORMathPoint2D&);
  void AddInside(const QORMathBox2D&);

  void SetToUnion(const QORMathBox2D&, const QORMathBox2D&);
  // Boxes apart by less than the tolerance meet too: low then lies beyond high.
  void SetToIntersection(const QORMathBox2D&, const QORMathBox2D&, double tolerance = 0);
  void Inflate(double distance);

  bool IsContaining(const QORMathPoint2D&) const;
  bool IsIntersecting(const QORMathBox2D&, double tolerance) const;
  bool IsIntersecting(const QORMathPoint2D& p1, const QORMathPoint2D& p2) const;  // the segment between them
  int Project(QORMathPoint2D& point) const;                                       // 1: the point was moved into the box
  void Dump(std::ostream* stream = nullptr) const;

 private:
  QORMathPoint2D low, high;
  unsigned char empty = 1;
};

std::ostream& operator<<(std::ostream&, const QORMathBox2D&);
