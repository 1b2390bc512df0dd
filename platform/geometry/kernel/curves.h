#pragma once
#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <TopoDS_Edge.hxx>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPlane.h"
#include "geometry/QORCircle.h"
#include "geometry/QOREdgeCurve.h"
#include "geometry/QORLine.h"
#include "geometry/kernel/pcurves.h"

// What all curves of the kernel share; how they are evaluated is told below.
class QORZRKCurve : public qor::kernel::KernelObject<QORCurve> {
  QOR_CLASS(QORZRKCurve, QORZRKObject)

  QORZRKCurve(const Handle(Geom_Curve) & curve, const QORCrvLimits& range) : curve(curve), range(range) {}

  QORCrvLimits limits() override { return range; }

  int isClosed() override;
  QORMathBox box() override;
  void Write(qor::kernel::Record&) const override;

  const Handle(Geom_Curve) curve;
  const QORCrvLimits range;

 protected:
  void EvaluateKernel(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) const;
};

class QORZRKEdgeCurve : public qor::Answers<QORZRKCurve, QOREdgeCurve> {
  QOR_CLASS(QORZRKEdgeCurve, QORZRKCurve)

  QORZRKEdgeCurve(const Handle(Geom_Curve) & curve, const QORCrvLimits& range, const TopoDS_Edge& edge)
      : Answers(curve, range), edge(edge) {}

  QORListValQORGeometry_var curves() override;

  QORCrvParam toReference(const QORCrvParam& parameter) override { return parameter; }

  QORPCurve_var nextPCurve(const QORSurface_var& surface, const QORPCurve_var& previous) override;
  // The p-curve that is this very curve of the kernel, else the first one on the surface.
  QORPCurve_var ImageOn(const QORSurface_var& surface, const Handle(Geom2d_Curve) &);

 private:
  using Images = std::vector<qor::kernel::Ref<QORZRKPCurve>>;
  const Images& ImagesOn(const QORSurface_var&);
  std::vector<Handle(Geom2d_Curve)> KernelImagesOn(const Handle(Geom_Surface) &) const;

  const TopoDS_Edge edge;
  std::vector<std::pair<Handle(Geom_Surface), Images>> images;  // made when first asked for
};

namespace qor::kernel {
// Straight, round and other curves, on their own and of an edge.
template <class Base>
class LineOn : public Answers<Base, QORLine> {
 public:
  using Answers<Base, QORLine>::Answers;
  QORMathPoint GetOrigin() override;
  QORMathDirection GetDirection() override;
};

template <class Base>
class CircleOn : public Answers<Base, QORCircle> {
 public:
  using Answers<Base, QORCircle>::Answers;
  QORMathPlane plane() override;
  double radius() override;
};

template <class Base>
class FreeOn : public Base {
 public:
  using Base::Base;

  void evaluate(int command, const QORCrvParam& parameter, QORCrvEvalLocal& local) override {
    this->EvaluateKernel(command, parameter, local);
  }
};
}  // namespace qor::kernel

class QORZRKLine : public qor::kernel::LineOn<QORZRKCurve> {
  QOR_CLASS(QORZRKLine, QORZRKCurve)
  using LineOn::LineOn;
};

class QORZRKCircle : public qor::kernel::CircleOn<QORZRKCurve> {
  QOR_CLASS(QORZRKCircle, QORZRKCurve)
  using CircleOn::CircleOn;
};

class QORZRKFreeCurve : public qor::kernel::FreeOn<QORZRKCurve> {
  QOR_CLASS(QORZRKFreeCurve, QORZRKCurve)
  using FreeOn::FreeOn;
};

class QORZRKEdgeLine : public qor::kernel::LineOn<QORZRKEdgeCurve> {
  QOR_CLASS(QORZRKEdgeLine, QORZRKEdgeCurve)
  using LineOn::LineOn;
};

class QORZRKEdgeCircle : public qor::kernel::CircleOn<QORZRKEdgeCurve> {
  QOR_CLASS(QORZRKEdgeCircle, QORZRKEdgeCurve)
  using CircleOn::CircleOn;
};

class QORZRKFreeEdgeCurve : public qor::kernel::FreeOn<QORZRKEdgeCurve> {
  QOR_CLASS(QORZRKFreeEdgeCurve, QORZRKEdgeCurve)
  using FreeOn::FreeOn;
};

namespace qor::kernel {
// A new object of the class that the curve is.
QORZRKCurve* NewCurve(const Handle(Geom_Curve) &, const QORCrvLimits&);
QORZRKEdgeCurve* NewEdgeCurve(const TopoDS_Edge&);
}  // namespace qor::kernel
