#pragma once
// Points that a spline runs through, with its directions at both ends.
#include <vector>

class QORMathSetOfPointsNDTwoTangents {
 public:
  using Coordinates = std::vector<double>;  // two on a surface, three in space

  explicit QORMathSetOfPointsNDTwoTangents(int dimension) : dimension(dimension) {}

  int GetDimension() const { return dimension; }

  std::vector<Coordinates> points;
  Coordinates firstTangent, lastTangent;  // empty: as the points suggest

 private:
  int dimension;
};
