// Saving and loading a document of 10,000 features that hold numbers, texts and links to their neighbours.
#include <benchmark/benchmark.h>

#include <filesystem>

#include "features/QORICatalogManager.h"
#include "features/QORICompoundContainer.h"
#include "features/QORIFactoryOfContainers.h"
#include "features/QORIPersistent.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/startups.h"

static const qor::CatalogBuilder catalog("Bench.feat", [](const QORIContainer_var& container) {
  auto startUp = CreateStartUp("Item", "Item", "QORISpecObject", container, "", nullptr);
  for (const char* name : {"Length", "Width", "Height"}) startUp->AddAttribute(name, tk_double, sp_IN);
  startUp->AddAttribute("Note", tk_string, sp_NEUTRAL);
  startUp->AddAttribute("Parts", tk_list, tk_component, sp_IN);
  startUp->AddAttribute("Near", tk_list, tk_specobject, sp_NEUTRAL);
});

namespace {
struct Saved {
  Saved() {
    QORIFactoryOfContainers_var factory = document->GetCompoundContainer();
    QORIContainer_var container = factory->CreateContainer("BenchCont", "QORIContainer", "QORFeatCont");
    QORICatalogManager_var(container)->OpenCatalog("Bench.feat", "QORIContainer");
    auto startUp = FindStartUp("QORISpecObject", "Item", "Item", container);
    std::vector<QORISpecObject_var> made;
    for (int i = 0; i < 10000; ++i) {
      auto item = qor::Take(startUp->Instanciate("", container, 0));
      for (const char* name : {"Length", "Width", "Height"}) item->GetAttribute(name)->SetDouble(i * 0.1);
      item->GetAttribute("Note")->SetString("Item of the row");
      for (int back : {1, 2, 100})
        if (i >= back) item->GetAttribute("Near")->SetSpecObject(made[i - back]);
      if (i % 10) made[i - i % 10]->GetAttribute("Parts")->SetSpecObject(item);
      made.push_back(item);
    }
    QORIPersistent_var(document)->SaveAs(path.c_str(), 0);
  }

  ~Saved() { std::filesystem::remove(path); }

  std::string path = std::filesystem::temp_directory_path() / "bench.BenchPlan";
  QORDocument* document = QORDocument::Create("", "BenchPlan");
};

Saved& Document() {
  static Saved saved;
  return saved;
}
}  // namespace

static void SaveDocument(benchmark::State& state) {
  QORIPersistent_var document = Document().document;
  for (auto _ : state) document->Save();
}

static void LoadDocument(benchmark::State& state) {
  const char* path = Document().path.c_str();
  for (auto _ : state) {
    auto* document = QORDocument::Create("", "BenchPlan");
    QORIPersistent_var(document)->Load(path, 0);
    state.PauseTiming();
    document->Close();
    state.ResumeTiming();
  }
}

BENCHMARK(SaveDocument)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadDocument)->Unit(benchmark::kMillisecond);
