// Rims of two bores that overlap, cut or rounded all along. What that takes away is summed up here over the angles
// about either axis. Each pair of bores has a seed that tells its sizes. RANDOM_BORES is the number of pairs of a long
// run, FIRST_BORES the seed of the first one.
#include <cmath>
#include <cstdlib>
#include <random>

#include "geometry/QORMassProperties3D.h"
#include "operations.h"

namespace {
constexpr double Top = 20;

struct Bore {
  double x, radius;
};

struct Cut {
  double width;
  bool isRound;

  // What it takes for each radian about a bore, from its wall to a place so far from that.
  double UpTo(double reach, double radius) const {
    if (!isRound) return width * radius * reach + (width - radius) * reach * reach / 2 - reach * reach * reach / 3;
    const double left = width - reach, height = std::sqrt(width * width - left * left), outer = radius + width,
                 disc = (width * width * std::acos(left / width) - left * height) / 2;
    return width * (outer * reach - (width * width - left * left) / 2) - outer * disc + std::pow(height, 3) / 3;
  }

  // Each place belongs to the bore whose wall is nearer.
  double At(const Bore& bore, const Bore& other) const {
    constexpr int Steps = 20000;
    const double away = std::abs(other.x - bore.x), more = other.radius - bore.radius;
    double taken = 0;
    for (int i = 0; i < Steps; ++i) {
      const double towards = away * std::cos((i + 0.5) * QORPI / Steps);
      if (bore.radius * (bore.radius - 2 * towards) + away * away < other.radius * other.radius) continue;
      const double middle = more + towards > 0 ? (away * away - more * more) / 2 / (more + towards) : HUGE_VAL;
      taken += UpTo(std::clamp(middle - bore.radius, 0., width), bore.radius);
    }
    return taken * 2 * QORPI / Steps;
  }
};

double VolumeOf(const QORBody_var& body) {
  return std::unique_ptr<QORMassProperties3D>(QORDynCreateMassProperties3D(body))->volume();
}
}  // namespace

TEST_F(Operations, RimsOfOverlappingBoresAreCutAllRound) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  const int first = number("FIRST_BORES", 1), last = first + number("RANDOM_BORES", 4);
  const QORBody_var plate = qor::CreateBox(factory, {-60, -60, 0}, {100, 60, Top});
  int refused = 0;
  for (int seed = first; seed < last; ++seed) {
    std::mt19937 random{unsigned(seed)};
    auto between = [&](double low, double high) {
      return std::round(std::uniform_real_distribution(low, high)(random) * 10) / 10;
    };
    const double width = between(0.3, 5), radius = between(3, 20), less = between(2, radius),
                 beyond = std::min(between(0.1, 2 * width), 2 * less - 0.1);
    const Bore bores[] = {{0, radius}, {radius + beyond - less, less}};
    QORBody_var bored = plate;
    for (auto& [x, radius] : bores) {
      const QORMathAxis axis({x, 0, 0}, QORMathI, QORMathJ, QORMathK);
      bored =
          qor::CombineBodies(factory, qor::Combination::Remove, bored, qor::CreateCylinder(factory, axis, radius, Top));
    }
    const auto rim = EdgesAt(bored, {{-radius, 0, Top}, {radius + beyond, 0, Top}});
    for (const Cut& cut : {Cut{width, false}, Cut{width, true}}) {
      SCOPED_TRACE(testing::Message() << "bores " << seed << (cut.isRound ? ", rounded" : ", cut"));
      QORBody_var result;
      Flush(qor::Guard([&] {
        result = (cut.isRound ? qor::FilletEdges : qor::ChamferEdges)(factory, bored, rim, width, nullptr, {});
      }));
      refused += !result;
      if (!result) continue;
      const double expected = cut.At(bores[0], bores[1]) + cut.At(bores[1], bores[0]);
      EXPECT_NEAR((VolumeOf(bored) - VolumeOf(result)) / expected, 1, 5e-3);
    }
  }
  EXPECT_LE(refused * 200, last - first);
}
