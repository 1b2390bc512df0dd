#pragma once
// A path that was picked in a viewer. Asked for, and searched for, it gives the place of the pick.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "features/paths/QORPathElement.h"
#include "scene/QORGraphicElementIntersection.h"
#include "scene/QORGraphicElementNormale.h"

class QORGraphicPathElement
    : public qor::Answers<QORPathElement, QORGraphicElementIntersection, QORGraphicElementNormale> {
  QOR_CLASS(QORGraphicPathElement, QORPathElement)
  static constexpr bool CreatedByName = false;

  explicit QORGraphicPathElement(const QORPathElement& path) : Answers(&path) {}  // a copy, with the place it may have

  QORGraphicPathElement(const QORPathElement& path, const QORMathPoint& point, const QORMathDirection& normal,
                        double pixelSize = 0);

  QORMathPoint GetIntersection() override;
  double GetPixelSize() override;
  QORMathDirection GetNormale() override;
};
