// What dimensions cost among so many others: one step of a drag, and drawing them all.
#include <benchmark/benchmark.h>

#include <sstream>

#include "NumKit/QORMathAxis.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartDesk/dimensions/drawing/QORCstDimRep.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/testing/models.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "features/paths/QORPathElement.h"
#include "knowledge/outside/QORI2DConstraint.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/making.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/viewers/QORViewer.h"

namespace {
// A pad of 20, and beside it a sketch of lines, each with its length, in which somebody works.
struct Dimensioned {
  explicit Dimensioned(int count) {
    QORISpecObject_var plane = QORIPrtPart_var(part)->GetReferencePlanes()[1];
    QORISpecObject_var base = neighbours::MakeSketch(part, plane), sketch = neighbours::MakeSketch(part, plane);
    QORMathPoint2D corners[] = {{0, 0}, {-10, 0}, {-10, 10}, {0, 10}};
    for (int i = 0; i < 4; ++i) QORI2DWFFactory_var(base)->CreateLine(corners[i], corners[(i + 1) % 4]);
    neighbours::MakeSwept("Pad", base);
    QORI2DWFFactory_var drawing = sketch;
    for (int i = 0; i < count; ++i) {
      double x = i % 20 * 30, y = i / 20 * 30;
      QORBaseUnknown_var line = drawing->CreateLine({x, y}, {x + 20, y});
      constraints.push_back(drawing->CreateConstraint(line, nullptr, nullptr, QOR2DCstType_Length, 1, 0));
    }
    part->Update(nullptr);
    qor::Turn::Get().Follow([&] { QORFrmEditor::Open(model.document); });
    driver.Do("doubleclick Part\\PartBody\\Sketch.2");
    driver.Do("select");
    driver.Do("view top");
    Show();
  }

  ~Dimensioned() {
    qor::Turn::Get().Input([] { QORFrmEditor::GetCurrentEditor()->Close(); });
  }

  void Show() {
    QORApplication::MainApplication()->Idle();
    QORViewer::GetCurrentViewer()->GetImage();
  }

  std::ostringstream log;
  qor::Driver driver{log};
  PartModel model;
  QORISpecObject_var part = model.MakePart("Part");
  std::vector<QORISpecObject_var> constraints;
};

void StepOfADrag(benchmark::State& state) {
  Dimensioned shown(int(state.range(0)));
  QORI3DGeoVisu_var display = shown.constraints.back();
  double offset = 5;
  for (auto _ : state) {
    qor::Turn::Get().Input([&] {
      QORCstDimRep::SafeCast(display->GetRep())
          ->Drag(QORMathAxis({0, offset += 0.001, 0}, QORMathI, QORMathJ, QORMathK));
    });
    QORApplication::MainApplication()->Idle();
  }
}

BENCHMARK(StepOfADrag)->Name("one step of a drag among dimensions")->Arg(5)->Arg(500)->Unit(benchmark::kMicrosecond);

void DrawAll(benchmark::State& state) {
  Dimensioned shown(int(state.range(0)));
  for (auto _ : state) {
    QORViewer::GetCurrentViewer()->GetMain3DViewpoint()->Touch();
    QORViewer::GetCurrentViewer()->GetImage();
  }
}

BENCHMARK(DrawAll)->Name("picture of dimensions")->Arg(50)->Arg(500)->Unit(benchmark::kMillisecond);
}  // namespace
