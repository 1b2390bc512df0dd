#include <benchmark/benchmark.h>

#include "NumKit/QORMathAxis.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORPrimitives.h"
#include "scene/Picked.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORVisManager.h"
#include "scene/viewers/QORViewer.h"

// A block with a hole, shaded and with its edges, in 640 × 480 pixels.
struct Solid {
  Solid() {
    QORMathAxis axis({30, 20, -5}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    solid = qor::CombineBodies(factory, qor::Combination::Remove, qor::CreateBox(factory, {0, 0, 0}, {60, 40, 20}),
                               qor::CreateCylinder(factory, axis, 10, 30));
    QORPathElement path(solid);
    QOR3DViewpoint* space = viewer.GetMain3DViewpoint();
    space->SetSightDirection({-0.82f, -0.37f, -0.43f});
    space->SetUpDirection({0, 0, 1});
    QORVisManager::GetVisManager()->AttachTo(&path, space, {QORI3DGeoVisu::ClassId()});
    viewer.Reframe();
  }

  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBody_var solid;
  QORViewer viewer{nullptr, "viewer"};
};

static void DrawSolid(benchmark::State& state) {
  Solid scene;
  for (auto _ : state) {
    scene.viewer.Touch();
    benchmark::DoNotOptimize(scene.viewer.GetImage().GetPixels());
  }
}

BENCHMARK(DrawSolid)->Unit(benchmark::kMillisecond);

static void PickAfterAChange(benchmark::State& state) {
  Solid scene;
  for (auto _ : state) {
    scene.viewer.Touch();
    benchmark::DoNotOptimize(scene.viewer.Pick(320, 240).point);
  }
}

BENCHMARK(PickAfterAChange)->Unit(benchmark::kMillisecond);
