// Chamfers stay on their edges whatever numbers people change below them: the part is always the same as one that had
// these numbers from the start. RANDOM_PARTS is the number of parts of a long run, FIRST_PART the seed of the first
// one.
#include <cmath>
#include <cstdlib>
#include <functional>
#include <random>

#include "NumKit/QORMathConstants.h"
#include "features/stored_values.h"
#include "geometry/QORDistanceMin.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/testing/References.h"

namespace {
using Numbers = std::vector<double>;

// All sketches hold circles. Each is told by its centre and radius.
struct RoundPart : References {
  void TestBody() override {}

  void Sketch(int plane, int count) {
    const QORBaseUnknown_var support = plane ? Face()->GetReferencePlanes()[plane] : nullptr;
    sketches.push_back(neighbours::MakeSketch(part, support));
    while (count--) QORI2DWFFactory_var(sketches.back())->CreateCircle({0, 0}, 1);
  }

  void Draw(std::size_t sketch, const std::vector<Numbers>& circles) {
    const QORListValQORISpecObject_var drawn = qor::ChildrenOf(sketches[sketch], "QORI2DGeomReport");
    for (int i = 1; const Numbers& circle : circles) neighbours::WriteDrawn(drawn[i++], circle);
  }

  void Chamfer(const QORMathPoint& place) {
    for (const QORCell_var& edge : Face()->GetMainToolBody()->cells(1))
      if (DistanceTo(place, edge) < 1e-3) return void(DressUp("Chamfer", Select(edge), 0.5));
    ADD_FAILURE() << "no edge there";
  }

  std::vector<Feature> sketches;
};

struct Kind {
  const char* name;
  std::vector<std::array<double, 2>> ranges;
  std::function<void(RoundPart&)> make;
  std::function<void(RoundPart&, const Numbers&)> change;
  std::function<std::vector<QORMathPoint>(const Numbers&)> edges;
};

constexpr double Far = 200;

// Of a bore with radius b at the side e of the axis: where it meets round walls, at the height z and turned by an
// angle.
std::vector<QORMathPoint> RimsOfBore(std::array<double, 2> radii, double e, double b, double z, double angle = 0) {
  std::vector<QORMathPoint> rims;
  const double y = e + b * std::cos(1), u = std::cos(angle), v = std::sin(angle);
  for (double radius : radii)
    for (double x : {std::sqrt(radius * radius - y * y), -std::sqrt(radius * radius - y * y)})
      rims.push_back({x * u - y * v, x * v + y * u, z});
  return rims;
}

const Kind kinds[] = {
    {"slotted shaft",  // radius; radius and angle of the slots
     {{25, 50}, {2, 4}, {0, 6.28}},
     [](RoundPart& part) {
       part.Sketch(1, 1);
       part.Shape("Pad", part.sketches[0], 40);
       part.Sketch(1, 3);
       part.Shape("Pocket", part.sketches[1], 50, -10);
     },
     [](RoundPart& part, const Numbers& n) {
       part.Draw(0, {{0, 0, n[0]}});
       std::vector<Numbers> slots;
       for (double angle : {n[2], n[2] + 2, n[2] + 4})
         slots.push_back({n[0] * std::cos(angle), n[0] * std::sin(angle), n[1]});
       part.Draw(1, slots);
     },
     [](const Numbers& n) {
       std::vector<QORMathPoint> arcs;
       for (double angle : {n[2] + 1, n[2] + 3, n[2] + 5})
         arcs.push_back({n[0] * std::cos(angle), n[0] * std::sin(angle), 40});
       return arcs;
     }},
    {"bored tube",  // both radii, length; radius, height and side of the bore
     {{25, 40}, {12, 20}, {40, 60}, {2, 5}, {10, 30}, {-5, 5}},
     [](RoundPart& part) {
       part.Sketch(1, 2);
       part.Shape("Pad", part.sketches[0], 50)->SetName("Tube");
       part.Sketch(2, 1);
       part.Shape("Pocket", part.sketches[1], Far, Far);
     },
     [](RoundPart& part, const Numbers& n) {
       part.Draw(0, {{0, 0, n[0]}, {0, 0, n[1]}});
       neighbours::SetParameter(part.model.Find("Tube"), "FirstLength", n[2]);
       part.Draw(1, {{n[5], n[4], n[3]}});
     },
     [](const Numbers& n) {
       return RimsOfBore({n[0], n[1]}, n[5], n[3], n[4] + n[3] * std::sin(1));
     }},
    {"bored ring",  // radius, that of its section; radius, side and angle of the bore
     {{30, 50}, {8, 12}, {1.5, 5}, {-4, 4}, {-3, 3}},
     [](RoundPart& part) {
       part.Sketch(3, 1);
       neighbours::MakeAxis(part.sketches[0], {0, 0}, {60, 0});
       neighbours::SetParameter(neighbours::MakeSwept("Revolution", part.sketches[0]), "FirstAngle", QOR2PI);
       part.Sketch(0, 1);
       part.Shape("Pocket", part.sketches[1], Far, Far);
     },
     [](RoundPart& part, const Numbers& n) {
       part.Draw(0, {{0, n[0], n[1]}});
       part.Draw(1, {{n[3], 0, n[2]}});
       const QORMathVector along(std::cos(n[4]), std::sin(n[4]), 0);
       qor::WriteTransformation(neighbours::AxisOf(part.sketches[1])->GetAttribute("Position"),
                                {QORMath3x3Matrix(QORMathK ^ along, QORMathK, along), QORMathVector()});
     },
     [](const Numbers& n) {
       const double z = n[2] * std::sin(1), width = std::sqrt(n[1] * n[1] - z * z);
       return RimsOfBore({n[0] + width, n[0] - width}, n[3], n[2], z, n[4]);
     }},
};
}  // namespace

TEST(Chamfers, StayWhereTheyAreWhateverNumbersChange) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  const int first = number("FIRST_PART", 1), last = first + number("RANDOM_PARTS", 2);
  for (const Kind& kind : kinds)
    for (int seed = first; seed < last; ++seed) {
      std::mt19937 random{unsigned(seed)};
      Numbers numbers(kind.ranges.size());
      auto change = [&](unsigned oneOf) {
        for (std::size_t i = 0; i < numbers.size(); ++i)
          if (auto [low, high] = kind.ranges[i]; random() % oneOf == 0)
            numbers[i] = low + (high - low) * double(random() % 1000) / 1000;
      };
      change(1);
      const std::size_t edge = random() % kind.edges(numbers).size();
      auto make = [&](RoundPart& part) {
        kind.make(part);
        kind.change(part, numbers);
        part.Update();
        part.Chamfer(kind.edges(numbers)[edge]);
        EXPECT_EQ(part.Update().find('!'), std::string::npos);
      };
      RoundPart part;
      make(part);
      for (int step = 0; step < 3; ++step) {
        change(2);
        SCOPED_TRACE(std::string(kind.name) + " " + std::to_string(seed) + ", step " + std::to_string(step));
        kind.change(part, numbers);
        ASSERT_EQ(part.Update().find('!'), std::string::npos);
        RoundPart anew;
        make(anew);
        QORMassProperties3D is(part.Face()->GetMainToolBody()), wanted(anew.Face()->GetMainToolBody());
        EXPECT_NEAR(is.volume(), wanted.volume(), 0.02);
        EXPECT_LT((is.centreOfGravity() - wanted.centreOfGravity()).Norm() * wanted.volume(), 1);
      }
    }
}
