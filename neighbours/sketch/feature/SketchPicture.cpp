#include "neighbours/sketch/feature/SketchPicture.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "knowledge/outside/QORI2DLine.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/build_step.h"
#include "neighbours/sketch/feature/Profile.h"
#include "neighbours/sketch/feature/elements.h"
#include "neighbours/sketch/feature/projection.h"
#include "neighbours/sketch/settling/rings.h"

namespace neighbours {
namespace {
std::vector<int> ReadCorners(const QORISpecObject_var& element) {
  QORISpecAttribute_var stored = element->GetAttribute(Corners);
  std::vector<int> corners;
  for (int i = 1; stored && i <= stored->Size(); ++i) corners.push_back(stored->GetInteger(i));
  return corners;
}

// An element that was deleted leaves a gap in its constraints, which ask for nothing from then on.
bool AsksAnything(const Constraint& constraint) {
  auto& [first, second, third] = constraint.elements;
  return constraint.relation && constraint.isActive &&
         constraint.relation->Suits(ReadDrawn(first), ReadDrawn(second), ReadDrawn(third));
}

bool Drives(const Constraint& constraint) { return constraint.drives && !constraint.relation->Fixes(); }
}  // namespace

static std::vector<Constraint> ReadConstraints(const QORISpecObject_var& sketch) {
  std::vector<Constraint> constraints;
  for (const QORISpecObject_var& child : qor::DescendantsOf(sketch))
    if (QORI2DConstraint_var(child)) constraints.push_back(ReadConstraint(child));
  std::erase_if(constraints, [](auto& constraint) { return !AsksAnything(constraint); });
  return constraints;
}

static std::vector<QORISpecObject_var> ListDrawn(const QORISpecObject_var& sketch) {
  std::vector<QORISpecObject_var> drawn;
  for (const QORISpecObject_var& child : qor::DescendantsOf(sketch))
    if (!QORI2DImportedGeometry_var(child) && !IsPartOfAxis(child) && ReadDrawn(child)) drawn.push_back(child);
  // What is new finds the corners that are known.
  std::ranges::stable_partition(drawn, [](auto& element) { return !ReadCorners(element).empty(); });
  return drawn;
}

SketchPicture::SketchPicture(const QORISpecObject_var& sketch, const std::vector<BroughtIn>& sources)
    : sketch(sketch),
      drawn(ListDrawn(sketch)),
      constraints(ReadConstraints(sketch)),
      reference(sketch, drawn, constraints),
      origin(reference.FindOrigin(sketch)),
      sources(sources) {
  for (const QORISpecObject_var& child : qor::DescendantsOf(sketch))
    if (QORI2DImportedGeometry_var(child)) AddOutside(child);
  for (auto& element : drawn)
    for (int corner : ReadCorners(element)) lastCorner = std::max(lastCorner, corner);
  for (auto& element : drawn) Add(element);
  std::vector<int> all(picture.elements.size());
  std::iota(all.begin(), all.end(), 0);
  const std::set<int> steady = FindSteady();
  PartRings(all, &steady);
  const QORISpecObject_var axis = QORISketch_var(sketch)->GetRevolutionAxis();
  if (const auto known = axis ? elements.find(axis->GetImpl()) : elements.end(); known != elements.end())
    picture.turningAxis = known->second;
}

Drawn SketchPicture::Look(const QORISpecObject_var& feature) const {
  Drawn drawn = reference.Look(feature);
  auto source = std::ranges::find(sources, feature, &BroughtIn::element);
  if (source != sources.end()) drawn.numbers = source->numbers;
  return drawn;
}

// Without a number, the corner that lies there, or a new one. Figures that touch may have one each: the open one waits.
int SketchPicture::CornerAt(const QORMathPoint2D& point, int number) {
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

int SketchPicture::PlaceFor(const QORMathPoint2D& point) {
  picture.numbers.insert(picture.numbers.end(), {point.GetX(), point.GetY()});
  return int(picture.numbers.size()) - 2;
}

void SketchPicture::Add(const QORISpecObject_var& feature) {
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
  picture.drawn.insert(int(picture.elements.size()));
  picture.elements.push_back(element);
  features.push_back(feature);
}

// What comes from outside shares no corner: whether an end that was drawn on it stays there, only constraints tell.
int SketchPicture::AddOutside(const QORISpecObject_var& feature) {
  features.push_back(feature);
  const int element = elements[feature->GetImpl()] = picture.Add(Look(feature));
  if (QORI2DImportedGeometry_var(feature)) picture.edges[element] = reference.Look(feature);
  if (IsEndless(feature)) picture.endless.insert(element);
  return element;
}

// Parts of the axis come in as somebody asks for them.
int SketchPicture::Find(const QORISpecObject_var& feature) {
  if (!feature) return -1;
  auto known = elements.find(feature->GetImpl());
  return known == elements.end() ? AddOutside(feature) : known->second;
}

void SketchPicture::HoldWhatIsFixed() {
  picture.isHeld.assign(picture.numbers.size(), false);
  for (int i = 0; i < int(features.size()); ++i)
    if (!picture.drawn.contains(i)) Hold(i);
  for (auto& constraint : constraints)
    if (constraint.relation->Fixes()) Hold(Find(constraint.elements[0]));
}

void SketchPicture::Hold(int element) {
  picture.isHeld.resize(picture.numbers.size());
  for (int place : picture.elements[std::size_t(element)].places) picture.isHeld[std::size_t(place)] = true;
}

bool SketchPicture::AskConditions() {
  for (const Constraint& constraint : constraints)
    if (Drives(constraint)) Ask(constraint);
  if (picture.conditions.empty()) return false;
  for (int element : picture.drawn)
    if (picture.elements[std::size_t(element)].shape == Drawn::Arc)
      picture.conditions.push_back({&ArcIsRound, {element, -1, -1}});
  return true;
}

void SketchPicture::Ask(const Constraint& constraint) {
  Picture::Condition condition{constraint.relation, {}, constraint.GetValue()};
  if (condition.value < 0) Refuse(qor::AliasOf(constraint.feature) + " has a value below 0.");
  for (std::size_t i = 0; i < 3; ++i) condition.elements[i] = Find(constraint.elements[i]);
  const int number = int(picture.conditions.size());
  auto lookBefore = [this](const QORISpecObject_var& element) { return element ? reference.Look(element) : Drawn(); };
  const auto& [first, second, third] = constraint.elements;
  auto isOff = [](double off) { return std::abs(off) > Joined; };
  if (constraint.relation->Has(Relation::Lays) &&
      std::ranges::any_of(constraint.relation->Measure(lookBefore(first), lookBefore(second), lookBefore(third)),
                          isOff))
    picture.laying.insert(number);
  picture.conditions.push_back(condition);
  asked.push_back(&constraint);
}

void SketchPicture::KeepProfile() {
  for (int element : picture.drawn) {
    const QORISpecObject_var& feature = features[std::size_t(element)];
    const bool isNew = !reference.IsKnown() && Reference::Of(feature).empty();
    if (!isNew && IsInProfile(feature)) picture.profile.push_back(element);
  }
}

std::vector<Drawn> SketchPicture::ReadDrawing() const {
  std::vector<Drawn> drawing;
  for (int element : picture.drawn) drawing.push_back(ReadDrawn(features[std::size_t(element)]));
  return drawing;
}

// Of corners that have parted since, the picture would know one place only.
bool SketchPicture::ComesAsItIs() {
  Picture now = picture;
  const std::vector<int> all = picture.ListRemembered();
  auto lies = [&](int element) { return ReadDrawn(features[std::size_t(element)]).numbers; };
  for (int element : all) {
    const Numbers numbers = lies(element);
    for (std::size_t i = 0; i < numbers.size(); ++i)
      now.numbers[std::size_t(now.elements[std::size_t(element)].places[i])] = numbers[i];
  }
  if (!now.HoldsAsIn(picture) ||
      !std::ranges::all_of(all, [&](int element) { return now.Look(element).numbers == lies(element); }))
    return false;
  picture = now;
  return true;
}

void SketchPicture::WriteAll(const Picture& start) const {
  for (int element : picture.ListRemembered()) {
    const QORISpecObject_var& feature = features[std::size_t(element)];
    const auto edge = start.edges.find(element);
    const Drawn before = edge == start.edges.end() ? start.Look(element) : edge->second;
    WriteDrawn(feature, picture.Look(element).numbers);
    Reference::Remember(feature, reference.IsKnown() ? before.numbers : picture.Look(element).numbers);
    feature->SetUpToDate(1);
  }
  Reference::RememberParts(sketch, drawn, constraints);
  Reference::RememberOrigin(sketch, reference.IsKnown() ? Numbers{origin.GetX(), origin.GetY()} : Numbers());
}

void SketchPicture::WriteSources() const {
  for (auto& [element, numbers] : sources) {
    WriteDrawn(element, numbers);
    element->SetUpToDate(1);
  }
}

void SketchPicture::MeasureRest() const {
  for (const Constraint& constraint : constraints)
    if (!constraint.drives && constraint.parameter) constraint.SetValue(constraint.Measure()[0]);
}

void SketchPicture::WriteCorners() const {
  for (int i = 0; i < int(features.size()); ++i) WriteCorners(i);
}

// Figures with a side in common stay together as long as their constraints let them.
bool SketchPicture::PartRingsOf(const Clash& clash) {
  std::vector<int> involved;
  for (int condition : clash.conditions)
    if (std::size_t(condition) < picture.conditions.size())
      std::ranges::copy_if(picture.conditions[std::size_t(condition)].elements, std::back_inserter(involved),
                           [](int element) { return element >= 0; });
  for (auto& constraint : constraints)
    if (constraint.relation->Fixes()) involved.push_back(Find(constraint.elements[0]));
  return PartRings(involved, nullptr);
}

// Lines that constraints keep in their direction.
std::set<int> SketchPicture::FindSteady() const {
  std::set<int> steady;
  for (auto& constraint : constraints) {
    if (!constraint.drives || !(constraint.relation->Has(Relation::Directs) || constraint.relation->Fixes())) continue;
    for (auto& element : constraint.elements)
      if (auto known = element ? elements.find(element->GetImpl()) : elements.end(); known != elements.end())
        if (picture.elements[std::size_t(known->second)].shape == Drawn::Line) steady.insert(known->second);
  }
  return steady;
}

bool SketchPicture::PartRings(const std::vector<int>& ofElements, const std::set<int>* steady) {
  const std::vector<int> parted = neighbours::PartRings(picture, ofElements, steady);
  for (int place : parted) corners.push_back({++lastCorner, place});
  return !parted.empty();
}

// From their first solution on.
void SketchPicture::WriteCorners(int element) const {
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

// Fixed elements belong to the clash when the rest would hold without them. Each one that does not is left out.
std::vector<QORISpecObject_var> SketchPicture::Involved(const Clash& clash) {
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
    if (constraint.relation->Fixes()) fixes.push_back(&constraint);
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
    if (isNear && neighbours::Solve(released).conditions.empty()) {
      involved.push_back(fix->feature);
      fixes.push_back(fix);
    } else {
      alone.isHeld = released.isHeld;
    }
  }
  return involved;
}
}  // namespace neighbours
