#pragma once
// Two surfaces taken as one: what class they are together, and where its point, line and plane are. The motions that
// leave both in place decide that. Whoever gets an element deletes it.
#include "TolSurf/association/QORMathRGE.h"
#include "system/lists.h"

class QORMathComputeRGE {
 public:
  // Null when one of them has no class.
  static QORMathRGE* ComputeRGE(const QORMathRGE* a, const QORMathRGE* b);
  // Of QORMathRGE pointers, after taking repeated ones out. A single one is answered itself and stays the caller's; of
  // none, null.
  static QORMathRGE* ComputeRGE(QORRawCollPV& elements);

  using Spherical = QORMathSphericalRGE;
  using Planar = QORMathPlanarRGE;
  using Cylindrical = QORMathCylindricalRGE;
  using Revolute = QORMathRevoluteRGE;
  using Prismatic = QORMathPrismaticRGE;
  using Complex = QORMathComplexRGE;

  static QORMathRGE* Compute(const Spherical&, const Spherical&);
  static QORMathRGE* Compute(const Spherical&, const Planar&);
  static QORMathRGE* Compute(const Spherical&, const Cylindrical&);
  static QORMathRGE* Compute(const Spherical&, const Revolute&);
  static QORMathRGE* Compute(const Spherical&, const Prismatic&);
  static QORMathRGE* Compute(const Spherical&, const Complex&);
  static QORMathRGE* Compute(const Planar&, const Planar&);
  static QORMathRGE* Compute(const Planar&, const Cylindrical&);
  static QORMathRGE* Compute(const Planar&, const Revolute&);
  static QORMathRGE* Compute(const Planar&, const Prismatic&);
  static QORMathRGE* Compute(const Planar&, const Complex&);
  static QORMathRGE* Compute(const Cylindrical&, const Cylindrical&);
  static QORMathRGE* Compute(const Cylindrical&, const Revolute&);
  static QORMathRGE* Compute(const Cylindrical&, const Prismatic&);
  static QORMathRGE* Compute(const Cylindrical&, const Complex&);
  static QORMathRGE* Compute(const Revolute&, const Revolute&);
  static QORMathRGE* Compute(const Revolute&, const Prismatic&);
  static QORMathRGE* Compute(const Revolute&, const Complex&);
  static QORMathRGE* Compute(const Prismatic&, const Prismatic&);
  static QORMathRGE* Compute(const Prismatic&, const Complex&);
  static QORMathRGE* Compute(const Complex&, const Complex&);
};
