// Plates that slots, windows and bosses part into pieces, some of them chamfered or rounded. Every face is painted, as
// it were, and some edges are referred to; then something changes before all that in the tree. What is named must stay
// on its piece: never go to another one, nor spread to it. Each plate has a seed that tells all that happens to it.
// RANDOM_PARTS is the number of plates of a long run, FIRST_PART the seed of the first one.
#include <cstdlib>
#include <iostream>
#include <random>
#include <set>
#include <sstream>

#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/journal/Journal.h"
#include "geometry/kernel/patience.h"
#include "neighbours/testing/References.h"

namespace {
// Where a cell lies and what bounds it: what a piece has taken in may lie within its box.
using Spot = std::pair<Place, long>;
using Spots = std::set<Spot>;

Spot SpotOf(const QORCell_var& cell) {
  long sum = 0;
  for (const QORCell_var& bound : cell->boundary())
    for (long value : PlaceOf(bound)) sum += value;
  return {PlaceOf(cell), sum};
}

// Whether both share more than an end, or at least so much of each direction in which they reach.
bool Touch(const Place& a, const Place& b, long least = 1) {
  for (int i : {1, 2, 3}) {
    const long common = std::min(a[i + 3], b[i + 3]) - std::max(a[i], b[i]);
    const long shorter = std::min(a[i + 3] - a[i], b[i + 3] - b[i]);
    if (common < (shorter > 1 ? least : -1)) return false;
  }
  return true;
}

bool Lies(const Place& part, const Place& whole) {
  for (int i : {1, 2, 3})
    if (part[i] < whole[i] || part[i + 3] > whole[i + 3]) return false;
  return part[0] == whole[0];
}

class PartedPlate : public References {
 public:
  explicit PartedPlate(int seed) : random(unsigned(seed)) {
    Shape("Pad", Rectangle(0, 0, Length, Width), Height);
    Update();
    for (int shapes = 4 + Below(5); shapes > 0; --shapes) Try([this] { Below(4) ? Draw() : DressAnEdge(); });
    now = See(Result());
    NameAll();
  }

  void Change() {
    hasMoved = false;
    if (!Try([this] { Below(4) ? DrawBefore() : Below(2) ? Resize() : DeleteOne(); })) return;
    const Spots before = std::exchange(now, See(Result()));
    std::erase_if(names, IsDeleted);
    for (auto& name : names) {
      const Spots beforeShape = name.shape ? std::exchange(name.around, See(InputOf(name.shape))) : Spots();
      name.shape ? Check(name, beforeShape, name.around) : Check(name, before, now);
    }
    std::erase_if(names, [](const Name& name) { return name.at.empty(); });
    NameAll();
  }

  std::string Trail() const { return trail.str(); }

  static inline int asked = 0, lost = 0;

 private:
  static constexpr int Length = 160, Width = 80, Height = 20;

  struct Name {
    QORIMfBRep_var feature;
    bool isPiece;  // else all is meant that there will ever be of the face or edge
    Spots at, ever;
    Feature shape{};  // the one that works on it, which sees the part as it was before
    Spots around{};
  };

  void TestBody() override {}

  int Below(int end) { return int(random() % unsigned(end)); }

  QORListValQORISpecObject_var Shapes() const {
    QORListValQORISpecObject_var shapes;
    QORIDescendants_var(body)->GetDirectChildren("QORIShapeFeatureBody", shapes);
    return shapes;
  }

  // False when the part can't be built so: then it is as before.
  template <class Edit>
  bool Try(const Edit& edit) {
    auto& journal = features::Journal::Get();
    const int step = journal.Begin();
    std::string error = TextOfError<QORError>([&] { edit(); });
    QORIPrtManagement_var(part)->SetCurrentFeature(body);
    if (error == "no error") error = Update();
    const bool isBuilt = error.find('!') == error.npos && Face()->GetMainToolBody();
    journal.Commit();
    if (!isBuilt) journal.Undo(step, step);
    trail << (isBuilt ? "\n  " : " (refused)\n  ");
    return isBuilt;
  }

  // --- Shapes ---

