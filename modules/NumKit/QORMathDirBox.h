#pragma once
// A cone that bounds directions, or nothing at all.
#include "NumKit/QORMathDirection.h"

class QORMathDirBox {
 public:
  QORMathDirBox() = default;  // empty

  QORMathDirBox(const QORMathDirection& axis, double halfAngle) : axis(axis), halfAngle(halfAngle), empty(false) {}

  QORMathDirBox(const QORMathDirBox& other) {  // the values of an empty cone are not carried on
    if (!other.empty) *this = other;
  }

  QORMathDirBox& operator=(const QORMathDirBox&) = default;

  bool IsEmpty() const { return empty; }

  void SetToEmpty() { empty = true; }

  QORMathDirection GetPosition() const { return axis; }

  void GetPosition(QORMathDirection& out) const { out = axis; }

  void SetPosition(const QORMathDirection&);

  double GetSize() const { return halfAngle; }

  void SetSize(double angle);  // kept within 0 and pi

  void AddInside(const QORMathDirection&);
  void SetToUnion(const QORMathDirBox&, const QORMathDirBox&);
  bool IsIntersecting(const QORMathDirBox&) const;
  bool IsContaining(const QORMathDirection&) const;
  bool IsContaining(const QORMathDirBox&) const;

  void Dump(std::ostream* stream = nullptr) const;  // null: the standard output
  friend std::ostream& operator<<(std::ostream&, const QORMathDirBox&);

 private:
  QORMathDirection axis{0, 0, 1};
  double halfAngle = 0;
  bool empty = true;
};
