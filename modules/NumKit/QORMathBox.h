#pragma once
// A box along the axes of space, or nothing at all.
#include "NumKit/QORMathPoint.h"

class QORMathLine;
class QORMathPlane;

class QORMathBox {
 public:
  QORMathBox() = default;  // empty
  // With sort the corners may be any two opposite ones.
  QORMathBox(const QORMathPoint& p1, const QORMathPoint& p2, unsigned char sort);

  QORMathBox(double xmin, double xmax, double ymin, double ymax, double zmin, double zmax) {
    SetExtremities(xmin, xmax, ymin, ymax, zmin, zmax);
  }

  QORMathBox(const QORMathBox& other) {  // the coordinates of an empty box are not carried on
    if (!other.empty) *this = other;
  }

  QORMathBox& operator=(const QORMathBox&) = default;

  bool IsEmpty() const { return empty; }

  void SetToEmpty() { empty = true; }

  void SetExtremities(double xmin, double xmax, double ymin, double ymax, double zmin, double zmax);

  // These raise GetLimitEmptyBox.
  void GetExtremities(double& xmin, double& xmax, double& ymin, double& ymax, double& zmin, double& zmax) const;
  const QORMathPoint& GetStartPoint() const;
  const QORMathPoint& GetEndPoint() const;
  void GetLow(QORMathPoint&) const;
  void GetHigh(QORMathPoint&) const;

  // An empty box becomes the point.
  void SetLow(const QORMathPoint&);
  void SetHigh(const QORMathPoint&);
  void AddInside(const QORMathPoint&);
  void AddInside(const QORMathBox&);
  void SetToIntersection(const QORMathBox&, const QORMathBox&);
  void SetToUnion(const QORMathBox&, const QORMathBox&);
  void Inflate(double distance);
  void LocalScale(double ratio);  // about the centre

  double Volume() const;
  double SquareDistanceTo(const QORMathPoint&) const;  // 0 inside

  double DistanceTo(const QORMathPoint& p) const { return std::sqrt(SquareDistanceTo(p)); }

  double DistanceToPoint(const QORMathPoint& p) const { return DistanceTo(p); }

  double SquareDistanceToPoint(const QORMathPoint& p) const { return SquareDistanceTo(p); }

  bool IsContaining(const QORMathPoint&, double tolerance) const;
  bool IsContaining(const QORMathBox&) const;

  int ContainsPoint(const QORMathPoint& p) const { return IsContaining(p, 0); }

  bool IsIntersecting(const QORMathBox&, double tolerance) const;
  bool IsIntersecting(const QORMathPoint& p1, const QORMathPoint& p2) const;  // the segment between them
  bool IsIntersecting(const QORMathLine&) const;                              // raises GetLimitEmptyBox
  bool IsIntersecting(const QORMathPlane&) const;                             // raises GetLimitEmptyBox

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output
  friend std::ostream& operator<<(std::ostream&, const QORMathBox&);

 private:
  void Require(const char* method) const;
  bool IsCrossed(const QORMathPoint& origin, const QORMathVector& direction, double from, double to) const;

  QORMathPoint low, high;
  bool empty = true;
};
