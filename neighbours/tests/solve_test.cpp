// Random drawings: their constraints take the values of another drawing, and are to lead there.
#include "neighbours/sketch/settling/solve.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

#include "NumKit/QORMathConstants.h"
#include "knowledge/outside/sketch_codes.h"

using neighbours::Drawn, neighbours::Numbers, neighbours::Picture, neighbours::Relation;

namespace {
class Random {
 public:
  explicit Random(unsigned seed) : engine(seed) {}

  int Below(std::size_t end) { return int(engine() % end); }

  double Between(double low, double high) { return low + (high - low) * double(engine()) / 4294967296.0; }

 private:
  std::mt19937 engine;
};

// A chain of lines and of arcs that go on from them without a corner, with circles beside it.
struct Recipe {
  struct Link {
    bool isArc;
    double turn, size;  // an angle, then the length of a line or the radius of an arc
  };

  struct Round {
    int beside;  // a line
    double along, off, size;
  };

  explicit Recipe(Random& random) {
    int count = 3 + random.Below(10);
    for (int i = 0; i < count; ++i) {
      bool wasArc = i && links.back().isArc, isArc = i && !wasArc && !random.Below(4);
      double side = random.Below(2) ? 1 : -1, turn = random.Below(3) ? QORPIBY2 : random.Between(0.5, 2);
      links.push_back({isArc, !i || wasArc ? 0 : side * turn * (isArc ? 2 : 1), random.Between(10, 100)});
    }
    for (int i = 0; i < count / 3; ++i)
      if (int line = random.Below(links.size()); !links[std::size_t(line)].isArc) {
        double size = random.Between(5, 30), off = random.Below(2) ? size : random.Between(20, 90);  // or it touches
        rounds.push_back({line, random.Between(0.1, 0.9), off, size});
      }
  }

  Picture Draw() const;

  std::vector<Link> links;
  std::vector<Round> rounds;
};

Picture Recipe::Draw() const {
  Picture picture;
  auto add = [&](double x, double y) {
    picture.numbers.insert(picture.numbers.end(), {x, y});
    return int(picture.numbers.size()) - 2;
  };
  auto join = [&](Drawn::Shape shape, std::initializer_list<int> points) {
    auto& places = picture.elements.emplace_back(Picture::Element{shape, {}}).places;
    for (int point : points) places.insert(places.end(), {point, point + 1});
  };
  double x = 0, y = 0, heading = 0;
  int last = add(x, y);
  std::vector<std::array<double, 3>> starts;
  for (auto& [isArc, turn, size] : links) {
    if (isArc) {
      double side = turn > 0 ? 1 : -1, centreX = x - side * size * std::sin(heading),
             centreY = y + side * size * std::cos(heading);
      heading += turn;
      x = centreX + side * size * std::sin(heading);
      y = centreY - side * size * std::cos(heading);
      int centre = add(centreX, centreY), end = add(x, y);
      join(Drawn::Arc, {centre, side > 0 ? last : end, side > 0 ? end : last});
      picture.conditions.push_back({&neighbours::ArcIsRound, {int(picture.elements.size()) - 1, -1, -1}});
      last = end;
    } else {
      heading += turn;
      starts.push_back({x, y, heading});
      x += size * std::cos(heading);
      y += size * std::sin(heading);
      int end = add(x, y);
      join(Drawn::Line, {last, end});
      last = end;
    }
    if (isArc) starts.push_back({x, y, heading});
  }
  for (auto& [beside, along, off, size] : rounds) {
    auto [fromX, fromY, direction] = starts[std::size_t(beside)];
    double way = along * links[std::size_t(beside)].size, c = std::cos(direction), s = std::sin(direction);
    join(Drawn::Circle, {add(fromX + way * c - off * s, fromY + way * s + off * c)});
    picture.elements.back().places.push_back(int(picture.numbers.size()));
    picture.numbers.push_back(size);
  }
  picture.isHeld.resize(picture.numbers.size());
  return picture;
}

// Constraints that both drawings fulfil, with the values of the second one.
void Tie(Random& random, Picture& from, const Picture& to) {
  auto measure = [](const Picture& picture, const Picture::Condition& condition) {
    auto& [relation, elements, value, side] = condition;
    return relation->Measure(picture.Look(elements[0]), picture.Look(elements[1]), picture.Look(elements[2]));
  };
  std::size_t count = 5 + std::size_t(random.Below(36));
  for (int tries = 0; tries < 400 && from.conditions.size() < count; ++tries) {
    const Relation& relation = neighbours::Relations()[std::size_t(random.Below(neighbours::Relations().size()))];
    Picture::Condition made{&relation, {random.Below(from.elements.size()), -1, -1}};
    if (relation.chosen > 1) made.elements[1] = random.Below(from.elements.size());
    auto isSame = [&](const Picture::Condition& other) {
      auto a = other.elements, b = made.elements;
      return other.relation == made.relation && (a == b || (a[0] == b[1] && a[1] == b[0]));
    };
    if (relation.Fixes() || relation.chosen > 2 || made.elements[0] == made.elements[1] ||
        std::ranges::any_of(from.conditions, isSame))
      continue;
    auto fulfils = [&](const Picture& picture) {
      Numbers measured = measure(picture, made);
      double value = relation.value == Relation::None || measured.empty() ? 0 : measured[0];
      return !measured.empty() &&
             std::ranges::all_of(measured, [&](double one) { return std::abs(one - value) < 1e-9; });
    };
    if (!fulfils(from) || !fulfils(to)) continue;
    if (relation.value != Relation::None) made.value = measure(to, made)[0];
    from.conditions.push_back(made);
  }
}
}  // namespace

