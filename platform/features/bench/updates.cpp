// A part of some thousand features in bodies of a hundred: what one change costs must not grow with the part.
#include <benchmark/benchmark.h>

#include "features/LifeCycleObject.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/journal/Journal.h"
#include "features/startups.h"

namespace {
struct Part {
  explicit Part(int count) {
    QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
    container = factory->CreateContainer("BenchFeatures", "QORIContainer", "QORFeatCont");
    auto startUp = CreateStartUp("Bench", "BenchFeature", "QORISpecObject", container, "", nullptr);
    startUp->AddAttribute("Children", tk_list, tk_component, sp_IN);
    startUp->AddAttribute("Input", tk_specobject, sp_IN);
    startUp->AddAttribute("Value", tk_double, sp_IN);
    auto make = [&] { return qor::Take(startUp->Instanciate("", container, 0)); };
    root = make();
    children = QORISpecAttrAccess_var(root)->GetKey("Children");
    value = QORISpecAttrAccess_var(root)->GetKey("Value");
    auto input = QORISpecAttrAccess_var(root)->GetKey("Input");
    QORISpecObject_var body;
    for (int i = 0; i < count; ++i) {
      if (i % 100 == 0) QORISpecAttrAccess_var(root)->Append(children, body = make());
      QORISpecObject_var next = make();
      if (i % 100) QORISpecAttrAccess_var(next)->SetSpecObject(input, last);
      QORISpecAttrAccess_var(body)->Append(children, last = next);
    }
    root->Update(nullptr);
  }

  ~Part() {
    features::Journal::Get().Forget(0, features::Journal::Get().Begin());
    features::Journal::Get().Abort();
    LifeCycleObject_var(document)->remove(1);
  }

  void Change() { QORISpecAttrAccess_var(last)->SetDouble(value, next += 1); }

  QORDocument* document = QORDocument::Create("", "BenchDocument");
  QORIContainer_var container;
  QORISpecObject_var root, last;
  QORISpecAttrKey_var children, value;
  double next = 0;
};

void UpdateOfNothing(benchmark::State& state) {
  Part part(int(state.range(0)));
  for (auto _ : state) part.root->Update(nullptr);
}

void UpdateAfterOneChange(benchmark::State& state) {
  Part part(int(state.range(0)));
  for (auto _ : state) {
    part.Change();
    part.root->Update(nullptr);
  }
}

void UpdateOfEverything(benchmark::State& state) {
  Part part(int(state.range(0)));
  for (auto _ : state) {
    for (auto& feature : part.container->ListMembers("QORISpecObject")) QORISpecObject_var(feature)->MarkForRebuild();
    part.root->Update(nullptr);
  }
}

void UndoAndRedoOneChange(benchmark::State& state) {
  Part part(int(state.range(0)));
  auto& journal = features::Journal::Get();
  int step = journal.Begin();
  part.Change();
  part.root->Update(nullptr);
  journal.Commit();
  for (auto _ : state) {
    journal.Undo(step, step);
    journal.Redo(step, step);
  }
}

void MakeFeatures(benchmark::State& state) {
  for (auto _ : state) Part part(int(state.range(0)));
}

BENCHMARK(UpdateOfNothing)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(UpdateAfterOneChange)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(UpdateOfEverything)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
BENCHMARK(UndoAndRedoOneChange)->Arg(1000)->Arg(10000)->Unit(benchmark::kMicrosecond);
BENCHMARK(MakeFeatures)->Arg(1000)->Arg(10000)->Unit(benchmark::kMillisecond);
}  // namespace
