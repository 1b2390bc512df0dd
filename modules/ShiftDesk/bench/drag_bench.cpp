// What one step of a drag costs among so many components, without the picture.
#include <benchmark/benchmark.h>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/testing/models.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "features/QORInit.h"
#include "products/QORIAProduct.h"
#include "products/services.h"
#include "scene/QORI3DCompass.h"

static void DragAmongComponents(benchmark::State& state) {
  PartModel block;
  block.MakePart("Block");
  QORDocument* document = QORDocument::Create("Blocks", "QORProduct");
  QORInit_var(QORBaseUnknown_var(document))->Init(0);
  QORIProduct_var root = VMKGiveDocRootProduct(QORBaseUnknown_var(document)),
                  part = VMKGiveDocRootProduct(QORBaseUnknown_var(block.document)), last;
  for (int i = 0; i < state.range(0); ++i) last = QORIAProduct_var(root)->AddComponent(part);
  QORFrmEditor* editor = nullptr;
  qor::Turn::Get().Input([&] { editor = QORFrmEditor::Open(document); });
  QORPathElement path;
  path.AddChildElement(root);
  path.AddChildElement(last);
  QORI3DCompass* compass = editor->GetCompass();
  qor::Turn::Get().BeginGesture();  // a drag is one step to undo
  qor::Turn::Get().Input([&] {
    compass->PutOn(&path);
    compass->BeginMove({});
  });
  double x = 0;
  for (auto _ : state)
    qor::Turn::Get().Input([&] { compass->Move(QORMathTransformation(QORMathVector(x += 0.1, 0, 0))); });
  qor::Turn::Get().Input([&] { compass->EndMove({}); });
  qor::Turn::Get().EndGesture();
  qor::Turn::Get().Input([&] { editor->Close(); });
}

BENCHMARK(DragAmongComponents)->ArgName("components")->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);
