#pragma once
#include "NumKit/QORMathTransformation1D.h"
#include "geometry/operators/QORCloneManager.h"
class QORMathNonLinearTransformation;
class QORMathTransformation2D;
QOR_DECLARE(QORPCurve)
QOR_DECLARE(QORSurface)

namespace qor::kernel {
class Bending;
}

// Copies and moves in one go, or bends.
class QORTransfoManager : public QORCloneManager {
 public:
  QORTransfoManager(const QORMathTransformation& transformation, const QORGeoFactory_var& factory, int type = 0)
      : QORCloneManager(transformation, factory, type) {}

  // Of bent bodies, surfaces and p-curves may be given an image, see Add. The manager makes all others.
  QORTransfoManager(const QORMathNonLinearTransformation& transformation, const QORGeoFactory_var& factory);

  // How parameters turn into those of the given image. Where an edge is missed that way, its place on the image is
  // worked out anew.
  void SetTransfoUV(const QORSurface_var& surface, const QORMathTransformation2D& map);
  void SetTransfoW(const QORPCurve_var& curve, const QORMathTransformation1D& map);

  const QORMathNonLinearTransformation* GetMathNonLinearTransformation() const;  // null when it only moves

 protected:
  void Prepare(const QORGeometry_var& body) override;

 private:
  QORTransfoManager(qor::kernel::Bending* bending, const QORGeoFactory_var& factory);

  qor::kernel::Bending* bending = nullptr;
  std::unordered_map<const QORBaseUnknown*, QORMathTransformation1D> along;
};
