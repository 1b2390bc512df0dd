#pragma once
#include "system/component.h"
class QORMathPoint;
QOR_DECLARE(QORBody)
QOR_DECLARE(QORIOrientation)

// Answered by selected faces, and through them by their planes.
class QORIOrientation : public QORBaseUnknown {
  QOR_INTERFACE(QORIOrientation, QORBaseUnknown, "408250db-d229-49dd-a4d8-cc40f9770439", "QORGeometricObjects")

  // 1 when the surface normal points out of the body's material, -1 when into it. An empty body: the object's own.
  virtual int GetOrientation(const QORBody_var& body) = 0;
  virtual QORMathPoint GetCenter(const QORBody_var& body) = 0;  // a characteristic point of the face
  QORMathPoint GetOrientationPoint(const QORBody_var& body);    // the same
};
QOR_HANDLE(QORIOrientation)
