#pragma once
// A viewer of a plane.
#include "scene/viewers/QORViewer.h"

class QORNavigation2DViewer : public QORViewer {
  QOR_CLASS(QORNavigation2DViewer, QORViewer)
  static constexpr bool CreatedByName = false;
  QORNavigation2DViewer(QORDialog* parent, const QORString& name, unsigned long style = 0, int width = 640,
                        int height = 480, int = 0);

  // What stands in the upper left corner stays there.
  void SetGraphicSize(float width, float height) override;

  // Of a pixel, counted from the lower left corner.
  QORMathPoint2Df GetModelCoordinates(const QORMathPoint2Df& pixel) const;
};
