// How long typical systems take. Each is loaded anew: most solves of the modeler see their constraints once.
#include <benchmark/benchmark.h>

#include "solver/tests/trial.h"

using solver::Motion, solver::Point;
using trial::Session;

static const Point X(1, 0, 0), Y(0, 1, 0), Z(0, 0, 1);

static void Time(benchmark::State& state, Session& session, const std::vector<QORSolverSet*>& thrown,
                 const Motion& motion) {
  for (auto _ : state) {
    state.PauseTiming();
    for (auto* body : thrown) trial::Throw(body, motion);
    state.ResumeTiming();
    session.Solve();
  }
}

static void SeatBox(benchmark::State& state) {
  Session session;
  auto *ground = session.NewBody(1), *body = session.NewBody();
  for (const Point& n : {X, Y, Z})
    session.Tie(QORSolverCoincidence, session.AddPlane(ground, {}, n), session.AddPlane(body, {}, n))->SetAlign(1);
  double angle = double(state.range(0)) * M_PI / 180;
  Time(state, session, {body}, Motion::Rotation(angle * solver::Unit({1, 2, 3}), {120, 0, 0}));
}

BENCHMARK(SeatBox)->Arg(40)->Arg(180);

// Each link turns on the one before it; the whole chain is thrown about.
static void HingedChain(benchmark::State& state) {
  Session session;
  std::vector<QORSolverSet*> links = {session.NewBody(1)};
  for (int i = 0; i < state.range(0); ++i) {
    auto *last = links.back(), *next = links.emplace_back(session.NewBody());
    Point pin(40.0 * i, 0, 0);
    session.Tie(QORSolverCoincidence, session.AddLine(last, pin, Z), session.AddLine(next, pin, Z))->SetAlign(1);
    session.Tie(QORSolverCoincidence, session.AddPlane(last, pin, Z), session.AddPlane(next, pin, Z))->SetAlign(1);
  }
  links.erase(links.begin());
  std::mt19937 random(1);
  for (auto _ : state) {
    state.PauseTiming();
    for (auto* link : links) {
      auto number = [&] { return double(random() % 1000) / 1000 - 0.5; };
      trial::Throw(link, Motion::Rotation({number(), number(), number()}, {10 * number(), 0, 0}));
    }
    state.ResumeTiming();
    session.Solve();
  }
}

BENCHMARK(HingedChain)->Arg(10)->Arg(30)->Arg(60)->Unit(benchmark::kMillisecond);

// Twenty floors, all fixed if possible; the last one has to rise.
static void Stack(benchmark::State& state) {
  Session session;
  QORSolverSet* last = session.NewBody(1);
  QORSolverConstraint* gap = nullptr;
  for (int i = 1; i <= 20; ++i) {
    auto* next = session.NewBody();
    next->SetFixIfPossible(i);
    gap = session.Tie(QORSolverDistance, session.AddPlane(last, {0, 0, 10.0 * i}, Z),
                      session.AddPlane(next, {0, 0, 10.0 * i + 10}, Z), 10);
    last = next;
  }
  double height = 10;
  for (auto _ : state) {
    gap->SetValue(height = 24 - height);
    session.Solve();
  }
}

BENCHMARK(Stack)->Unit(benchmark::kMillisecond);

static void RandomSystems(benchmark::State& state) {
  unsigned seed = 0;
  for (auto _ : state) {
    state.PauseTiming();
    auto puzzle = std::make_unique<trial::Puzzle>(seed, 1 + int(seed % 4), double(state.range(0)) * M_PI / 180, 60);
    seed = (seed + 1) % 1000;
    state.ResumeTiming();
    puzzle->IsSolved();
    state.PauseTiming();
    puzzle = nullptr;
    state.ResumeTiming();
  }
}

BENCHMARK(RandomSystems)->Arg(10)->Arg(90)->Arg(170)->Unit(benchmark::kMillisecond);

// So many plates on each other, of which the last one should also lie on the first one.
static void Contradiction(benchmark::State& state) {
  Session session;
  std::vector<QORSolverSet*> plates = {session.NewBody(1)};
  auto lay = [&](QORSolverSet* upper, QORSolverSet* lower) {
    session.Tie(QORSolverCoincidence, session.AddPlane(lower, {0, 0, 10}, Z), session.AddPlane(upper, {}, Z));
  };
  for (int i = 0; i < state.range(0); ++i) {
    auto* next = session.NewBody();
    next->SetFixIfPossible(0);
    lay(next, plates.back());
    plates.push_back(next);
  }
  session.Solve();
  lay(plates.back(), plates[1]);
  for (auto _ : state) benchmark::DoNotOptimize(session.Clashes({}));
}

BENCHMARK(Contradiction)->Arg(100)->Arg(300)->Unit(benchmark::kMillisecond);
