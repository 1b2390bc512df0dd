#include "scene/tests/Solid.h"

#include "NumKit/QORMathAxis.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORPrimitives.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORVisManager.h"

SolidTest::SolidTest() : factory(qor::CreateGeoFactory()) {
  QORMathAxis axis({30, 20, -5}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
  solid = qor::CombineBodies(factory, qor::Combination::Remove, qor::CreateBox(factory, {0, 0, 0}, {60, 40, 20}),
                             qor::CreateCylinder(factory, axis, 10, 30));
  path = qor::Take(new QORPathElement(solid));
  QOR3DViewpoint* space = viewer.GetMain3DViewpoint();
  space->SetSightDirection({-0.82f, -0.37f, -0.43f});
  space->SetUpDirection({0, 0, 1});
  QORVisManager::GetVisManager()->AttachTo(path, space, {QORI3DGeoVisu::ClassId()});
  viewer.Reframe();
}

std::array<int, 3> SolidTest::ColorAt(float x, float y) {
  const unsigned char* pixel = viewer.GetImage().GetPixel(int(x), int(y));
  return {pixel[0], pixel[1], pixel[2]};
}
