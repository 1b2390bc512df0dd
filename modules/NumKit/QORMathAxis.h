#pragma once
// An axis system: an origin and three orthonormal directions, right- or left-handed.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"

class QORMathAxis {
 public:
  constexpr QORMathAxis() = default;  // the canonical one
  QORMathAxis(const QORMathPoint& o, const QORMathVector& u, const QORMathVector& v,
              const QORMathVector& w);  // raises ColinearDirections

  QORMathPoint GetOrigin() const { return origin; }

  void GetOrigin(QORMathPoint& out) const { out = origin; }

  void SetOrigin(const QORMathPoint& value) { origin = value; }

  QORMathDirection GetFirstDirection() const { return first; }

  QORMathDirection GetSecondDirection() const { return second; }

  QORMathDirection GetThirdDirection() const { return third; }

  void GetFirstDirection(QORMathVector& out) const { out = first; }

  void GetSecondDirection(QORMathVector& out) const { out = second; }

  void GetThirdDirection(QORMathVector& out) const { out = third; }

  void GetDirections(QORMathVector& u, QORMathVector& v, QORMathVector& w) const {
    u = first;
    v = second;
    w = third;
  }

  // Orthogonal directions are kept, otherwise only the first one is. False: they span no space, nothing changes.
  bool SetDirections(const QORMathVector& u, const QORMathVector& v, const QORMathVector& w);

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output

 private:
  QORMathVector first{1, 0, 0}, second{0, 1, 0}, third{0, 0, 1};
  QORMathPoint origin;
};

inline constexpr QORMathAxis QORMathOIJK;
