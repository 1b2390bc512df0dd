#pragma once
#include "scene/Picked.h"
#include "scene/manipulators/QORManipulator.h"
#include "scene/render/RayRender.h"
#include "scene/viewers/QORViewer.h"

// What a viewer remembers of the mouse from one event to the next.
struct QORViewer::Mouse {
  bool pressed = false, moved = false;
  bool trapping = false;            // a trap is being drawn
  float x = -99, y = -99;           // where it was last; at first beside the picture
  bool isHere = false;              // and still is
  qor::Picked start;                // of the press
  qor::Weak<QORManipulator> held;   // that is being dragged
  qor::Weak<QORManipulator> taker;  // of what lies under the mouse
  bool wasTaken = false;            // by one that may be gone since
  qor::Picked over;
  qor::Weak<QORManipulator> dropTaker;  // over which something is dragged
  unsigned allowed = 0;                 // effects of a drop, as long as something is dragged over the viewer
};
