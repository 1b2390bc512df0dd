#pragma once
// Growable sets of points and vectors, counted from 0. New elements hold anything until they are set.
#include <algorithm>
#include <iosfwd>

#include "NumKit/QORMathPoint.h"
#include "NumKit/sets/QORMathExtendableSet.h"

class QORMathSetOf3DObjects : public QORMathExtendableSet {
 public:
  virtual void SetNumberOfElements(long number);

  long GetNumberOfElements() const { return count; }

  virtual void Dump(int detail, std::ostream* stream = nullptr) const;

 protected:
  QORMathSetOf3DObjects() = default;

  explicit QORMathSetOf3DObjects(long number) { QORMathSetOf3DObjects::SetNumberOfElements(number); }
  friend class QORMathGrid;

  template <class Element>
  Element* Elements() const {
    return reinterpret_cast<Element*>(const_cast<double*>(data.data()));
  }

  template <class Element>
  QORMathSetOf3DObjects(long number, const Element* elements) : QORMathSetOf3DObjects(number) {
    std::copy_n(elements, number, Elements<Element>());
  }

 private:
  long count = 0;
};

class QORMathSetOfPoints : public QORMathSetOf3DObjects {
 public:
  enum AffineSpace { AffinePoint, AffineLine, AffinePlane, AffineVolume };

  QORMathSetOfPoints() = default;

  explicit QORMathSetOfPoints(long number) : QORMathSetOf3DObjects(number) {}

  QORMathSetOfPoints(long number, const QORMathPoint* points) : QORMathSetOf3DObjects(number, points) {}

  long GetNumberOfPoints() const { return GetNumberOfElements(); }

  void SetNumberOfPoints(long number) { SetNumberOfElements(number); }

  QORMathPoint* GetPoints() const { return Elements<QORMathPoint>(); }

  QORMathPoint GetPoint(long index) const { return GetPoints()[index]; }

  void GetPoint(long index, QORMathPoint& out) const { out = GetPoint(index); }

  void SetPoint(const QORMathPoint& point, long index) { GetPoints()[index] = point; }

  void SetPoint(double x, double y, double z, long index) { SetPoint(QORMathPoint(x, y, z), index); }

  // The nearest elements: the first of equal distances. Without elements 0, and no index is written.
  double SquareDistanceTo(const QORMathPoint& point, long& index) const;
  double SquareDistanceTo(const QORMathSetOfPoints& other, long& index, long& otherIndex) const;

  double DistanceTo(const QORMathPoint& point, long& index) const { return std::sqrt(SquareDistanceTo(point, index)); }

  double DistanceTo(const QORMathSetOfPoints& other, long& index, long& otherIndex) const {
    return std::sqrt(SquareDistanceTo(other, index, otherIndex));
  }

  // What the points fill: a point, a line along v1, a plane along v1 and v2 with the normal v3, or space.
  AffineSpace GetAffineSpace(QORMathPoint& origin, QORMathVector& v1, QORMathVector& v2, QORMathVector& v3) const;
};

class QORMathSetOfVectors : public QORMathSetOf3DObjects {
 public:
  QORMathSetOfVectors() = default;

  explicit QORMathSetOfVectors(long number) : QORMathSetOf3DObjects(number) {}

  QORMathSetOfVectors(long number, const QORMathVector* vectors) : QORMathSetOf3DObjects(number, vectors) {}

  long GetNumberOfVectors() const { return GetNumberOfElements(); }

  void SetNumberOfVectors(long number) { SetNumberOfElements(number); }

  QORMathVector* GetVectors() const { return Elements<QORMathVector>(); }

  QORMathVector GetVector(long index) const { return GetVectors()[index]; }

  void GetVector(long index, QORMathVector& out) const { out = GetVector(index); }

  void SetVector(const QORMathVector& vector, long index) { GetVectors()[index] = vector; }

  void SetVector(double x, double y, double z, long index) { SetVector(QORMathVector(x, y, z), index); }
};

namespace numkit {
// The nearest of some points, the first of equal distances; 0 without points, and the index stays.
double SquareDistanceToNearest(const QORMathPoint* points, long count, const QORMathPoint& point, long& index);
double SquareDistanceToNearest(const QORMathPoint* points, long count, const QORMathPoint* others, long otherCount,
                               long& index, long& otherIndex);
}  // namespace numkit
