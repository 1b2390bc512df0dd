#pragma once
#include <Geom2d_Curve.hxx>

#include "geometry/QORMathNonLinearTransformation.h"
#include "geometry/QORNonLinearTransfoPCurve.h"
#include "geometry/QORPCircle.h"
#include "geometry/QORPLine.h"
#include "geometry/QORPSpline.h"
#include "geometry/QORSurface.h"
#include "geometry/kernel/QORZRKObject.h"

class QORZRKPCurve : public qor::kernel::KernelObject<QORPCurve> {
  QOR_CLASS(QORZRKPCurve, QORZRKObject)

  QORZRKPCurve(const QORSurface_var& carrier, const Handle(Geom2d_Curve) & curve, const QORCrvLimits& range)
      : carrier(carrier), curve(curve), range(range) {}

  QORSurface_var surface() override { return carrier; }

  QORCrvLimits limits() override { return range; }

  QORSurParam pointUV(const QORCrvParam& parameter) override;
  QORMathPoint point(const QORCrvParam& parameter) override;
  QORSurLimits box2D(const QORCrvLimits& range) override;
  QORPCurve_var transfer(const QORSurface_var& surface, const double (&by)[6], QORMathTransformation1D& map) override;
  QORMathBox box() override;
  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

  const QORSurface_var carrier;
  const Handle(Geom2d_Curve) curve;
  const QORCrvLimits range;
};

class QORZRKPLine : public qor::Answers<QORZRKPCurve, QORPLine> {
  QOR_CLASS(QORZRKPLine, QORZRKPCurve)
  using Answers::Answers;
};

class QORZRKPCircle : public qor::Answers<QORZRKPCurve, QORPCircle> {
  QOR_CLASS(QORZRKPCircle, QORZRKPCurve)
  using Answers::Answers;
  QORSurParam centre() override;
  double radius() override;
};

class QORZRKPSpline : public qor::Answers<QORZRKPCurve, QORPSpline> {
  QOR_CLASS(QORZRKPSpline, QORZRKPCurve)
  using Answers::Answers;
};

// The kernel works on a copy that follows it.
class QORZRKNonLinearTransfoPCurve : public qor::Answers<QORZRKPCurve, QORNonLinearTransfoPCurve> {
  QOR_CLASS(QORZRKNonLinearTransfoPCurve, QORZRKPCurve)

  QORZRKNonLinearTransfoPCurve(const QORSurface_var& carrier, const Handle(Geom2d_Curve) & copy, QORZRKPCurve* base,
                               const QORMathNonLinearTransformation2D& deformation)
      : Answers(carrier, copy, base->range), base(base), deformation(deformation) {}

  QORPCurve_var basePCurve() override { return qor::kernel::HandleOf<QORPCurve>(+base); }

  const QORMathNonLinearTransformation2D& transformation() override { return deformation; }

  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

 private:
  qor::kernel::Ref<QORZRKPCurve> base;
  QORMathNonLinearTransformation2D deformation;
};

namespace qor::kernel {
// A new object of the class that the p-curve is.
QORZRKPCurve* NewPCurve(const QORSurface_var&, const Handle(Geom2d_Curve) &, const QORCrvLimits&);
}  // namespace qor::kernel
