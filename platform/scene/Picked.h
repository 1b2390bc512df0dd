#pragma once
// What lies under a pixel of a viewer.
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathPoint.h"
#include "commands/dialogs/QORCommand.h"
#include "scene/displays/QORGraphicPathElement.h"
#include "scene/displays/QORRepPath.h"

namespace qor {
struct Picked {
  float x = 0, y = 0;                 // the pixel, from the lower left corner
  int modifier = 0;                   // the keys, as QORInteractiveNotification::Modifier
  QORViewpoint* viewpoint = nullptr;  // in which the rest is told
  QORMathPoint eye;                   // the ray through the pixel
  QORMathDirection sight{0, 0, -1};

  QORRepPath_var reps;      // empty over empty space, as all that follows
  QORPathElement_var path;  // a QORGraphicPathElement
  bool isBorder = false;    // of a plane, through which one looks
  QORMathPoint point;       // where the ray meets what was picked
  double pixelSize = 0;     // model units for one pixel there
  QORMathDirection normal;  // towards the viewer
  Weak<QORCommand> father;  // to whom its owner wants picks told
};
}  // namespace qor
