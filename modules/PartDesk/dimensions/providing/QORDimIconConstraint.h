#pragma once
// The cell that one constraint has in the icon palette of an element. Whoever draws the icon holds it; the last release
// frees the cell.
#include "NumKit/QORMathPoint.h"
#include "system/component.h"

class QORDimIconConstraint : public qor::Object {
  QOR_CLASS(QORDimIconConstraint, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  virtual bool IsCollapsed() const = 0;  // the whole palette: no icon is drawn
  // The place of the palette, and of the cell in it: pixels to the right and up.
  virtual void GetIconPosition(QORMathPoint& point, int* pixelOffset) = 0;
};
