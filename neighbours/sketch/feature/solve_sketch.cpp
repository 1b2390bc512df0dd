#include "neighbours/sketch/feature/solve_sketch.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <numeric>
#include <set>
#include <unordered_map>

#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORISketch.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/build_step.h"
#include "neighbours/sketch/feature/FormerDrawings.h"
#include "neighbours/sketch/feature/Profile.h"
#include "neighbours/sketch/feature/QORSktConstraint.h"
#include "neighbours/sketch/settling/Upright.h"
#include "neighbours/sketch/settling/figures.h"
#include "neighbours/sketch/settling/keep_still.h"
#include "neighbours/sketch/settling/keep_straight.h"
#include "neighbours/sketch/settling/mishaps.h"
#include "neighbours/sketch/settling/outlines.h"
#include "neighbours/sketch/settling/settle.h"
#include "neighbours/sketch/settling/turning.h"
#include "solver/descent.h"

namespace neighbours {
namespace {
class Solving {
 public:
  Solving(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources);
  void Run();

  std::vector<std::vector<Drawn>> way;  // the drawings from before until now

 private:
  // Ends that were drawn on each other are one corner from their first solution on. What only a value brings together
  // is not: another value parts it again. So each end remembers the number of its corner.
  struct Corner {
    int number, place;
  };

  // What has to do with each other, by all that is drawn or asked between.
  struct Family {
    std::vector<int> conditions;
    std::set<int> places;  // of the numbers that may change
  };

  Drawn Look(const QORISpecObject_var& feature) const;
  void Add(const QORISpecObject_var& feature);
  int CornerAt(const QORMathPoint2D& point, int number);
  int PlaceFor(const QORMathPoint2D& point);
  int AddOutside(const QORISpecObject_var& feature);
  int Find(const QORISpecObject_var& feature);
  bool IsOutside(int element) const;
  void HoldWhatIsFixed();
  void Hold(int element);
  void LeadFromOldPlaces(double growth);
  Clash SettleFromOldPlaces(double growth, Clash (&settle)(Picture&));
  Clash TryToSettle(double growth);
  bool Settles(const Picture& there, const std::function<Clash()>& settle);
  bool SettleAboutAxis(double growth);
  bool SettleTurned(double growth);
  Clash SettleAsExpected(double growth = 1);
  std::vector<int> ListDrawn() const;
  Numbers ReadAll() const;
  std::vector<Drawn> Seen() const;
  Picture With(const Numbers& former) const;
  bool LiesOutsideAsIn(const Picture& there) const;
  bool ReturnTo(const std::vector<Numbers>& former);
  void MendFrom(const std::vector<Numbers>& former);
  bool HasTurned(const Picture& before, const Picture& now) const;
  bool TurnBack(const std::vector<Numbers>& former);
  void ForgetTurned(FormerDrawings& former) const;
  bool Holds(const Picture& there) const;
  bool PartAsBefore();
  void RememberHeadings();
  Family FamilyOf(int condition) const;
  double GrowthOf(const std::vector<int>& conditions) const;
  bool SettleAtNewSize(const Clash& clash);
  void Settle(const std::vector<Numbers>& former);
  bool PartFiguresOf(const Clash& clash);
  bool PartFigures(const std::vector<int>& ofElements, const std::set<int>* steady);
  std::set<int> FindSteady() const;
  void WriteCorners(int element) const;
  std::vector<QORISpecObject_var> Involved(const Clash& clash);
  [[noreturn]] void Tell(const Clash& clash);
  std::vector<int> ListProfile() const;
  void RefuseOtherShape(const FormerDrawings& former) const;

