// What recording a frame costs beside drawing it and writing its bytes, and what a long movie keeps in memory.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "FrameGrab/recording/FrameGrabManager.h"
#include "ReelCore/QORMMediaXGrab.h"
#include "features/paths/QORPathElement.h"
#include "geometry/QORBodyOperations.h"
#include "geometry/QORPrimitives.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/displays/QORVisManager.h"

// A block in a viewer, and a file for its movie.
struct Scene {
  Scene(int width, int height) : viewer(nullptr, "viewer", 0, width, height) {
    QORPathElement path(block);
    QORVisManager::GetVisManager()->AttachTo(&path, viewer.GetMain3DViewpoint(), {QORI3DGeoVisu::ClassId()});
    viewer.GetMain3DViewpoint()->SetSightDirection({-0.82f, -0.37f, -0.43f});
    viewer.Reframe();
  }

  ~Scene() { std::filesystem::remove(file); }

  std::unique_ptr<QORPixelImage> Draw() {
    viewer.Touch();
    float width, height;
    viewer.GetGraphicSize(&width, &height);
    return std::unique_ptr<QORPixelImage>(viewer.GetSupport()->GrabPixelImage(0, 0, width, height));
  }

  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBody_var block = qor::CreateBox(factory, {0, 0, 0}, {60, 40, 20});
  QORViewer viewer;
  const std::string file = std::filesystem::temp_directory_path() / ("bench-" + std::to_string(getpid()) + ".avi");
};

static void DrawAndWrite(benchmark::State& state) {
  Scene scene(640, 480);
  std::ofstream movie(scene.file, std::ios::binary);
  for (auto _ : state) {
    auto image = scene.Draw();
    movie.write(reinterpret_cast<const char*>(image->GetPixels()), 3 * 640 * 480);
  }
}

static void Record(benchmark::State& state) {
  Scene scene(640, 480);
  FrameGrabManager manager(&scene.viewer);
  if (manager.StartRecording(scene.file.c_str(), 1, 25, 640, 480) != S_OK) state.SkipWithError("no movie");
  for (auto _ : state) manager.AddImageFrame(scene.Draw().get());
}

// As the dialog does, which may take a part of the screen instead.
static void RecordGrabs(benchmark::State& state) {
  Scene scene(640, 480);
  QORInteractiveApplication application;
  QORMMediaXGrab grab(&application, &scene.viewer);
  FrameGrabManager manager(&scene.viewer);
  manager.StartRecording(scene.file.c_str(), 1, 25, 640, 480);
  for (auto _ : state) {
    scene.viewer.Touch();
    manager.AddImageFrame(std::unique_ptr<QORPixelImage>(grab.GetImageGrabFromLastSelection()).get());
  }
}

BENCHMARK(DrawAndWrite)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK(Record)->Iterations(200)->Unit(benchmark::kMillisecond);
BENCHMARK(RecordGrabs)->Iterations(200)->Unit(benchmark::kMillisecond);

static double MemoryInKilobytes() {
  long whole = 0, resident = 0;
  std::ifstream("/proc/self/statm") >> whole >> resident;
  return double(resident) * double(sysconf(_SC_PAGESIZE)) / 1024;
}

// The counter tells by how much the second thousand frames made the program larger.
static void LongMovie(benchmark::State& state) {
  Scene scene(160, 120);
  FrameGrabManager manager(&scene.viewer);
  manager.StartRecording(scene.file.c_str(), 1, 25, 160, 120);
  double before = 0;
  for (auto _ : state)
    for (int frame = 0; frame < 2000; ++frame) {
      if (frame == 1000) before = MemoryInKilobytes();
      manager.AddImageFrame(scene.Draw().get());
    }
  state.counters["grownKilobytes"] = MemoryInKilobytes() - before;
}

BENCHMARK(LongMovie)->Iterations(1)->Unit(benchmark::kMillisecond);
