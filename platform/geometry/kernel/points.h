#pragma once
#include "NumKit/QORMathPoint.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORCurve.h"
#include "geometry/QORPointOnCurve.h"
#include "geometry/QORPointOnSurface.h"
#include "geometry/QORSurface.h"
#include "geometry/kernel/QORZRKObject.h"

class QORZRKPoint : public qor::kernel::KernelObject<QORCartesianPoint> {
  QOR_CLASS(QORZRKPoint, QORZRKObject)

  explicit QORZRKPoint(const QORMathPoint& point) : point(point) {}

  QORMathPoint GetPoint() override { return point; }

  QORMathBox box() override;
  void Write(qor::kernel::Record&) const override;

 private:
  QORMathPoint point;
};

class QORZRKPointOnCurve : public qor::kernel::KernelObject<QORPointOnCurve> {
  QOR_CLASS(QORZRKPointOnCurve, QORZRKObject)

  QORZRKPointOnCurve(const QORCurve_var& carrier, const QORCrvParam& place) : carrier(carrier), place(place) {}

  QORMathPoint GetPoint() override { return carrier->point(place); }

  QORCurve_var curve() override { return carrier; }

  QORCrvParam parameter() override { return place; }

  QORMathBox box() override;
  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

 private:
  QORCurve_var carrier;
  QORCrvParam place;
};

class QORZRKPointOnSurface : public qor::kernel::KernelObject<QORPointOnSurface> {
  QOR_CLASS(QORZRKPointOnSurface, QORZRKObject)

  QORZRKPointOnSurface(const QORSurface_var& carrier, const QORSurParam& place) : carrier(carrier), place(place) {}

  QORMathPoint GetPoint() override { return carrier->point(place); }

  QORSurface_var surface() override { return carrier; }

  QORSurParam parameter() override { return place; }

  QORMathBox box() override;
  std::vector<QORZRKObject*> Uses() const override;
  void Write(qor::kernel::Record&) const override;

 private:
  QORSurface_var carrier;
  QORSurParam place;
};

// The point of a vertex, with the points that it was made from.
class QORZRKMacroPoint : public qor::kernel::KernelObject<QORPoint> {
  QOR_CLASS(QORZRKMacroPoint, QORZRKObject)

  explicit QORZRKMacroPoint(const QORMathPoint& point) : point(point) {}

  QORMathPoint GetPoint() override { return point; }

  QORMathBox box() override;
  std::vector<QORZRKObject*> Uses() const override;

  void Include(const QORPoint_var& made);

  std::vector<QORPoint_var> points;

 private:
  QORMathPoint point;
};
