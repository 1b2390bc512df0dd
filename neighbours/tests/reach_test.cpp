// The kernel gets only what a tool can reach of a part. Random parts are built so and as a whole: plates, housings and
// discs with bores, windows, bosses and cavities, posts through holes of their own part, and rounded and cut edges.
// Each has a seed that tells all that happens to it. RANDOM_PARTS is the number of parts of a long run, FIRST_PART the
// seed of the first one.
#include <cstdlib>
#include <limits>
#include <numeric>
#include <random>

#include "features/journal/Journal.h"
#include "geometry/kernel/patience.h"
#include "geometry/operators/fewest_left_out.h"
#include "naming/QORReportSelect.h"
#include "neighbours/testing/References.h"

namespace {
class RandomPart : public References {
 public:
  explicit RandomPart(int seed) : random(unsigned(seed)) {}

  struct Step {
    std::string what, told;
    double volume;
  };

  std::vector<Step> Build() {
    Try([this] { Start(); });
    for (int bores = 2 + Below(5); bores > 0; --bores) Try([this] { Bore(Across(), Along(), 2 + Below(4)); });
    for (int shapes = 3 + Below(5); shapes > 0; --shapes) Try([this] { Add(); });
    Try([this] {
      what = "another height";
      neighbours::SetParameter(model.Find("Pad.1"), "FirstLength", 16 + Below(10));
    });
    return steps;
  }

  std::multimap<Place, QORString> Names() const {
    std::multimap<Place, QORString> names;
    if (QORBody_var solid = Face()->GetMainToolBody())
      for (const QORCell_var& cell : solid->cells(2)) {
        const QORIMfBRep_var face = QORIFeaturize_var(Select(cell))->FeaturizeR(MfNoFeatureSupport);
        names.emplace(PlaceOf(cell), QORString(face->GetExtendedLabel().ToUtf8()));
      }
    return names;
  }

 protected:
  static constexpr int Length = 120, Width = 80, Height = 20;

  int Below(int end) { return int(random() % unsigned(end)); }

  double Across() { return 5 + Below(Length - 10) + Miss(); }

  double Along() { return 5 + Below(Width - 10) + Miss(); }

  double Miss() { return Below(8) ? 0 : 0.0004 * Below(5); }  // as of what was meant to be flush

  virtual void Start() {
    what = "start";
    const int kind = Below(4);
    kind ? Shape("Pad", Rectangle(0, 0, Length, Width), Height)
         : Shape("Pad", Circle(Length / 2, Width / 2, 60), Height);
    if (kind == 1) {  // a housing
      Shape("Pad", Rectangle(0, 0, Length, Width), 40, -Height);
      Shape("Pocket", Rectangle(4, 4, Length - 4, Width - 4), 36, -4);
    }
  }

  void Bore(double x, double y, double radius) {
    what = "bore";
    Shape("Pocket", Circle(x, y, radius), 100, 100);
  }

  Feature CircleOn(int plane, double x, double y, double radius) {
    Feature sketch = neighbours::MakeSketch(part, Face()->GetReferencePlanes()[plane]);
    QORI2DWFFactory_var(sketch)->CreateCircle({x, y}, radius);
    return sketch;
  }

  virtual void Add() {
    const double x = Across(), y = Along(), width = 4 + Below(20), depth = 4 + Below(20), radius = 2 + Below(6),
                 from = 5 * Below(4);
    switch (Below(10)) {
      case 0:
        what = "window";
        return void(Shape("Pocket", Rectangle(x, y, x + width, y + depth), 100, -from));
      case 1:
        what = "slot";
        return void(Shape("Pocket", Rectangle(-10, y, x, y + width), 100, -from));
      case 2:
        what = "boss";
        return void(Shape("Pad", Circle(x, y, radius), Height + 5 * Below(5)));
      case 3:
        what = "block";
        return void(Shape("Pad", Rectangle(x, y, x + width, y + depth), Height + 5 * Below(5)));
      case 4:
        what = "bore";
        return void(Shape("Pocket", Circle(x, y, radius), 100, -from));
      case 5:
        what = "bore from the front";
        return void(Shape("Pocket", CircleOn(3, 5 + Below(15), x, radius / 2), Below(2) ? 200 : 30, 30));
      case 6:
        what = "bore from the side";
        return void(Shape("Pocket", CircleOn(2, y, 5 + Below(15), radius / 2), Below(2) ? 200 : 30, 30));
      case 7:
        what = "cavity";
        return void(Shape("Pocket", Circle(x, y, radius), 12, -5));
      case 8:
        Bore(x, y, radius + 1);
        what = "post through a hole";
        Shape("Pad", Circle(x, y, radius), 30, -10 * Below(2));
        Shape("Pad", Rectangle(x - 10, y - 2, x + 10, y + 2), 30, -25);
        return void(Shape("Pocket", CircleOn(3, 5 + Below(20), x, 1), 200, 200));
      default:
        return DressAnEdge();
    }
  }

