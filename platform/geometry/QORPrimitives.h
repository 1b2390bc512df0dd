#pragma once
// Simple solids and swept profiles. The journal is told where each face comes from; null stands for the one set for all
// operators.
#include "NumKit/QORMathPlane.h"
#include "geometry/QORBody.h"
#include "geometry/QORGeoFactory.h"
class QORMathAxis;
class QORMathLine;
class QORZRKJournalList;

namespace qor {
QORBody_var CreateBox(const QORGeoFactory_var&, const QORMathPoint& corner, const QORMathPoint& opposite,
                      QORZRKJournalList* = nullptr);
// These stand on the origin of the axis system; their axis is its third direction.
QORBody_var CreateCylinder(const QORGeoFactory_var&, const QORMathAxis&, double radius, double height,
                           QORZRKJournalList* = nullptr);
QORBody_var CreateCone(const QORGeoFactory_var&, const QORMathAxis&, double lowRadius, double highRadius, double height,
                       QORZRKJournalList* = nullptr);
QORBody_var CreateSphere(const QORGeoFactory_var&, const QORMathAxis&, double radius, QORZRKJournalList* = nullptr);
QORBody_var CreateTorus(const QORGeoFactory_var&, const QORMathAxis&, double majorRadius, double minorRadius,
                        QORZRKJournalList* = nullptr);

// The planes by which the flat faces of a swept sketch are placed. What people draw on a face counts from its plane, so
// that must not move when the outline is drawn anew, begins elsewhere or runs the other way round.
struct SweptSketch {
  QORMathPlane profile;  // in which the profile lies: the faces at the ends have this plane, carried along
  QORMathPlane sides;    // each side counts from where its origin is seen, upwards along its normal
};

// The profile drawn along the vector or turned about the axis, in radians. Faces and closed flat wires give solids,
// with holes where one wire lies in another, and are one where they touch along a line; open wires give sheets. Without
// a sketch, planes follow the outline. A prism is flush with the walls of the body beside it that it just misses.
QORBody_var CreatePrism(const QORGeoFactory_var&, const QORBody_var& profile, const QORMathVector& along,
                        QORZRKJournalList* = nullptr, const SweptSketch* = nullptr, const QORBody_var& beside = {});
QORBody_var CreateRevolution(const QORGeoFactory_var&, const QORBody_var& profile, const QORMathLine& axis,
                             double angle, QORZRKJournalList* = nullptr, const SweptSketch* = nullptr);
}  // namespace qor
