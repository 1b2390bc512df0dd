#pragma once
// Base of primitives that take another shape for each view, such as arrows that keep their size on the screen. The
// representation is told by its maker how much room they need.
#include "scene/QORGraphicPrimitive.h"

class QORDynamicGP : public QORGraphicPrimitive {
  QOR_CLASS(QORDynamicGP, QORGraphicPrimitive)
  static constexpr bool CreatedByName = false;
};
