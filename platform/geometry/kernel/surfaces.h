#pragma once
#include <Geom_Surface.hxx>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathPlane.h"
#include "geometry/QORBSplineSurface.h"
#include "geometry/QORCone.h"
#include "geometry/QORCylinder.h"
#include "geometry/QORMathNonLinearTransformation.h"
#include "geometry/QORNonLinearTransfoSurface.h"
#include "geometry/QORPlane.h"
#include "geometry/QORRevolutionSurface.h"
#include "geometry/QORSphere.h"
#include "geometry/QORTabulatedCylinder.h"
#include "geometry/QORTorus.h"
#include "geometry/kernel/QORZRKObject.h"

// What all surfaces of the kernel share.
class QORZRKSurface : public qor::kernel::KernelObject<QORSurface> {
  QOR_CLASS(QORZRKSurface, QORZRKObject)

  explicit QORZRKSurface(const Handle(Geom_Surface) & surface) : surface(surface) {}

  ~QORZRKSurface() override;
  QORSurLimits limits() override;
  QORCurve_var iso(int direction, double parameter) override;
  int isA(int type) override;
  QORMathBox box() override;
  void Write(qor::kernel::Record&) const override;

  // What the faces of a body cover of the second parameter. Cylinders and cones read their ends from the newest body
  // that still lives: after an undo the former one counts again.
  struct Cover {
    const QORZRKObject* body;  // null: the last one, which is deleted
    double low, high;
  };

  Cover Covered() const;
  void Uncover(const QORZRKObject& body);  // it is going to be deleted

  const Handle(Geom_Surface) surface;
  std::vector<Cover> covers;
};

class QORZRKPlane : public qor::Answers<QORZRKSurface, QORPlane> {
  QOR_CLASS(QORZRKPlane, QORZRKSurface)
  using Answers::Answers;
  QORMathPlane GetMathPlane() override;
};

// Everything but planes: evaluated by the kernel.
class QORZRKFreeSurface : public QORZRKSurface {
  QOR_CLASS(QORZRKFreeSurface, QORZRKSurface)
  using QORZRKSurface::QORZRKSurface;
  QORMathPoint point(const QORSurParam& parameter) override;
  void derivatives(const QORSurParam& parameter, QORMathVector& alongU, QORMathVector& alongV) override;
  QORMathDirection normal(const QORSurParam& parameter) override;
  int invertsPoints() override;
  int invert(const QORMathPoint& point, QORSurParam& parameter) override;
};

class QORZRKCylinder : public qor::Answers<QORZRKFreeSurface, QORCylinder> {
  QOR_CLASS(QORZRKCylinder, QORZRKFreeSurface)
  using Answers::Answers;
  QORMathAxis GetAxis() override;
  double radius() override;

  double start() override { return Covered().low; }

  double end() override { return Covered().high; }
};

class QORZRKCone : public qor::Answers<QORZRKFreeSurface, QORCone> {
  QOR_CLASS(QORZRKCone, QORZRKFreeSurface)
  using Answers::Answers;
  QORMathAxis GetAxis() override;

  QORMathPoint apex() override { return GetAxis().GetOrigin(); }

  double semiAngle() override;
  double complementAngle() override;
  double GetStartRadius() override;

  double reference() override { return (start() + end()) / 2; }

  double start() override;
  double end() override;

 private:
  QORCrvLimits Heights() const;  // of the covered part above the apex, along the kernel's own axis
};

class QORZRKSphere : public qor::Answers<QORZRKFreeSurface, QORSphere> {
  QOR_CLASS(QORZRKSphere, QORZRKFreeSurface)
  using Answers::Answers;
  QORMathAxis GetAxis() override;
  double radius() override;
};

class QORZRKTorus : public qor::Answers<QORZRKFreeSurface, QORTorus> {
  QOR_CLASS(QORZRKTorus, QORZRKFreeSurface)
  using Answers::Answers;
  QORMathAxis GetAxis() override;
  double radius() override;
  double majorRadius() override;
};

class QORZRKRevolutionSurface : public qor::Answers<QORZRKFreeSurface, QORRevolutionSurface> {
  QOR_CLASS(QORZRKRevolutionSurface, QORZRKFreeSurface)
  using Answers::Answers;
  QORMathAxis GetAxis() override;
};

class QORZRKTabulatedCylinder : public qor::Answers<QORZRKFreeSurface, QORTabulatedCylinder> {
  QOR_CLASS(QORZRKTabulatedCylinder, QORZRKFreeSurface)
  using Answers::Answers;
  QORMathDirection direction() override;
};

class QORZRKBSplineSurface : public qor::Answers<QORZRKFreeSurface, QORBSplineSurface> {
  QOR_CLASS(QORZRKBSplineSurface, QORZRKFreeSurface)
  using Answers::Answers;
};

// The kernel works on a copy that follows it where faces are; points come from what it is made of.
class QORZRKNonLinearTransfoSurface : public qor::Answers<QORZRKFreeSurface, QORNonLinearTransfoSurface> {
  QOR_CLASS(QORZRKNonLinearTransfoSurface, QORZRKFreeSurface)

  QORZRKNonLinearTransfoSurface(const Handle(Geom_Surface) & copy, QORZRKSurface* base,
                                const QORMathNonLinearTransformation& deformation)
      : Answers(copy), base(base), deformation(deformation) {}

  QORSurface_var baseSurface() override { return qor::kernel::HandleOf<QORSurface>(+base); }

  const QORMathNonLinearTransformation& transformation() override { return deformation; }

  QORMathPoint point(const QORSurParam& parameter) override { return deformation.Eval(base->point(parameter)); }

  std::vector<QORZRKObject*> Uses() const override { return {base}; }

  void Write(qor::kernel::Record&) const override;

 private:
  qor::kernel::Ref<QORZRKSurface> base;
  QORMathNonLinearTransformation deformation;
};
