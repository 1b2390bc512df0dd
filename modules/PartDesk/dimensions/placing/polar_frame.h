#pragma once
// Angles and radii are placed in a frame around their centre: how far out, and at which angle from the middle between
// the two witness rays.
//
// Two lines that cross make four sectors. A constraint that reads the angle a as stored may also read 180° − a, 180° +
// a or 360° − a. Eight records tell for each how the rays and the middle between them point, since each sector can be
// drawn on both sides of the centre.
#include "NumKit/QORMathPlane.h"

class QORDimMath;

namespace qor {
struct SectorRecord {
  int a, b, bisector;  // signs
  int code;            // its place in the table
  int sector;          // of the constraint, 1 to 4
};

const SectorRecord& GetSectorRecord(int code);         // only the last three bits count
const SectorRecord& GetFirstSectorRecord(int sector);  // the one that a constraint of that sector starts with
// The record that stands for a text at the angle, where the first witness ray lies at the angle of the ray.
const SectorRecord& ChooseSectorRecord(double rayAngle, double textAngle, int code);

class PolarFrame {
 public:
  // Where the text stands; the angle is in degrees.
  struct Place {
    double offset, angle;
  };

  static PolarFrame ByWitnesses(const QORDimMath& geometry);
  static PolarFrame BySector(const QORDimMath& geometry, int code);

  QORMathPoint At(double radius, double angle) const;
  Place Locate(const QORMathPoint& point) const;  // the offset counts from the base radius

  double AngleOf(const QORMathPoint& point) const { return Locate(point).angle; }

  double RadiusOf(double offset) const { return std::abs(radius + offset); }

  double GetRadius() const { return radius; }

  const QORMathDirection& GetFirstRay() const { return a; }

  const QORMathDirection& GetSecondRay() const { return b; }

  QORMathDirection GetMiddle() const { return plane.GetFirstDirection(); }

  // Whether the point lies between the rays or opposite, 0, or beside them, 1.
  int SectorOf(const QORMathPoint& point) const;

 private:
  PolarFrame(const QORDimMath& geometry, const QORMathDirection& a, const QORMathDirection& b,
             const QORMathDirection& middle);
  QORMathDirection a, b;
  QORMathPlane plane;
  QORMathDirection firstWitness;
  double radius;  // that of an offset of 0
};
}  // namespace qor