  const QORISpecObject_var sketch;
  const std::vector<BroughtIn>& sources;
  const QORISpecObject_var turningAxis;               // may be none
  std::vector<QORISpecObject_var> features;           // of the elements in the picture
  std::unordered_map<QORBaseUnknown*, int> elements;  // by feature
  std::vector<Constraint> constraints;
  std::vector<const Constraint*> asked;  // of each condition but the last ones, which nobody made
  Picture picture;
  std::vector<Corner> corners;
  int lastCorner = 0;
  double leaning = 0;  // of the drawing that is settled
};

std::vector<int> ReadCorners(const QORISpecObject_var& element) {
  QORISpecAttribute_var stored = element->GetAttribute(Corners);
  std::vector<int> corners;
  for (int i = 1; stored && i <= stored->Size(); ++i) corners.push_back(stored->GetInteger(i));
  return corners;
}

bool IsSame(const Numbers& some, const Numbers& others) {
  return std::ranges::equal(some, others, [](double a, double b) { return std::abs(a - b) < Joined; });
}

// What lies far from a short line could hardly tell where that leads.
Drawn Longer(const Drawn& drawn, double reach) {
  if (drawn.shape != Drawn::Line) return drawn;
  QORMathVector2D along = drawn.At(1) - drawn.At(0), more = reach / along.Norm() * along;
  QORMathPoint2D start = drawn.At(0) - more, end = drawn.At(1) + more;
  return {Drawn::Line, {start.GetX(), start.GetY(), end.GetX(), end.GetY()}};
}

// An element that was deleted leaves a gap in its constraints, which ask for nothing from then on.
bool AsksAnything(const Constraint& constraint) {
  auto& [first, second, third] = constraint.elements;
  return constraint.relation && constraint.isActive &&
         constraint.relation->Suits(ReadDrawn(first), ReadDrawn(second), ReadDrawn(third));
}

Solving::Solving(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources)
    : sketch(sketch), sources(sources), turningAxis(QORISketch_var(sketch)->GetRevolutionAxis()) {
  std::vector<QORISpecObject_var> drawn;
  for (const QORISpecObject_var& child : qor::DescendantsOf(sketch))
    if (QORI2DConstraint_var(child))
      constraints.push_back(ReadConstraint(child));
    else if (QORI2DImportedGeometry_var(child))
      AddOutside(child);
    else if (!IsPartOfAxis(child) && ReadDrawn(child))
      drawn.push_back(child);
  for (auto& element : drawn)
    for (int corner : ReadCorners(element)) lastCorner = std::max(lastCorner, corner);
  // What is new finds the corners that are known.
  std::ranges::stable_partition(drawn, [](auto& element) { return !ReadCorners(element).empty(); });
  for (auto& element : drawn) Add(element);
  std::erase_if(constraints, [](auto& constraint) { return !AsksAnything(constraint); });
  std::vector<int> all(picture.elements.size());
  std::iota(all.begin(), all.end(), 0);
  const std::set<int> steady = FindSteady();
  PartFigures(all, &steady);
}

Drawn Solving::Look(const QORISpecObject_var& feature) const {
  Drawn drawn = ReadDrawn(feature);
  auto source = std::ranges::find(sources, feature, &BroughtIn::element);
  if (source != sources.end()) drawn.numbers = source->numbers;
  return drawn;
}

// Without a number, the corner that lies there, or a new one. Figures that touch may have one each: the open one waits.
int Solving::CornerAt(const QORMathPoint2D& point, int number) {
  auto countEnds = [this](int place) {
    return std::ranges::count_if(picture.elements, [&](auto& one) { return std::ranges::count(one.places, place); });
  };
  int found = -1;
  for (auto& [known, place] : corners)
    if ((!number || known == number) &&
        point.DistanceTo(QORMathPoint2D(&picture.numbers[std::size_t(place)])) < Joined &&
        (found < 0 || countEnds(place) < countEnds(found)))
      found = place;
  return found < 0 ? corners.emplace_back(number ? number : ++lastCorner, PlaceFor(point)).place : found;
}

int Solving::PlaceFor(const QORMathPoint2D& point) {
  picture.numbers.insert(picture.numbers.end(), {point.GetX(), point.GetY()});
  return int(picture.numbers.size()) - 2;
}

void Solving::Add(const QORISpecObject_var& feature) {
  Drawn drawn = Look(feature);
  Picture::Element element{drawn.shape, {}};
  const std::vector<int> known = ReadCorners(feature);
  std::size_t end = 0;
  for (int i = 0; i < int(drawn.numbers.size()) / 2; ++i) {
    int place;
    if (i || !drawn.IsRound()) {
      place = CornerAt(drawn.At(i), end < known.size() ? known[end] : 0);
      ++end;
    } else {
      place = PlaceFor(drawn.At(i));
    }
    element.places.insert(element.places.end(), {place, place + 1});
  }
  if (drawn.shape == Drawn::Circle) {
    element.places.push_back(int(picture.numbers.size()));
    picture.numbers.push_back(drawn.Radius());
  }
  elements[feature->GetImpl()] = int(picture.elements.size());
  picture.elements.push_back(element);
  features.push_back(feature);
}

// What comes from outside shares no corner: whether an end that was drawn on it stays there, only constraints tell.
int Solving::AddOutside(const QORISpecObject_var& feature) {
  features.push_back(feature);
  const int element = elements[feature->GetImpl()] = picture.Add(Look(feature));
  if (QORI2DImportedGeometry_var(feature)) picture.edges.insert(element);
  return element;
}

// Parts of the axis come in as somebody asks for them.
int Solving::Find(const QORISpecObject_var& feature) {
  if (!feature) return -1;
  auto known = elements.find(feature->GetImpl());
  return known == elements.end() ? AddOutside(feature) : known->second;
}

bool Solving::IsOutside(int element) const {
  auto& feature = features[std::size_t(element)];
  return IsPartOfAxis(feature) || QORI2DImportedGeometry_var(feature);
}

void Solving::HoldWhatIsFixed() {
  picture.isHeld.assign(picture.numbers.size(), false);
  for (int i = 0; i < int(features.size()); ++i)
    if (IsOutside(i)) Hold(i);
  for (auto& constraint : constraints)
    if (constraint.relation->Holds()) Hold(Find(constraint.elements[0]));
}

void Solving::Hold(int element) {
  picture.isHeld.resize(picture.numbers.size());
  for (int place : picture.elements[std::size_t(element)].places) picture.isHeld[std::size_t(place)] = true;
}

// What is tied to geometry that moved goes with it, all the way from its old place: in one step that could pass it, and
// what lay on one side would be on the other. What has nothing else in common does so apart. A drawing that grew starts
// at a place that grew as well.
void Solving::LeadFromOldPlaces(double growth) {
  auto [low, high] = std::ranges::minmax(picture.numbers);
  const double reach = high - low;
  for (auto& group : picture.Groups()) {
    std::map<int, int> leaders;
    for (int condition : group)
      for (std::size_t i = 0; i < 3; ++i) {
        int element = picture.conditions[std::size_t(condition)].elements[i];
        const bool isDrawn = std::size_t(element) < features.size();
        if (!isDrawn || !QORI2DImportedGeometry_var(features[std::size_t(element)])) continue;
        Drawn before = Turned(ReadDrawn(features[std::size_t(element)]), -leaning), now = picture.Look(element);
        for (double& number : before.numbers) number *= growth;
        if (IsSame(before.numbers, now.numbers)) continue;
        auto [leader, isNew] = leaders.try_emplace(element, int(picture.elements.size()));
        picture.conditions[std::size_t(condition)].elements[i] = leader->second;
        if (!isNew) continue;
        int first = picture.Add(Longer(before, reach)), last = picture.AddHeld(Longer(now, reach));
        picture.conditions.push_back({&HasArrived, {first, last, -1}});
        picture.led.insert(first);
      }
  }
}

Clash Solving::SettleFromOldPlaces(double growth, Clash (&settle)(Picture&)) {
  const Picture there = picture;
  LeadFromOldPlaces(growth);
  Clash clash = settle(picture);
  if (!clash.conditions.empty() || picture.elements.size() == there.elements.size()) return clash;
  // What was led has arrived but for a trace.
  Numbers arrived(picture.numbers.begin(), picture.numbers.begin() + std::ptrdiff_t(there.numbers.size()));
  picture = there;
  picture.numbers = arrived;
  return settle(picture);
}

Clash Solving::TryToSettle(double growth) {
  leaning = FindLeaning(Seen());
  const Upright upright(picture, leaning);
  const Picture there = picture;
  const Clash clash = SettleFromOldPlaces(growth, neighbours::Settle);
  if (!clash.conditions.empty()) return clash;
  auto settleStraight = [&] { return SettleFromOldPlaces(growth, SettleStraight); };
  const Clash vanishing = KeepStraight(there, picture, settleStraight);
  if (vanishing.conditions.empty()) KeepStill(there, picture, settleStraight);
  return vanishing;
}

// More is wished now than people asked for. When that cannot hold, all is there again.
bool Solving::Settles(const Picture& there, const std::function<Clash()>& settle) {
  const bool holds = settle().conditions.empty();
  const Numbers numbers = std::exchange(picture, there).numbers;
  if (holds) std::copy_n(numbers.begin(), picture.numbers.size(), picture.numbers.begin());
  return holds;
}

// What a drawing turns about stays on its line as long as the rest can follow: a shaft that gets another radius is to
// have no bore.
bool Solving::SettleAboutAxis(double growth) {
  const auto known = turningAxis ? elements.find(turningAxis->GetImpl()) : elements.end();
  if (known == elements.end()) return false;
  const Picture there = picture;
  const int line = picture.AddHeld(picture.Look(known->second));
  picture.conditions.push_back({FindRelation(QOR2DCstType_On), {known->second, line, -1}});
  return Settles(there, [&] { return TryToSettle(growth); });
}

// What a line takes along when it gets another direction has turned before anything else moves.
bool Solving::SettleTurned(double growth) {
  const Picture there = picture;
  if (turningAxis || !TurnFigures(picture)) return false;
  if (Holds(there) || TryToSettle(growth).conditions.empty()) return true;
  picture = there;
  return false;
}

Clash Solving::SettleAsExpected(double growth) {
  return SettleTurned(growth) || SettleAboutAxis(growth) ? Clash() : TryToSettle(growth);
}

// Edges of the solid as well: what was drawn beside others is no former state of this drawing.
std::vector<int> Solving::ListDrawn() const {
  std::vector<int> drawn;
  for (int i = 0; i < int(features.size()); ++i)
    if (!IsPartOfAxis(features[std::size_t(i)])) drawn.push_back(i);
  return drawn;
}

Numbers Solving::ReadAll() const {
  Numbers all;
  for (int element : ListDrawn()) {
    const Numbers numbers = ReadDrawn(features[std::size_t(element)]).numbers;
    all.insert(all.end(), numbers.begin(), numbers.end());
  }
  return all;
}

std::vector<Drawn> Solving::Seen() const {
  std::vector<Drawn> seen;
  for (int i = 0; i < int(features.size()); ++i)
    if (!IsOutside(i)) seen.push_back(picture.Look(i));
  return seen;
}

Picture Solving::With(const Numbers& former) const {
  Picture drawing = picture;
  auto number = former.begin();
  for (int element : ListDrawn())
    for (int place : drawing.elements[std::size_t(element)].places) drawing.numbers[std::size_t(place)] = *number++;
  return drawing;
}

// To the last drawing in which all constraints hold as they are now, and what is fixed lies where it is.
bool Solving::ReturnTo(const std::vector<Numbers>& former) {
  HoldWhatIsFixed();
  const Picture there = picture;
  for (std::size_t i = former.size(); i-- > 0;) {
    picture = With(former[i]);
    way.push_back(Seen());
    if (Holds(there)) return true;
    picture = there;
  }
  way.resize(1);
  return false;
}

// Of several values that have to follow each other, the first one may pull a drawing askew. The last one then finds it
// as it was before, with all new values at once.
void Solving::MendFrom(const std::vector<Numbers>& former) {
  const Picture there = picture;
  const int found = CountPlaces(Seen());
  const Numbers* best = nullptr;
  int least = found;
  for (const Numbers& one : former) {
    picture = With(one);
    if (const int count = CountPlaces(Seen()); count < found && count <= least && LiesOutsideAsIn(there)) {
      best = &one;
      least = count;
    }
    picture = there;
  }
  if (!best) return;
  picture = With(*best);
  if (!SettleAsExpected().conditions.empty() || CountPlaces(Seen()) > least) picture = there;
}

// Whether a line points the other way, or something lies on another side of what it is measured from.
bool Solving::HasTurned(const Picture& before, const Picture& now) const {
  auto sideIn = [](const Picture& drawing, const Picture::Condition& condition) {
    auto& [first, second, third] = condition.elements;
    return condition.relation->SideOf(drawing.Look(first), drawing.Look(second), drawing.Look(third));
  };
  auto along = [](const Drawn& line) { return line.At(1) - line.At(0); };
  for (std::size_t i = 0; i < features.size(); ++i) {
    const Drawn was = before.Look(int(i)), is = now.Look(int(i));
    if (was.shape == Drawn::Line && along(was) * along(is) < 0) return true;
  }
  return std::ranges::any_of(now.conditions,
                             [&](auto& condition) { return sideIn(before, condition) * sideIn(now, condition) < 0; });
}

// While only some of several new values are typed, a line may have to vanish, and something takes its other side. The
// last one then finds the drawing as it was before, with all new values at once.
bool Solving::TurnBack(const std::vector<Numbers>& former) {
  if (former.empty()) return false;
  const Picture there = picture, first = With(former.front());
  if (!HasTurned(first, there)) return false;
  const auto last =
      std::find_if(former.rbegin(), former.rend(), [&](const Numbers& one) { return !HasTurned(first, With(one)); });
  if (last == former.rbegin()) return false;  // it was tried just now
  picture = With(*last);
  if (LiesOutsideAsIn(there) && SettleAsExpected().conditions.empty() && !HasTurned(first, picture)) return true;
  picture = there;
  return false;
}

// The first drawing that is known tells which side is the right one. What turned for once must not become that when the
// ones before are forgotten.
void Solving::ForgetTurned(FormerDrawings& former) const {
  if (!former.All().empty() && !HasTurned(With(former.All().front()), picture))
    former.ForgetIf([this](const Numbers& one) { return HasTurned(With(one), picture); });
}

bool Solving::LiesOutsideAsIn(const Picture& there) const {
  for (std::size_t i = 0; i < there.numbers.size(); ++i)
    if (there.isHeld[i] && std::abs(picture.numbers[i] - there.numbers[i]) > Joined) return false;
  return true;
}

bool Solving::Holds(const Picture& there) const {
  return LiesOutsideAsIn(there) && std::ranges::all_of(picture.conditions, [this](auto& condition) {
           const auto slants = picture.MeasureSlopes(condition);
           return std::ranges::all_of(slants, [](auto& slant) { return std::abs(slant.off) < Joined; });
         });
}

// At a distance of 0 nothing tells where one place was, seen from the other one. It comes back there.
bool Solving::PartAsBefore() {
  const Picture there = picture;
  for (std::size_t i = 0; i < asked.size(); ++i) {
    auto& [relation, ends, value, side] = picture.conditions[i];
    const QORMathVector2D heading = ReadHeading(asked[i]->feature);
    if (heading.Norm() == 0 || value < Joined || !asked[i]->PartsPlaces() || asked[i]->Measure()[0] > Joined) continue;
    const QORMathVector2D way = value / heading.Norm() * heading;
    ends[2] = picture.AddHeld({Drawn::Line, {0, 0, way.GetX(), way.GetY()}});
    relation = &LiesAsBefore;
    value = 0;
  }
  return picture.elements.size() > there.elements.size() && Settles(there, [this] { return SettleAsExpected(); });
}

// Of places that are one now.
void Solving::RememberHeadings() {
  for (std::size_t i = 0; i < asked.size(); ++i) {
    if (!asked[i]->PartsPlaces()) continue;
    auto& places = picture.conditions[i].elements;
    const QORMathVector2D before = ReadDrawn(asked[i]->elements[1]).At(0) - ReadDrawn(asked[i]->elements[0]).At(0);
    const double now = picture.Look(places[1]).At(0).DistanceTo(picture.Look(places[0]).At(0));
    if (before.Norm() > Joined && now < Joined) WriteHeading(asked[i]->feature, before);
  }
}

Solving::Family Solving::FamilyOf(int condition) const {
  std::vector<std::vector<int>> joined;  // the numbers of each condition, then of each element
  auto addFree = [this](std::vector<int>& free, int element) {
    for (int place : element < 0 ? std::vector<int>() : picture.elements[std::size_t(element)].places)
      if (!picture.isHeld[std::size_t(place)]) free.push_back(place);
  };
  for (auto& one : picture.conditions) {
    auto& free = joined.emplace_back();
    for (int element : one.elements) addFree(free, element);
  }
  for (int i = 0; i < int(picture.elements.size()); ++i) addFree(joined.emplace_back(), i);

  Family family;
  for (auto& group : solver::Group(joined, int(picture.numbers.size())))
    if (std::ranges::count(group, condition))
      for (int one : group) {
        if (one < int(picture.conditions.size())) family.conditions.push_back(one);
        family.places.insert(joined[std::size_t(one)].begin(), joined[std::size_t(one)].end());
      }
  return family;
}

// By which factor the lengths that are asked for are larger, all together, than those that are drawn.
double Solving::GrowthOf(const std::vector<int>& conditions) const {
  double wanted = 0, drawn = 0;
  for (int condition : conditions) {
    auto& asked = picture.conditions[std::size_t(condition)];
    if (asked.relation->value != Relation::Length) continue;
    wanted += asked.value;
    drawn += picture.Measure(asked)[0];
  }
  return wanted > 0 && drawn > 0 ? wanted / drawn : 1;
}

// Lengths that were typed in another unit and are corrected together lead too far for any way: on it, all that is drawn
// would be next to nothing. So what belongs together becomes as large as its lengths are now, about the origin, and
// settles from there.
bool Solving::SettleAtNewSize(const Clash& clash) {
  const Family family = FamilyOf(clash.conditions[0]);
  const double growth = GrowthOf(family.conditions);
  if (std::max(growth, 1 / growth) < 2) return false;  // it began near enough
  for (int place : family.places) picture.numbers[std::size_t(place)] *= growth;
  return SettleAsExpected(growth).conditions.empty();
}

void Solving::Settle(const std::vector<Numbers>& former) {
  for (;;) {
    HoldWhatIsFixed();
    if (PartAsBefore()) return;
    const Picture there = picture;
    const Clash clash = SettleAsExpected();
    if (clash.conditions.empty()) return;
    const Picture failed = std::exchange(picture, there);
    if (PartFiguresOf(clash)) continue;
    if (SettleAtNewSize(clash)) return;
    picture = there;
    if (TurnBack(former)) return;
    picture = failed;
    Tell(clash);
  }
}

// Figures with a side in common stay together as long as their constraints let them.
bool Solving::PartFiguresOf(const Clash& clash) {
  std::vector<int> involved;
  for (int condition : clash.conditions)
    if (std::size_t(condition) < picture.conditions.size())
      std::ranges::copy_if(picture.conditions[std::size_t(condition)].elements, std::back_inserter(involved),
                           [](int element) { return element >= 0; });
  for (auto& constraint : constraints)
    if (constraint.relation->Holds()) involved.push_back(Find(constraint.elements[0]));
  return PartFigures(involved, nullptr);
}

// Lines that constraints keep in their direction.
std::set<int> Solving::FindSteady() const {
  std::set<int> steady;
  for (auto& constraint : constraints) {
    if (!constraint.drives || !(constraint.relation->Directs() || constraint.relation->Holds())) continue;
    for (auto& element : constraint.elements)
      if (auto known = element ? elements.find(element->GetImpl()) : elements.end(); known != elements.end())
        if (picture.elements[std::size_t(known->second)].shape == Drawn::Line) steady.insert(known->second);
  }
  return steady;
}

bool Solving::PartFigures(const std::vector<int>& ofElements, const std::set<int>* steady) {
  const std::vector<int> parted = neighbours::PartFigures(picture, ofElements, steady);
  for (int place : parted) corners.push_back({++lastCorner, place});
  return !parted.empty();
}

// From their first solution on.
void Solving::WriteCorners(int element) const {
  QORISpecAttribute_var stored = features[std::size_t(element)]->GetAttribute(Corners);
  if (!stored) return;
  auto& places = picture.elements[std::size_t(element)].places;
  int count = 0;
  for (int place : places) {
    auto corner = std::ranges::find(corners, place, &Corner::place);
    if (corner == corners.end()) continue;
    if (++count > stored->Size() || stored->GetInteger(count) != corner->number)
      stored->SetInteger(corner->number, count);
  }
}

void Solving::Run() {
  auto drives = [](auto& constraint) { return constraint.drives && !constraint.relation->Holds(); };
  if (std::ranges::any_of(constraints, drives)) {
    for (std::size_t i = 0; i < constraints.size(); ++i) {
      auto& constraint = constraints[i];
      if (!drives(constraint)) continue;
      Picture::Condition condition{constraint.relation, {}, constraint.GetValue()};
      if (condition.value < 0) Refuse(qor::AliasOf(constraint.feature) + " has a value below 0.");
      for (std::size_t k = 0; k < 3; ++k) condition.elements[k] = Find(constraint.elements[k]);
      if (constraint.relation->type == QOR2DCstType_On &&
          std::ranges::any_of(constraint.Measure(), [](double off) { return std::abs(off) > Joined; }))
        picture.laying.insert(int(picture.conditions.size()));
      picture.conditions.push_back(condition);
      asked.push_back(&constraint);
    }
    for (std::size_t i = 0; i < picture.elements.size(); ++i)
      if (picture.elements[i].shape == Drawn::Arc && !IsOutside(int(i)))
        picture.conditions.push_back({&ArcIsRound, {int(i), -1, -1}});
    FormerDrawings former(sketch, int(std::ranges::count_if(constraints, &Constraint::drives)), ReadAll());
    if (!former.All().empty()) picture.profile = ListProfile();
    way = {Seen()};
    if (!ReturnTo(former.All())) {
      Settle(former.All());
      MendFrom(former.All());
      TurnBack(former.All());
      way.push_back(Seen());
    }
    RefuseOtherShape(former);
    RememberHeadings();
    for (std::size_t i = 0; i < features.size(); ++i) {
      if (IsPartOfAxis(features[i])) continue;
      WriteDrawn(features[i], picture.Look(int(i)).numbers);
      features[i]->SetUpToDate(1);
    }
    ForgetTurned(former);
    former.Remember(ReadAll());
  }
  for (std::size_t i = 0; i < features.size(); ++i) WriteCorners(int(i));
  for (auto& [element, numbers] : sources) {
    WriteDrawn(element, numbers);
    element->SetUpToDate(1);
  }
  for (auto& constraint : constraints)
    if (!constraint.drives && constraint.parameter) constraint.SetValue(constraint.Measure()[0]);
}

// Fixed elements belong to the clash when the rest would hold without them. Each one that does not is left out.
std::vector<QORISpecObject_var> Solving::Involved(const Clash& clash) {
  Picture alone = picture;
  alone.conditions.clear();
  std::set<int> places;
  std::vector<QORISpecObject_var> involved;
  for (int condition : clash.conditions) {
    alone.conditions.push_back(picture.conditions[std::size_t(condition)]);
    for (int element : alone.conditions.back().elements)
      if (element >= 0)
        for (int place : picture.elements[std::size_t(element)].places) places.insert(place);
    if (std::size_t(condition) < asked.size()) involved.push_back(asked[std::size_t(condition)]->feature);
  }
  std::vector<const Constraint*> fixes;
  for (auto& constraint : constraints)
    if (constraint.relation->Holds()) fixes.push_back(&constraint);
  auto placesOf = [this](const Constraint* fix) {
    return picture.elements[std::size_t(Find(fix->elements[0]))].places;
  };
  for (const Constraint* fix : std::vector(fixes)) {
    std::erase(fixes, fix);
    Picture released = alone;
    for (int place : placesOf(fix)) released.isHeld[std::size_t(place)] = false;
    for (const Constraint* other : fixes)
      for (int place : placesOf(other)) released.isHeld[std::size_t(place)] = true;
    const bool isNear = std::ranges::any_of(placesOf(fix), [&](int place) { return places.contains(place); });
    if (isNear && neighbours::Settle(released).conditions.empty()) {
      involved.push_back(fix->feature);
      fixes.push_back(fix);
    } else {
      alone.isHeld = released.isHeld;
    }
  }
  return involved;
}

void Solving::Tell(const Clash& clash) {
  std::vector<QORISpecObject_var> involved = Involved(clash);
  QORUnicodeString names;
  for (std::size_t i = 0; i < involved.size(); ++i)
    names = names + (!i ? "" : i + 1 < involved.size() ? ", " : " and ") + qor::AliasOf(involved[i]);
  if (std::size_t(clash.vanished) < features.size())  // people draw no others
    Refuse(names + ": " + qor::AliasOf(features[std::size_t(clash.vanished)]) + " would shrink to nothing.");
  Refuse(names + (involved.size() > 1 ? " contradict each other." : " cannot hold."));
}

std::vector<int> Solving::ListProfile() const {
  std::vector<int> profile;
  for (int i = 0; i < int(features.size()); ++i)
    if (!IsOutside(i) && IsInProfile(features[std::size_t(i)])) profile.push_back(i);
  return profile;
}

// A shape would silently get a pin where it had a hole, or an outline would be inside out. Whoever wants that draws it
// anew: after that no former drawing is known.
void Solving::RefuseOtherShape(const FormerDrawings& former) const {
  if (former.All().empty() || !qor::LinksTo(sketch, QORISpecObject::ClassName(), "Profile").Size()) return;
  const std::map<Lying, const char*> would = {{Lying::Apart, " would come out of the outline around it."},
                                              {Lying::Within, " would come to lie in another outline."},
                                              {Lying::Across, " would cross or touch another outline."}};
  const Picture before = With(former.All().back());
  for (int element : FindMishaps(before, picture).passed)
    if (IsInsideOut(before, picture, element))
      Refuse(qor::AliasOf(features[std::size_t(element)]) + " would be turned over.");
  for (const Stray& stray : FindStrays(before, picture))
    Refuse(qor::AliasOf(features[std::size_t(stray.element)]) + would.at(stray.is));
}
}  // namespace

std::vector<std::vector<Drawn>> SolveSketch(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources) {
  Solving solving(sketch, sources);
  solving.Run();
  return solving.way;
}
}  // namespace neighbours