TEST(Solve, FindsDrawingsAgain) {
  int lost = 0;
  std::vector<unsigned> seeds(300);
  std::iota(seeds.begin(), seeds.end(), 0);
  seeds.push_back(50458);   // one circle turns past another one on the way
  seeds.push_back(102363);  // a circle of any size could shrink to nothing
  for (unsigned seed : seeds) {
    Random random(seed);
    Recipe recipe(random);
    Picture picture = recipe.Draw();
    for (int changed = seed % 2 ? 1 : 3; changed > 0; --changed)
      recipe.links[std::size_t(random.Below(recipe.links.size()))].size *= std::pow(10, random.Between(-1, 1));
    Tie(random, picture, recipe.Draw());
    lost += !neighbours::Solve(picture).conditions.empty();
  }
  EXPECT_EQ(lost, 0);
}

// Half a shaft with its axis: radii and lengths change in any order, also past their neighbours and like them. Whenever
// it can be drawn, it is the same as if it were drawn anew; else the shoulder that would vanish is told.
TEST(Solve, FollowsASteppedProfile) {
  int vanished = 0;
  for (unsigned seed = 0; seed < 60; ++seed) {
    Random random(seed);
    std::size_t steps = 3 + std::size_t(random.Below(6));
    double tilt = seed % 2 ? 0.4 : 0;
    Numbers radii, lengths;
    for (std::size_t i = 0; i < steps; ++i) {
      radii.push_back(10 + 5 * double(i % 2 ? random.Below(4) : 4 + random.Below(4)));
      lengths.push_back(5 + 5 * random.Below(12));
    }
    auto draw = [&] {
      Numbers numbers;
      auto add = [&](double x, double y) {
        numbers.insert(numbers.end(),
                       {x * std::cos(tilt) - y * std::sin(tilt), x * std::sin(tilt) + y * std::cos(tilt)});
      };
      double x = 0;
      add(x, 0);
      for (std::size_t i = 0; i < steps; ++i) {
        add(x, radii[i]);
        add(x += lengths[i], radii[i]);
      }
      add(x, 0);
      for (auto [alongX, alongY] : {std::pair(1, 0), {0, 1}}) {
        add(0, 0);
        add(alongX, alongY);
      }
      return numbers;
    };
    Picture picture{draw(), {}, {}, {}};
    int corners = 2 * int(steps) + 2, axis = corners, across = axis + 1;
    picture.isHeld.resize(std::size_t(2 * corners));
    picture.isHeld.resize(picture.numbers.size(), true);
    auto join = [&](int a, int b) { picture.elements.push_back({Drawn::Line, {2 * a, 2 * a + 1, 2 * b, 2 * b + 1}}); };
    for (int i = 0; i < corners; ++i) join(i, (i + 1) % corners);
    join(corners, corners + 1);
    join(corners + 2, corners + 3);
    auto tie = [&](int type, int a, int b, double value = 0) {
      picture.conditions.push_back({neighbours::FindRelation(type), {a, b, -1}, value});
    };
    for (std::size_t i = 0; i < steps; ++i) tie(QOR2DCstType_Distance, 2 * int(i) + 1, axis, radii[i]);
    for (std::size_t i = 0; i < steps; ++i)
      if (int face = 2 * int(i); seed % 3)
        tie(QOR2DCstType_Distance, face, face + 2, lengths[i]);
      else
        tie(QOR2DCstType_Length, face + 1, -1, lengths[i]);
    for (int face = 0; face < corners; face += 2) tie(QOR2DCstType_Perpend, face, axis);
    tie(QOR2DCstType_On, corners - 1, axis);
    tie(QOR2DCstType_On, 0, across);

    for (int change = 0; change < 12; ++change) {
      std::size_t i = std::size_t(random.Below(steps)), beside = i ? i - 1 : 1;
      if (random.Below(3))
        radii[i] = random.Below(3) ? random.Between(2, 120) : radii[beside];
      else
        lengths[i] = random.Between(2, 150);
      picture.conditions[i].value = radii[i];
      picture.conditions[steps + i].value = lengths[i];
      bool isStepped = true;
      for (std::size_t k = 1; k < steps; ++k) isStepped &= radii[k] != radii[k - 1];
      neighbours::Clash clash = neighbours::Solve(picture);
      ASSERT_EQ(clash.conditions.empty(), isStepped) << seed << ' ' << change;
      vanished += clash.vanished >= 0;
      Numbers expected = isStepped ? draw() : picture.numbers;
      for (std::size_t k = 0; k < expected.size(); ++k)
        ASSERT_NEAR(picture.numbers[k], expected[k], 1e-6) << seed << ' ' << change;
    }
  }
  EXPECT_GT(vanished, 50);
}

