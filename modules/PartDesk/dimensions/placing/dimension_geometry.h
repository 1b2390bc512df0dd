#pragma once
// Where a dimension stands according to the elements of its constraint.
#include "PartKernel/constraints/dimensions/QORDimMath.h"

namespace qor {
struct ConstraintElements {
  QORBaseUnknown_var elements[3];
  int type = 0;                             // of the constraint
  int direction = 0;                        // in a sketch: 1 measures along its first axis, 2 along the second
  const double* parameters[2] = {};         // on the curves; null: where they are nearest
  const QORMathDirection* hinge = nullptr;  // of an angle in space
  double angle = 0;                         // between a line and a plane, in radians, and its sector
  int sector = 1;
};

void ComputeLinearDimension(const ConstraintElements& constraint, QORDimMath& geometry);
void ComputeAngularDimension(const ConstraintElements& constraint, QORDimMath& geometry);

// How far off the elements a dimension stands until somebody drags it: some third of the size, in few steps.
double GetDefaultOffset(double size);
}  // namespace qor