  void Draw() {
    const double x = off + Below(Length), y = off + Below(Width), width = 4 + Below(20), depth = 4 + Below(20),
                 from = off + 5 * Below(4);  // from the bottom
    switch (Below(5)) {
      case 0:
        trail << "slot across at " << x << ", " << width << " wide, from " << from;
        return void(Shape("Pocket", Rectangle(x, -10, x + width, Width + 10), 50, -from));
      case 1:
        trail << "slot along at " << y << ", " << width << " wide, from " << from;
        return void(Shape("Pocket", Rectangle(-10, y, Length + 10, y + width), 50, -from));
      case 2:
        trail << "window at " << x << " " << y << ", " << width << " x " << depth << ", from " << from;
        return void(Shape("Pocket", Rectangle(x, y, x + width, y + depth), 50, -from));
      case 3:
        trail << "hole at " << x << " " << y << ", " << width / 2 << ", from " << from;
        return void(Shape("Pocket", Circle(x, y, width / 2), 50, -from));
      default:
        const bool isOverLength = Below(2);
        const double along = isOverLength ? x : off + Below(2) * Length - 5,
                     across = isOverLength ? off + Below(2) * Width - 5 : y, height = off + 5 * (1 + Below(6));
        trail << "boss at " << along << " " << across << ", " << width << " x " << depth << " x " << height;
        return void(Shape("Pad", Rectangle(along, across, along + width, across + depth), height));
    }
  }

  void DressAnEdge() {
    const char* startUp = Below(2) ? "Chamfer" : "Fillet";
    const QORCellTable edges = Face()->GetMainToolBody()->cells(1);
    const QORCell_var edge = edges.begin()[Below(edges.Size())];
    const double size = 1 + Below(3);
    trail << startUp << " " << size << " on " << testing::PrintToString(PlaceOf(edge));
    DressUp(startUp, Select(edge), size);
  }

  void DrawBefore() {
    const QORListValQORISpecObject_var shapes = Shapes();
    const Feature shape = shapes[1 + Below(std::max(1, shapes.Size() - 1))];
    trail << "behind " << shape->GetName().ToUtf8() << ": ";
    QORIPrtManagement_var(part)->SetCurrentFeature(shape);
    off += 0.11;
    Draw();
  }

  void Resize() {
    const QORListValQORISpecObject_var shapes = Shapes();
    const Feature shape = shapes[2 + Below(shapes.Size() - 1)];
    for (const char* name : {"SecondLength", "Length", "Radius"})
      if (QORISpecAttribute_var size = shape->GetAttribute(name); size && size->TestValue()) {
        const bool isPad = shape->GetName().ToUtf8().find("Pad") == 0;
        const double value = name == std::string("SecondLength") ? (isPad ? 5 : -5) * (Below(4) + 0.1) : 1 + Below(3);
        trail << shape->GetName().ToUtf8() << " " << name << " " << value;
        hasMoved = true;
        return neighbours::SetParameter(shape, name, value);
      }
  }

  void DeleteOne() {
    const QORListValQORISpecObject_var shapes = Shapes();
    const Feature shape = shapes[2 + Below(shapes.Size() - 1)];
    trail << "delete " << shape->GetName().ToUtf8();
    Delete(shape);
  }

  // --- Names ---

  static QORIGeometricalElement_var InputOf(const Feature& shape) {
    return shape->GetAttribute("ResultIN")->GetSpecObject();
  }

  static Spots See(const QORIGeometricalElement_var& result) {
    Spots all;
    for (short dimension : {1, 2})
      for (const QORCell_var& cell : result->GetBodyResult()->cells(dimension)) all.insert(SpotOf(cell));
    return all;
  }

  // All that has no name yet.
  void NameAll() {
    Spots known;
    for (auto& name : names)
      if (!name.shape) known.insert(name.at.begin(), name.at.end());
    for (short dimension : {1, 2})
      for (const QORCell_var& cell : Face()->GetMainToolBody()->cells(dimension)) {
        const Spot spot = SpotOf(cell);
        if (known.count(spot) || (dimension == 1 && Below(4))) continue;
        const QORIFeaturize_var selection = Select(cell);
        names.push_back(
            {selection->FeaturizeR(dimension == 2 ? MfNoFeatureSupport : MfDuplicateFeature), false, {spot}, {spot}});
        Name& name = names.back();
        name.isPiece = name.feature->GetExtendedLabel().ToUtf8().find(';') != std::string::npos;
        EXPECT_EQ(Find(name), name.at) << name.feature->GetExtendedLabel().ToUtf8();
      }
    for (const Feature& shape : Shapes()) {
      const bool isKnown = std::ranges::any_of(names, [&](auto& name) { return name.shape == shape; });
      QORISpecAttribute_var edges = shape->GetAttribute("Edges");
      if (isKnown || !edges || shape->IsInactive()) continue;
      names.push_back({edges->GetSpecObject(1), true, {}, {}, shape, See(InputOf(shape))});
      names.back().at = names.back().ever = Find(names.back());
      if (names.back().at.empty()) names.pop_back();
    }
  }

