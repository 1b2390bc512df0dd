// How long people wait for a large sketch to settle: a plate with so many holes, each with its radius and its place.
#include <benchmark/benchmark.h>

#include "PartKernel/testing/models.h"
#include "knowledge/outside/QORI2DAxis.h"
#include "knowledge/outside/QORI2DWFFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/making.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"

namespace {
using Feature = QORISpecObject_var;

constexpr double Length = 250;

struct Plate : PartModel {
  explicit Plate(int holes) : sketch(neighbours::MakeSketch(MakePart())), draw(sketch) {
    constexpr int InRow = 20;
    const double height = 10 * (holes / InRow + 2);
    const QORMathPoint2D corners[] = {{0, 0}, {Length, 0}, {Length, height}, {0, height}};
    for (int i = 0; i < 4; ++i) {
      sides.push_back(draw->CreateLine(corners[i], corners[(i + 1) % 4]));
      const QORI2DAxis_var axis = QORISketch_var(sketch)->GetAxis();
      Tie(i % 2 ? QOR2DCstType_Vertical : QOR2DCstType_Horizontal, sides[i],
          i % 2 ? axis->GetVDirection() : axis->GetHDirection());
    }
    length = Tie(QOR2DCstType_Length, sides[0]);
    Tie(QOR2DCstType_Length, sides[1]);
    for (int i = 0; i < holes; ++i) {
      const Feature hole = draw->CreateCircle({10. + 10 * (i % InRow), 10. + 10 * (i / InRow)}, 3);
      Tie(QOR2DCstType_Radius, hole);
      Tie(QOR2DCstType_Distance, hole, sides[0]);
      Tie(QOR2DCstType_Distance, hole, sides[3]);
    }
    neighbours::MakeSwept("Pad", sketch);  // which is to keep its holes
    sketch->Update(nullptr);
  }

  Feature Tie(int type, const Feature& one, const Feature& other = nullptr) {
    return draw->CreateConstraint(one, other, nullptr, type, 0, 0);
  }

  // Answers whether that was refused.
  bool Type(double value) {
    neighbours::ReadConstraint(length).SetValue(value);
    sketch->MarkForRebuild();
    QORError* error = qor::Guard([&] { sketch->Update(nullptr); });
    Flush(error);
    return error;
  }

  Feature sketch, length;
  QORI2DWFFactory_var draw;
  std::vector<Feature> sides;
};
}  // namespace

static void ChangeLength(benchmark::State& state) {
  Plate plate(int(state.range(0)));
  double more = 10;
  for (auto _ : state) {
    if (plate.Type(Length + more)) state.SkipWithError("The length was refused.");
    more = 30 - more;
  }
}

static void TypeRefusedLength(benchmark::State& state) {
  Plate plate(int(state.range(0)));
  for (auto _ : state)
    if (!plate.Type(Length / 5)) state.SkipWithError("Holes came out of the plate.");
}

static void TypeContradictingLength(benchmark::State& state) {
  Plate plate(int(state.range(0)));
  plate.Tie(QOR2DCstType_Distance, plate.sides[1], plate.sides[3]);
  for (auto _ : state)
    if (!plate.Type(Length + 10)) state.SkipWithError("The plate has two lengths.");
}

BENCHMARK(ChangeLength)->Arg(50)->Arg(300)->Unit(benchmark::kMillisecond);
BENCHMARK(TypeRefusedLength)->Arg(50)->Arg(300)->Unit(benchmark::kMillisecond);
BENCHMARK(TypeContradictingLength)->Arg(50)->Arg(300)->Unit(benchmark::kMillisecond);
