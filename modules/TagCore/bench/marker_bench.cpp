// What it costs to look through a camera on which so many markers were drawn.
#include <benchmark/benchmark.h>

#include <sstream>

#include "TagCore/plane/QORMarkerController.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/QORFrmLayout.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/QORISpecObject.h"
#include "scene/QORFrm3DCamera.h"
#include "scene/QORFrmCameraEvents.h"
#include "scene/QORIPersistentCamera.h"

static void ActivateCamera(benchmark::State& state) {
  std::ostringstream log;
  qor::Driver driver(log);
  driver.Do("new QORProduct Frame");
  QORIPersistentCamera_var document = QORFrmEditor::GetCurrentEditor()->GetDocument();
  qor::Turn& turn = qor::Turn::Get();
  auto controller = qor::Take(new QORMarkerController(QORViewer::GetCurrentViewer(), QORMarkerController::Over3D));
  QORICamera_var cameras[2];
  turn.Input([&] {
    for (QORICamera_var& camera : cameras)
      camera = QORIPersistentCamera_var(QORBaseUnknown_var(document))
                   ->AddCamera(qor::Take<QORI3DCamera>(new QORFrm3DCamera));
    for (int i = 0; i < state.range(0); ++i)
      controller->AddMarker(QOR2DMarkerLine, {double(i % 50), double(i / 50), 60, 0}, 2, "");
  });
  auto look = [&](const QORICamera_var& camera) {
    QORFrmLayout::GetCurrentLayout()->GetCallbackManager()->DispatchCallbacks(QORFrmCameraEvents::CAMERA_ACTIVATED,
                                                                              nullptr, camera.Get());
  };
  for (auto _ : state)
    for (const QORICamera_var& camera : cameras) turn.Input([&] { look(camera); });
  controller->DetachController();
  driver.Do("close");
}

BENCHMARK(ActivateCamera)->ArgName("markers")->Arg(100)->Arg(1000)->Unit(benchmark::kMillisecond);
