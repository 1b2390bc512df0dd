// What stands between the Del key and its dialog when an element has so many children.
#include <benchmark/benchmark.h>

#include <memory>
#include <sstream>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/testing/models.h"
#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"
#include "PartVerbs/services/QORMcoHighlightList.h"
#include "PartVerbs/services/QORMcoPathTools.h"
#include "commands/clipboard/QORCCP_Actor.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"

namespace {
using Objects = QORListValQORBaseUnknown_var;

// Sketches on one plane.
struct CrowdedPlane {
  explicit CrowdedPlane(int count) {
    for (int i = 0; i < count; ++i) neighbours::MakeSketch(part, plane);
    qor::Turn::Get().Follow([&] { QORFrmEditor::Open(model.document); });
  }

  ~CrowdedPlane() {
    qor::Turn::Get().Input([] { QORFrmEditor::GetCurrentEditor()->Close(); });
  }

  std::ostringstream log;
  qor::Driver driver{log};
  PartModel model;
  QORISpecObject_var part = model.MakePart("Part"), plane = QORIPrtPart_var(part)->GetReferencePlanes()[1];
};

void BM_ListChildren(benchmark::State& state) {
  CrowdedPlane crowded(int(state.range(0)));
  for (auto _ : state) {
    Objects selection{crowded.plane}, children;
    QORMcoRelationsAnalyse::ComputeChildren(selection, children, QORMcoRelationsAnalyse::AllLevels);
    if (children.Size() != state.range(0)) state.SkipWithError("children are missing");
  }
}

void BM_ShowChildren(benchmark::State& state) {
  CrowdedPlane crowded(int(state.range(0)));
  Objects selection{crowded.plane}, children;
  QORMcoRelationsAnalyse::ComputeChildren(selection, children, QORMcoRelationsAnalyse::AllLevels);
  for (auto _ : state) {
    Objects paths;
    QORMcoPathTools::BuildPaths(children, nullptr, paths);
    QORMcoHighlightList shown;
    shown.Set(paths);
  }
}

// All of them are selected at once, and read as the clipboard does.
void BM_SelectedChildren(benchmark::State& state) {
  CrowdedPlane crowded(int(state.range(0)));
  Objects selection{crowded.plane}, children, paths;
  QORMcoRelationsAnalyse::ComputeChildren(selection, children, QORMcoRelationsAnalyse::AllLevels);
  QORMcoPathTools::BuildPaths(children, nullptr, paths);
  QORCSO& cso = *QORFrmEditor::GetCurrentEditor()->GetCSO();
  for (const QORBaseUnknown_var& path : paths) cso.AddElement(path, 0);
  for (auto _ : state) {
    QORCCP_Actor actor;
    actor.Initialization();
    actor.ReadCSO(1);
    Objects parents;
    QORMcoRelationsAnalyse::ComputeUnsharedParents(children, parents, QORMcoRelationsAnalyse::AllLevels);
  }
}
}  // namespace

BENCHMARK(BM_ListChildren)->Arg(1000)->Arg(2000)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_ShowChildren)->Arg(1000)->Arg(2000)->Unit(benchmark::kMillisecond);
BENCHMARK(BM_SelectedChildren)->Arg(1000)->Arg(2000)->Unit(benchmark::kMillisecond);