  void DressAnEdge() {
    const char* startUp = Below(2) ? "Chamfer" : "Fillet";
    const double size = 0.5 + 0.5 * Below(4);
    const unsigned which = random();
    what = startUp;
    QORBody_var solid = Face()->GetMainToolBody();
    std::vector<QORCell_var> edges;
    for (const QORCell_var& edge : solid->cells(1)) edges.push_back(edge);
    std::ranges::sort(edges, {}, PlaceOf);
    DressUp(startUp, Select(edges[which % edges.size()]), size);
  }

  std::mt19937 random;
  std::string what;

 private:
  void TestBody() override {}

  // What can't be built is taken back.
  template <class Edit>
  void Try(const Edit& edit) {
    auto& journal = features::Journal::Get();
    const int begin = journal.Begin();
    std::string told = TextOfError<QORError>([&] { edit(); });
    if (told == "no error") told = Update();
    journal.Commit();
    if (told.find('!') != told.npos) journal.Undo(begin, begin);
    steps.push_back({what, told, Face()->GetMainToolBody() ? Volume() : 0});
  }

  std::vector<Step> steps;
};

// Half of what happens to it are roundings and cuts: of tips, over holes, into each other and beside walls.
class DressedPart : public RandomPart {
 public:
  using RandomPart::RandomPart;

 private:
  void Start() override {
    if (Below(3)) return RandomPart::Start();
    what = "tip";
    Feature sketch = NewSketch();
    QORI2DWFFactory_var draw = sketch;
    const QORMathPoint2D corners[] = {{0, 0}, {Length, 0}, {Length, 15. + 5 * Below(14)}};
    for (int i : {0, 1, 2}) draw->CreateLine(corners[i], corners[(i + 1) % 3]);
    Shape("Pad", sketch, Height);
  }

  void Add() override {
    if (Below(2)) return RandomPart::Add();
    const char* startUp = Below(3) ? "Fillet" : "Chamfer";
    const double size = 0.5 * (1 + Below(10));
    what = startUp + std::string(" of ") + std::to_string(size);
    QORBody_var solid = Face()->GetMainToolBody();
    std::vector<QORCell_var> edges;
    for (const QORCell_var& edge : solid->cells(1)) edges.push_back(edge);
    std::ranges::sort(edges, {}, PlaceOf);
    QORListValQORISpecObject_var selected;
    std::size_t next = random();
    for (int count = 1 + (Below(3) ? 0 : Below(4)); count > 0; --count, next += 1 + std::size_t(Below(3)))
      selected.Append(QORIFeaturize_var(Select(edges[next % edges.size()]))->FeaturizeR());
    Feature shape = neighbours::MakeDressUp(part, startUp, selected);
    neighbours::SetParameter(shape, startUp == std::string("Fillet") ? "Radius" : "Length", size);
  }
};

using Named = std::pair<const Place, QORString>;  // labels of faces by where they lie

bool AreSame(const Named& one, const Named& other) {
  if (one.first != other.first) return false;
  QORString texts[] = {one.second, other.second};
  const std::unique_ptr<QORReportSelect> first(QORReportSelect::GetSelect(&texts[0])),
      second(QORReportSelect::GetSelect(&texts[1]));
  return first && second && first->IsEqual(second.get());
}

template <class Part>
void ExpectThatOfWholeBodies(int seed) {
  constexpr double Gap = 1e-5;  // the kernel sums up the same faces to volumes that differ by a millionth
  Part part(seed), whole(seed);
  const std::size_t usual = std::exchange(qor::kernel::fewestLeftOut, 1);
  const auto steps = part.Build();
  qor::kernel::fewestLeftOut = std::numeric_limits<std::size_t>::max();
  const auto expected = whole.Build();
  qor::kernel::fewestLeftOut = usual;
  std::string trail;
  bool isSame = true;
  for (std::size_t i = 0; i < steps.size() && isSame; ++i) {
    auto& [what, told, volume] = steps[i];
    trail += "\n  " + what + ": " + told + " " + std::to_string(volume);
    isSame = told == expected[i].told && std::abs(volume - expected[i].volume) <= Gap * volume;
    if (!isSame) trail += "\n  whole: " + expected[i].told + " " + std::to_string(expected[i].volume);
  }
  EXPECT_TRUE(isSame) << "part " << seed << trail;
  if (!isSame) return;
  const auto names = part.Names(), others = whole.Names();
  EXPECT_TRUE(std::ranges::equal(names, others, AreSame)) << "part " << seed << trail;
}

std::vector<int> Seeds(int usual, int first) {
  auto number = [](const char* name, int otherwise) {
    return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise;
  };
  std::vector<int> seeds(std::size_t(number("RANDOM_PARTS", usual)));
  std::iota(seeds.begin(), seeds.end(), number("FIRST_PART", first));
  return seeds;
}
}  // namespace

