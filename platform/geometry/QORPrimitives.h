#pragma once
// Simple solids.
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"
class QORMathAxis;

namespace qor {
QORBody_var CreateBox(const QORGeoFactory_var&, const QORMathPoint& corner, const QORMathPoint& opposite);
// These stand on the origin of the axis system; their axis is its third direction.
QORBody_var CreateCylinder(const QORGeoFactory_var&, const QORMathAxis&, double radius, double height);
QORBody_var CreateCone(const QORGeoFactory_var&, const QORMathAxis&, double lowRadius, double highRadius,
                       double height);
QORBody_var CreateSphere(const QORGeoFactory_var&, const QORMathAxis&, double radius);
QORBody_var CreateTorus(const QORGeoFactory_var&, const QORMathAxis&, double majorRadius, double minorRadius);
// The profile drawn along the vector: faces give solids, edges give sheets.
QORBody_var CreatePrism(const QORGeoFactory_var&, const QORBody_var& profile, const QORMathVector& along);
}  // namespace qor
