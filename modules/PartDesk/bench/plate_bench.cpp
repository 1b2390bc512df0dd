// A plate with so many holes, each a sketch on its top face and a pocket, beside the same booleans called on the
// modelling kernel directly.
#include <benchmark/benchmark.h>
#include <BRepAlgoAPI_Cut.hxx>
#include <BRepPrimAPI_MakeBox.hxx>
#include <BRepPrimAPI_MakeCylinder.hxx>

#include <cmath>
#include <memory>
#include <sstream>

#include "NumKit/QORMathAxis.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/testing/models.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/history/turn.h"
#include "commands/scenarios/driver.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"
#include "scene/viewers/QORViewer.h"

namespace {
using Feature = QORISpecObject_var;

struct Holes {
  explicit Holes(benchmark::State& state) : number(int(state.range(0))), side(int(std::ceil(std::sqrt(number)))) {}

  QORMathPoint2D Place(int hole) const { return {10. * (hole / side) + 5, 10. * (hole % side) + 5}; }

  int number, side;
};

struct BarePlate : Holes {
  using Holes::Holes;

  TopoDS_Shape Block(double thickness) const { return BRepPrimAPI_MakeBox(10. * side, 10. * side, thickness).Solid(); }

  TopoDS_Shape Drill(const TopoDS_Shape& plate, int hole, double radius = 3) const {
    double x, y;
    Place(hole).GetCoord(x, y);
    return BRepAlgoAPI_Cut(plate, BRepPrimAPI_MakeCylinder(gp_Ax2({x, y, 0}, gp::DZ()), radius, 30).Solid()).Shape();
  }
};

struct Plate : Holes {
  explicit Plate(benchmark::State& state) : Holes(state) {
    Feature base = neighbours::MakeSketch(part, QORIPrtPart_var(part)->GetReferencePlanes()[1]);
    double edge = 10. * side;
    QORMathPoint2D corners[] = {{0, 0}, {edge, 0}, {edge, edge}, {0, edge}};
    for (int i = 0; i < 4; ++i) QORI2DWFFactory_var(base)->CreateLine(corners[i], corners[(i + 1) % 4]);
    block = neighbours::MakeSwept("Pad", base);
    part->Update(nullptr);
    for (int hole = 0; hole < number; ++hole) {
      Feature top = QORIMfBRepFactory_var(model.container)->CreateFsurOnKeyword(block, MfKeyTop, model.container);
      QORISketch_var sketch = neighbours::MakeSketch(part, top);
      QORMathPoint origin;
      QORMathDirection h, v;
      sketch->GetPosition(origin, h, v);
      double x, y;
      Place(hole).GetCoord(x, y);
      QORMathVector place = QORMathPoint(x, y, origin.GetZ()) - origin;
      QORI2DWFFactory_var(sketch)->CreateCircle({place * h, place * v}, 3);
      last = neighbours::MakeSwept("Pocket", sketch);
      neighbours::SetParameter(last, "FirstLength", 0);
      neighbours::SetParameter(last, "SecondLength", 30);
    }
  }

  // A hole adds one face, or two when it ends within the plate.
  void Verify(benchmark::State& state) const {
    if (QORIPrtPart_var(part)->GetMainToolBody()->cells(2).Size() < 6 + number)
      state.SkipWithError("holes are missing");
  }

  PartModel model;
  Feature part = model.MakePart("Part"), block, last;
};

struct ShownPlate : Plate {
  explicit ShownPlate(benchmark::State& state) : Plate(state) {
    part->Update(nullptr);
    qor::Turn::Get().Follow([&] { editor = QORFrmEditor::Open(model.document); });
    Show();
  }

  ~ShownPlate() {
    qor::Turn::Get().Input([&] { editor->Close(); });
  }

  void Show() {
    QORApplication::MainApplication()->Idle();
    QORViewer::GetCurrentViewer()->GetImage();
  }

  std::ostringstream log;
  qor::Driver driver{log};
  QORFrmEditor* editor = nullptr;
};

void BuildBarePlate(benchmark::State& state) {
  BarePlate bare(state);
  for (auto _ : state) {
    TopoDS_Shape plate = bare.Block(20);
    for (int hole = 0; hole < bare.number; ++hole) plate = bare.Drill(plate, hole);
  }
}

void BuildPlate(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    auto plate = std::make_unique<Plate>(state);
    state.ResumeTiming();
    plate->part->Update(nullptr);
    state.PauseTiming();
    plate->Verify(state);
    plate = nullptr;
    state.ResumeTiming();
  }
}

void ChangeThickness(benchmark::State& state) {
  Plate plate(state);
  plate.part->Update(nullptr);
  double thickness = 15;
  for (auto _ : state) {
    neighbours::SetParameter(plate.block, "FirstLength", thickness += 0.01);
    plate.part->Update(nullptr);
  }
}

void CutBareHole(benchmark::State& state) {
  BarePlate bare(state);
  TopoDS_Shape plate = bare.Block(20);
  for (int hole = 1; hole < bare.number; ++hole) plate = bare.Drill(plate, hole);
  for (auto _ : state) bare.Drill(plate, 0);
}

void ChangeLastHoleAndShow(benchmark::State& state) {
  ShownPlate plate(state);
  double depth = 5;
  for (auto _ : state) {
    neighbours::SetParameter(plate.last, "SecondLength", depth += 0.01);
    plate.part->Update(nullptr);
    plate.Show();
  }
}

void TurnView(benchmark::State& state) {
  ShownPlate plate(state);
  if (state.range(1)) QORMMUIServices::PutIntoCSO(Feature(QORIPrtPart_var(plate.part)->GetMainTool()));
  plate.Show();
  for (auto _ : state) {
    QORViewer::GetCurrentViewer()->TurnView(0.01f, 0);
    plate.Show();
  }
}

void Sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgName("holes")->Arg(10)->Arg(50)->Arg(200)->Unit(benchmark::kMillisecond);
}
}  // namespace

BENCHMARK(BuildBarePlate)->Apply(Sizes);
BENCHMARK(BuildPlate)->Apply(Sizes);
BENCHMARK(ChangeThickness)->Apply(Sizes);
BENCHMARK(CutBareHole)->Apply(Sizes);
BENCHMARK(ChangeLastHoleAndShow)->Apply(Sizes);
BENCHMARK(TurnView)
    ->ArgNames({"holes", "selected"})
    ->ArgsProduct({{10, 50, 200}, {0, 1}})
    ->Unit(benchmark::kMillisecond);