  // What a deleted shape made or carried goes with it.
  static bool IsDeleted(const Name& name) {
    std::string label;
    Flush(qor::Guard([&] { label = name.feature->GetExtendedLabel().ToUtf8(); }));
    return label.empty() || label.substr(0, label.find(';')).find("F(-1,") != label.npos;
  }

  Spots Find(const Name& name) const {
    Spots spots;
    Flush(qor::Guard([&] {
      const QORIGeometricalElement_var result = name.shape ? InputOf(name.shape) : QORIGeometricalElement_var(Result());
      for (QORCell* cell : name.feature->ListCells(result)) spots.insert(SpotOf(qor::Take(cell)));
    }));
    return spots;
  }

  // An edge goes over into the next one where a seam or a round wall that only touches it divides it.
  static void Spread(Spots& own, const Spots& found) {
    for (std::size_t i = 0; i < found.size(); ++i)
      for (const Spot& spot : found)
        if (std::ranges::any_of(own, [&](auto& other) { return Touch(other.first, spot.first, 0); })) own.insert(spot);
  }

  // Whether something of a painted face is still there, in however many parts.
  static bool IsLeft(const Name& name, const Spots& before, const Spots& now) {
    auto isPart = [&](const Spot& spot) {
      return !before.count(spot) &&
             std::ranges::any_of(name.at, [&](auto& whole) { return Lies(spot.first, whole.first); });
    };
    return name.at.begin()->first[0] == 2 && std::ranges::any_of(now, isPart);
  }

  void Check(Name& name, const Spots& before, const Spots& now) {
    const Spots found = Find(name);
    const bool isThere = std::ranges::includes(now, name.at) || IsLeft(name, before, now);
    ++asked;
    lost += found.empty() && isThere;
    Spots own = name.ever;
    if (name.at.begin()->first[0] == 1) Spread(own, found);
    auto isOfAnother = [&](const Spot& spot) {
      if (!name.isPiece || own.count(spot)) return false;
      auto isBeside = [&](const Spot& other) { return Touch(other.first, spot.first); };
      return before.count(spot) || (!hasMoved && std::ranges::none_of(name.ever, isBeside));
    };
    EXPECT_TRUE(std::ranges::none_of(found, isOfAnother))
        << name.feature->GetExtendedLabel().ToUtf8() << "\n went from " << testing::PrintToString(name.at) << "\n to "
        << testing::PrintToString(found);
    name.at = found;
    name.ever.insert(found.begin(), found.end());
  }

  std::mt19937 random;
  std::ostringstream trail;
  std::vector<Name> names;
  Spots now;
  double off = 0;         // what is drawn later is never flush with what was there: a cell in its place is that cell
  bool hasMoved = false;  // in the last change: what a shape has made may lie elsewhere
};
}  // namespace

TEST(NamesOfPieces, StayThereWhateverChangesBeforeThem) {
  auto number = [](const char* name, int usual) { return std::getenv(name) ? std::atoi(std::getenv(name)) : usual; };
  auto faults = [] { return testing::UnitTest::GetInstance()->current_test_info()->result()->total_part_count(); };
  qor::kernel::Patience::seconds = 10;
  const int first = number("FIRST_PART", 74), last = first + number("RANDOM_PARTS", 8);
  int wrong = 0;
  for (int seed = first; seed < last; ++seed) {
    const int before = faults();
    PartedPlate plate(seed);
    for (int change = 0; change < 2 && faults() == before; ++change)
      EXPECT_EQ(TextOfError<QORError>([&] { plate.Change(); }), "no error");
    EXPECT_EQ(faults(), before) << "part " << seed << ":\n  " << plate.Trail();
    wrong += faults() != before;
  }
  EXPECT_LT(PartedPlate::lost * 300, PartedPlate::asked);
  if (std::getenv("RANDOM_PARTS"))
    std::cout << wrong << " of " << last - first << " parts jumped; " << PartedPlate::lost << " of "
              << PartedPlate::asked << " names were lost in vain" << std::endl;
}