// A groove between two rims: while only one of them is higher, its sides would meet the floor at another angle, unless
// the drawing turned inside out. That is refused, and once all heights fit the groove is as it was.
TEST(Solve, DoesNotTurnInsideOut) {
  Picture picture;
  picture.numbers = {0, 8, 0, 50, 7, 50, 11, 38, 19, 38, 23, 50, 30, 50, 30, 8};
  for (int i = 0; i < 16; i += 2) picture.elements.push_back({Drawn::Line, {i, i + 1, (i + 2) % 16, (i + 3) % 16}});
  picture.isHeld.resize(16);
  picture.numbers.insert(picture.numbers.end(), {0, 0, 1, 0, 0, 0, 0, 1});
  picture.isHeld.resize(24, true);
  for (int i : {16, 20}) picture.elements.push_back({Drawn::Line, {i, i + 1, i + 2, i + 3}});
  auto tie = [&](int type, int a, int b = -1) {
    const Relation* relation = neighbours::FindRelation(type);
    double value = relation->value == Relation::None ? 0 : relation->Measure(picture.Look(a), picture.Look(b), {})[0];
    picture.conditions.push_back({relation, {a, b, -1}, value});
  };
  for (int height : {1, 5, 3}) tie(QOR2DCstType_Distance, height, 7);
  for (int line : {1, 3, 5}) tie(QOR2DCstType_Length, line);
  tie(QOR2DCstType_Distance, 0, 6);
  tie(QOR2DCstType_Angle, 2, 4);
  for (int line = 0; line < 8; ++line)
    if (line % 2)
      tie(QOR2DCstType_Horizontal, line, 8);
    else if (line % 6 == 0)
      tie(QOR2DCstType_Vertical, line, 9);
  const Numbers before = picture.numbers;
  for (std::size_t height : {0u, 1u}) {
    picture.conditions[height].value += 10;
    EXPECT_FALSE(neighbours::Solve(picture).conditions.empty());
    EXPECT_EQ(picture.numbers, before);
  }
  picture.conditions[2].value += 10;
  EXPECT_TRUE(neighbours::Solve(picture).conditions.empty());
  for (int line = 1; line < 6; ++line) {
    QORMathVector2D was(before[std::size_t(2 * line + 2)] - before[std::size_t(2 * line)],
                        before[std::size_t(2 * line + 3)] - before[std::size_t(2 * line + 1)]);
    EXPECT_LT((picture.Look(line).At(1) - picture.Look(line).At(0) - was).Norm(), 1e-6) << line;
  }
}

