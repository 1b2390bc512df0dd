// Rims of two bores or bosses that overlap, cut or rounded all along. What that takes away is summed up here over the
// angles about either axis. Each pair has a seed that tells its sizes. RANDOM_PAIRS is the number of pairs of a long
// run, FIRST_PAIR the seed of the first one.
#include <cmath>
#include <cstdlib>
#include <random>

#include "geometry/QORMassProperties3D.h"
#include "operations.h"

namespace {
constexpr double Top = 20;

struct Ring {
  double x, radius;
};

struct Cut {
  double width;
  bool isRound;

  // What it takes for each radian about a bore, from its wall to a place so far from that. A boss counts as a bore of
  // negative radius.
  double UpTo(double reach, double radius) const {
    if (!isRound) return width * radius * reach + (width - radius) * reach * reach / 2 - reach * reach * reach / 3;
    const double left = width - reach, height = std::sqrt(width * width - left * left), outer = radius + width,
                 disc = (width * width * std::acos(left / width) - left * height) / 2;
    return width * (outer * reach - (width * width - left * left) / 2) - outer * disc + std::pow(height, 3) / 3;
  }

  // Each place belongs to the bore whose wall is nearer, or to the boss whose wall is further away.
  double At(const Ring& ring, const Ring& other, bool areBores) const {
    constexpr int Steps = 20000;
    const double away = std::abs(other.x - ring.x), more = other.radius - ring.radius;
    double taken = 0;
    for (int i = 0; i < Steps; ++i) {
      const double towards = away * std::cos((i + 0.5) * QORPI / Steps),
                   middle = more + towards > 0 ? (away * away - more * more) / 2 / (more + towards) : HUGE_VAL;
      if (!areBores)
        taken += UpTo(std::clamp(ring.radius - middle, 0., width), -ring.radius) - UpTo(width, -ring.radius);
      else if (ring.radius * (ring.radius - 2 * towards) + away * away >= other.radius * other.radius)
        taken += UpTo(std::clamp(middle - ring.radius, 0., width), ring.radius);
    }
    return taken * 2 * QORPI / Steps;
  }
};

double VolumeOf(const QORBody_var& body) {
  return std::unique_ptr<QORMassProperties3D>(QORDynCreateMassProperties3D(body))->volume();
}
}  // namespace

TEST_F(Operations, RimsThatMeetAreCutAllRound) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  const int first = number("FIRST_PAIR", 1), last = first + number("RANDOM_PAIRS", 4);
  const QORBody_var plate = qor::CreateBox(factory, {-60, -60, 0}, {100, 60, Top / 2});
  int refused = 0;
  for (int seed = first; seed < last; ++seed) {
    std::mt19937 random{unsigned(seed)};
    auto between = [&](double low, double high) {
      return std::round(std::uniform_real_distribution(low, high)(random) * 10) / 10;
    };
    const double width = between(0.3, 5), radius = between(3, 20), less = between(2, radius),
                 beyond = std::min(between(0.1, 2 * width), 2 * less - 0.1);
    const Ring rings[] = {{0, radius}, {radius + beyond - less, less}};
    for (bool areBores : {true, false}) {
      QORBody_var body = plate;
      for (auto& [x, radius] : rings) {
        const QORMathAxis axis({x, 0, 0}, QORMathI, QORMathJ, QORMathK);
        body = qor::CombineBodies(factory, areBores ? qor::Combination::Remove : qor::Combination::Add, body,
                                  qor::CreateCylinder(factory, axis, radius, Top));
      }
      const double height = areBores ? Top / 2 : Top;
      const auto rim = EdgesAt(body, {{-radius, 0, height}, {radius + beyond, 0, height}});
      for (const Cut& cut : {Cut{width, false}, Cut{width, true}}) {
        SCOPED_TRACE(testing::Message() << (areBores ? "bores " : "bosses ") << seed
                                        << (cut.isRound ? ", rounded" : ", cut"));
        if (!areBores && width > 0.9 * less) continue;  // nothing would be left of the boss
        QORBody_var result;
        Flush(qor::Guard([&] {
          result = (cut.isRound ? qor::FilletEdges : qor::ChamferEdges)(factory, body, rim, width, nullptr, {});
        }));
        refused += !result;
        if (!result) continue;
        const double expected = cut.At(rings[0], rings[1], areBores) + cut.At(rings[1], rings[0], areBores);
        EXPECT_NEAR((VolumeOf(body) - VolumeOf(result)) / expected, 1, 5e-3);
      }
    }
  }
  EXPECT_LE(refused * 200, last - first);
}

// The kernel computes where their roundings cross in the coordinates of the model, so it depends on their place how
// roughly it finds that.
TEST_F(Operations, RimsOfBossesAreRoundedWhereverTheyStand) {
  const struct {
    double x, y, size;
    Ring rings[2];
  } pairs[] = {{80, 110, 15, {{0, 45}, {94, 85}}},
               {140, 140, 3, {{0, 110}, {76, 70}}},
               {110, 100, 5, {{0, 75}, {85, 20}}},
               {140, 130, 10, {{0, 105}, {109, 35}}}};

  for (auto& [x, y, size, rings] : pairs) {
    SCOPED_TRACE(testing::Message() << rings[0].radius << " and " << rings[1].radius);
    QORBody_var body = qor::CreateBox(factory, {0, 0, 0}, {400, 300, Top});
    for (auto& ring : rings) {
      const QORMathAxis axis({x + ring.x, y, 0}, QORMathI, QORMathJ, QORMathK);
      body = qor::CombineBodies(factory, qor::Combination::Add, body,
                                qor::CreateCylinder(factory, axis, ring.radius, 3 * Top));
    }
    const auto rim = EdgesAt(body, {{x - rings[0].radius, y, 3 * Top}, {x + rings[1].x + rings[1].radius, y, 3 * Top}});
    const QORBody_var result = qor::FilletEdges(factory, body, rim, size, nullptr, {});
    const Cut cut{size, true};
    const double expected = cut.At(rings[0], rings[1], false) + cut.At(rings[1], rings[0], false);
    EXPECT_NEAR((VolumeOf(body) - VolumeOf(result)) / expected, 1, 1e-3);
  }
}
