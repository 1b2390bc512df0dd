#pragma once
// Maps that bend space round an axis or straighten it again, with other transformations before and after.
#include <vector>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathTransformation.h"
#include "NumKit/plane/QORMathTransformation2D.h"

class QORMathNonLinearTransformation {
 public:
  // Angles about the axis are taken within one turn that ends here. What lies across this angle has no sound image.
  static constexpr double HighestAngle = 0.95 * QOR2PI;

  explicit QORMathNonLinearTransformation(const std::vector<double>& coefs);  // as GetCoef gives them

  void Eval(const double* coordinates, double* image, double highestAngle = HighestAngle) const;
  QORMathPoint Eval(const QORMathPoint& point, double highestAngle = HighestAngle) const;

  void ComposeRight(const QORMathTransformation& first) { before = before * first; }

  void ComposeLeft(const QORMathTransformation& last) { after = last * after; }

  bool IsMirror() const;  // turns right-handed frames into left-handed ones

  std::vector<double> GetCoef() const;

 protected:
  enum Kind { Straighten = 1, Bend };  // the numbers stand in documents

  QORMathNonLinearTransformation(Kind kind, double ratio) : kind(kind), ratio(ratio) {}

 private:
  Kind kind;
  double ratio;
  QORMathTransformation before, after;
};

// From what is folded about the third direction: (x, y, z) becomes (r, ratio * angle, z).
class QORMathCylindricDeformationFolded : public QORMathNonLinearTransformation {
 public:
  explicit QORMathCylindricDeformationFolded(double ratio) : QORMathNonLinearTransformation(Straighten, ratio) {}
};

// From what is flat: x becomes the distance from the axis, ratio * y the angle about it.
class QORMathCylindricDeformationUnfolded : public QORMathNonLinearTransformation {
 public:
  explicit QORMathCylindricDeformationUnfolded(double ratio) : QORMathNonLinearTransformation(Bend, ratio) {}
};

// The same in a plane across the axis.
class QORMathNonLinearTransformation2D {
 public:
  explicit QORMathNonLinearTransformation2D(const std::vector<double>& coefs);

  void Eval(const double* coordinates, double* image) const;

  void ComposeRight(const QORMathTransformation2D& first);  // applied before
  void ComposeLeft(const QORMathTransformation2D& last);    // applied after

  std::vector<double> GetCoef() const;

 protected:
  QORMathNonLinearTransformation2D(const QORMathNonLinearTransformation& inSpace, double highestAngle)
      : inSpace(inSpace), highestAngle(highestAngle) {}

 private:
  QORMathNonLinearTransformation inSpace;
  double highestAngle;
};

class QORMathCylindricDeformationFolded2D : public QORMathNonLinearTransformation2D {
 public:
  QORMathCylindricDeformationFolded2D(double ratio, double highestAngle)
      : QORMathNonLinearTransformation2D(QORMathCylindricDeformationFolded(ratio), highestAngle) {}
};

class QORMathCylindricDeformationUnFolded2D : public QORMathNonLinearTransformation2D {
 public:
  QORMathCylindricDeformationUnFolded2D(double ratio, double highestAngle)
      : QORMathNonLinearTransformation2D(QORMathCylindricDeformationUnfolded(ratio), highestAngle) {}
};