// One value that does not fit the others is named, and without it they hold.
TEST(Solve, NamesWhatContradicts) {
  int clashes = 0;
  for (unsigned seed = 0; seed < 25; ++seed) {
    Random random(seed);
    Picture picture = Recipe(random).Draw();
    Tie(random, picture, picture);
    std::vector<int> lengths;
    for (std::size_t i = 0; i < picture.conditions.size(); ++i)
      if (picture.conditions[i].relation->value == Relation::Length) lengths.push_back(int(i));
    if (lengths.empty()) continue;
    int changed = lengths[std::size_t(random.Below(lengths.size()))];
    picture.conditions[std::size_t(changed)].value *= 1.5;
    std::vector<int> named = neighbours::Solve(picture).conditions;
    if (named.empty()) continue;
    ++clashes;
    EXPECT_TRUE(std::ranges::count(named, changed)) << seed;
    picture.conditions.erase(picture.conditions.begin() + changed);
    EXPECT_TRUE(neighbours::Solve(picture).conditions.empty()) << seed;
  }
  EXPECT_GT(clashes, 5);
}

// A line that may tilt makes up for the changed length of another one. So all directions are named, but no heights.
TEST(Solve, NamesAllThatKeepsAStaircaseClosed) {
  constexpr int steps = 9, lines = 2 * steps + 2;
  Picture picture;
  double x = 0, y = 0;
  for (int i = 0; i < lines; ++i) {
    picture.numbers.insert(picture.numbers.end(), {x, y});
    int next = (i + 1) % lines;
    picture.elements.push_back({Drawn::Line, {2 * i, 2 * i + 1, 2 * next, 2 * next + 1}});
    (i % 2 ? y : x) += (i % 2 ? 10 : 20) + i / 2;
    if (i == lines - 2) x = 0;
  }
  picture.isHeld.resize(picture.numbers.size());
  for (double direction : {1, 0}) {
    int place = int(picture.numbers.size());
    picture.numbers.insert(picture.numbers.end(), {0, 0, direction, 1 - direction});
    picture.elements.push_back({Drawn::Line, {place, place + 1, place + 2, place + 3}});
  }
  picture.isHeld.resize(picture.numbers.size(), true);
  std::vector<int> expected;
  for (int i = 0; i < lines; ++i) {
    expected.push_back(int(picture.conditions.size()));
    int type = i % 2 ? QOR2DCstType_Vertical : QOR2DCstType_Horizontal;
    picture.conditions.push_back({neighbours::FindRelation(type), {i, lines + i % 2, -1}});
    if (i == lines - 1) break;
    if (i % 2 == 0) expected.push_back(int(picture.conditions.size()));
    picture.conditions.push_back(
        {neighbours::FindRelation(QOR2DCstType_Length), {i, -1, -1}, picture.Look(i).Limits().high});
  }
  picture.conditions[1].value = 55;
  EXPECT_EQ(neighbours::Solve(picture).conditions, expected);
}

// Nothing can be measured from it, wherever it lies.
TEST(Solve, NamesALineWithoutLength) {
  Picture picture;
  picture.numbers = {5, 5, 20, 20};
  picture.elements = {{Drawn::Line, {0, 1, 0, 1}}, {Drawn::Point, {2, 3}}};
  picture.isHeld.resize(picture.numbers.size());
  picture.conditions.push_back({neighbours::FindRelation(QOR2DCstType_Distance), {0, 1, -1}, 10});
  EXPECT_EQ(neighbours::Solve(picture).vanished, 0);
}

// Free ends have many places. What changes to and fro ends where it began, and lines only turn when an angle changes.
TEST(Solve, ComesBack) {
  Picture picture;
  picture.numbers = {0, 0, 30, 10, 50, 40, 20, 60};
  picture.elements = {{Drawn::Line, {0, 1, 2, 3}}, {Drawn::Line, {2, 3, 4, 5}}, {Drawn::Line, {4, 5, 6, 7}}};
  picture.isHeld.resize(picture.numbers.size());
  auto tie = [&](int type, int a, int b) {
    const Relation* relation = neighbours::FindRelation(type);
    double value = relation->Measure(picture.Look(a), picture.Look(b), {})[0];
    picture.conditions.push_back({relation, {a, b, -1}, value});
  };
  tie(QOR2DCstType_Length, 0, -1);
  tie(QOR2DCstType_Angle, 1, 2);
  Numbers before = picture.numbers;
  for (std::size_t changed : {0u, 1u}) {
    double& value = picture.conditions[changed].value;
    double length = picture.Look(2).Limits().high;
    for (double factor : {1.8, 1 / 1.8}) {
      value *= factor;
      EXPECT_TRUE(neighbours::Solve(picture).conditions.empty());
    }
    EXPECT_NEAR(picture.Look(2).Limits().high, length, 1e-7);
    for (std::size_t i = 0; i < before.size(); ++i) EXPECT_NEAR(picture.numbers[i], before[i], 1e-7) << changed;
  }
}
