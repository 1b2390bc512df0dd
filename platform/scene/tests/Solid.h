#pragma once
// A block of 60 × 40 × 20 millimetres with a hole of radius 10 through its middle, in a viewer of 640 × 480 pixels.
#include <gtest/gtest.h>

#include "features/QORISpecObject.h"
#include "geometry/QORBody.h"
#include "scene/viewers/QORViewer.h"

struct SolidTest : testing::Test {
  SolidTest();
  std::array<int, 3> ColorAt(float x, float y);  // from the lower left corner

  QORGeoFactory_var factory;
  QORBody_var solid;
  QORPathElement_var path;
  QORViewer viewer{nullptr, "viewer"};
};
