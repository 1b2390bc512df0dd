// How long the dialog on a library takes to open: about as many times longer as there are more materials.
#include <benchmark/benchmark.h>

#include <sstream>

#include "FinishModel/services/material_services.h"
#include "FinishView/dialogs/QORMatLibraryDialog.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/documents/QORDocument.h"
#include "knowledge/outside/QORIFamilyFeature.h"
#include "knowledge/outside/QORIMaterialDocument.h"
#include "scene/images/QORPixelImage.h"
#include "scene/viewers/QORViewer.h"

static void Fill(QORDocument* document, int count) {
  QORILibraryFeature_var library = qor::Take(QORIMaterialDocument_var(QORBaseUnknown_var(document))->GetRootFeature());
  QORIFamilyFeature_var family = qor::Take(library->GetFamily(1));
  QORPixelImage icon(16, 16, QORPixelImage::RGB);  // each byte is written by itself
  for (int i = 1; i < count; ++i) {
    QORIMaterialFeature_var material = qor::Take(CreateMaterial("Material", document));
    material->SetIcon(&icon);
    family->SetMaterial(material, 0);
  }
}

static void DialogOnLibrary(benchmark::State& state) {
  std::ostringstream log;
  qor::Driver driver(log);
  for (auto _ : state) {
    state.PauseTiming();
    driver.Do("new QORMaterial Library.QORMaterial");
    QORDocument* document = QORFrmEditor::GetCurrentEditor()->GetDocument();
    Fill(document, int(state.range(0)));
    state.ResumeTiming();
    qor::Turn::Get().Input([&] { (new QORMatLibraryDialog(document))->SetVisibility(QORDialog::Shown); });
    dynamic_cast<QORViewer*>(QORDialog::FindAnywhere("libraryDialog/viewer"))->GetImage();
    state.PauseTiming();
    driver.Do("press libraryDialog/Cancel");
    driver.Do("close");
    state.ResumeTiming();
  }
}

BENCHMARK(DialogOnLibrary)->Arg(50)->Arg(500)->Unit(benchmark::kMillisecond);