TEST(PartsInReach, AreThoseOfWholeBodies) {
  qor::kernel::Patience::seconds = 10;
  // In the first one, a rounding leaves edges in pieces: the next shape joins them, also when it is far away.
  auto seeds = Seeds(4, 53344);
  seeds.push_back(80228);  // the kernel merges its flat faces only in one order
  for (int seed : seeds) ExpectThatOfWholeBodies<RandomPart>(seed);
}

TEST(PartsInReach, AreRoundedAndCutLikeWholeBodies) {
  qor::kernel::Patience::seconds = 10;
  // In the first one, the order of its faces decides how later roundings are named.
  auto seeds = Seeds(3, 202154);
  seeds.push_back(102632);  // the kernel closes a near miss only with the whole body
  seeds.push_back(650191);  // two bores touch, and the order of their edges decides how the kernel rounds them
  seeds.push_back(800471);  // a rounding leaves edges in pieces: the next one joins them, also when it is far away
  for (int seed : seeds) ExpectThatOfWholeBodies<DressedPart>(seed);
}

// A rounding of 2 takes 15 mm of a tip of 15 degrees, and would take the material around the hole away.
TEST_F(References, TipsAreRoundedOnlyAsFarAsTheyAreWhole) {
  const std::size_t usual = std::exchange(qor::kernel::fewestLeftOut, 1);
  Feature sketch = NewSketch();
  QORI2DWFFactory_var draw = sketch;
  const QORMathPoint2D corners[] = {{0, 0}, {200, 0}, {200, 200 * std::tan(M_PI / 12)}};
  for (int i : {0, 1, 2}) draw->CreateLine(corners[i], corners[(i + 1) % 3]);
  Shape("Pad", sketch, 10);
  Shape("Pocket", Circle(12, 1.5, 0.5), 20, 20);
  Update();
  DressUp("Fillet", SelectAt(1, {0, 0, 0, 0, 0, 10}), 2);
  EXPECT_NE(Update().find("The edges cannot be rounded."), std::string::npos);
  qor::kernel::fewestLeftOut = usual;
}

// The corner of a window far away just misses the plane of the block's right side. So all near misses of the block are
// closed, also that of its left side and the bore, where a sliver would stay.
TEST_F(References, NearMissesOfWhatIsLeftOutCount) {
  const std::size_t usual = std::exchange(qor::kernel::fewestLeftOut, 1);
  Shape("Pad", Rectangle(0, 0, 120, 80), 20);
  Shape("Pocket", Rectangle(78, 5, 90, 15), 20);
  Shape("Pocket", Circle(62, 41, 4), 20);
  Shape("Pad", Rectangle(58.001, 40, 78.001, 55), 40);
  Update();
  qor::kernel::fewestLeftOut = usual;
  EXPECT_EQ(Face()->GetMainToolBody()->cells(2).Size(), 16);
}
