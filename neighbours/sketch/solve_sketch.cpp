#include "neighbours/sketch/solve_sketch.h"

#include <algorithm>
#include <unordered_map>

#include "features/QORIDescendants.h"
#include "knowledge/outside/QORI2DImportedGeometry.h"
#include "neighbours/build_step.h"
#include "neighbours/sketch/QORSktConstraint.h"
#include "neighbours/sketch/settle.h"

namespace neighbours {
namespace {
class Solving {
 public:
  explicit Solving(const QORISpecObject_var& sketch);
  void Run();

 private:
  // The numbers of an element stand among those of all elements, where they may be shared.
  struct Element {
    QORISpecObject_var feature;
    Drawn drawn;
    std::vector<int> places = {};
  };

  void Add(const QORISpecObject_var& feature);
  int PlaceOf(const QORMathPoint2D& point);
  void Hold(const Element* element);
  const Element* Find(const QORISpecObject_var& feature) const;
  Drawn Present(const QORISpecObject_var& element, const Numbers& all) const;
  Numbers Errors(const Numbers& all) const;

  std::vector<Element> elements;
  std::unordered_map<QORBaseUnknown*, std::size_t> positions;  // by feature
  std::vector<Constraint> constraints;
  Numbers numbers;
  std::vector<int> points;  // places of numbers where the x of a point stands
  std::vector<bool> isHeld;
};

Solving::Solving(const QORISpecObject_var& sketch) {
  for (const QORISpecObject_var& child : qor::DescendantsOf(sketch))
    if (QORI2DConstraint_var(child))
      constraints.push_back(ReadConstraint(child));
    else if (!IsPartOfAxis(child) && ReadDrawn(child))
      Add(child);
  std::erase_if(constraints, [](auto& constraint) { return !constraint.relation; });
  isHeld.resize(numbers.size());
  for (auto& constraint : constraints)
    if (constraint.relation->Holds()) Hold(Find(constraint.elements[0]));
  for (auto& element : elements)
    if (QORI2DImportedGeometry_var(element.feature)) Hold(&element);
}

void Solving::Hold(const Element* element) {
  if (!element) return;
  for (int place : element->places) isHeld[std::size_t(place)] = true;
}

const Solving::Element* Solving::Find(const QORISpecObject_var& feature) const {
  auto known = feature ? positions.find(feature->GetImpl()) : positions.end();
  return known == positions.end() ? nullptr : &elements[known->second];
}

int Solving::PlaceOf(const QORMathPoint2D& point) {
  auto isHere = [&](int place) { return point.DistanceTo(QORMathPoint2D(&numbers[std::size_t(place)])) < Joined; };
  auto known = std::find_if(points.begin(), points.end(), isHere);
  if (known != points.end()) return *known;
  points.push_back(int(numbers.size()));
  numbers.insert(numbers.end(), {point.GetX(), point.GetY()});
  return points.back();
}

void Solving::Add(const QORISpecObject_var& feature) {
  Element element{feature, ReadDrawn(feature)};
  for (std::size_t i = 0; i + 1 < element.drawn.numbers.size(); i += 2) {
    int place = PlaceOf(element.drawn.At(int(i / 2)));
    element.places.insert(element.places.end(), {place, place + 1});
  }
  if (element.drawn.shape == Drawn::Circle) {
    element.places.push_back(int(numbers.size()));
    numbers.push_back(element.drawn.Radius());
  }
  positions[feature->GetImpl()] = elements.size();
  elements.push_back(element);
}

Drawn Solving::Present(const QORISpecObject_var& feature, const Numbers& all) const {
  const Element* element = Find(feature);
  if (!element) return ReadDrawn(feature);  // a part of the axis
  Drawn drawn = element->drawn;
  for (std::size_t i = 0; i < drawn.numbers.size(); ++i) drawn.numbers[i] = all[std::size_t(element->places[i])];
  return drawn;
}

Numbers Solving::Errors(const Numbers& all) const {
  Numbers errors;
  for (auto& constraint : constraints) {
    if (!constraint.drives || constraint.relation->Holds()) continue;
    double value = constraint.GetValue();
    auto& [first, second, third] = constraint.elements;
    for (double measured : constraint.relation->measure(Present(first, all), Present(second, all), Present(third, all)))
      errors.push_back(measured - value);
  }
  for (auto& element : elements)
    if (element.drawn.shape == Drawn::Arc) {
      Drawn arc = Present(element.feature, all);
      errors.push_back(arc.At(0).DistanceTo(arc.At(1)) - arc.At(0).DistanceTo(arc.At(2)));
    }
  return errors;
}

void Solving::Run() {
  if (std::any_of(constraints.begin(), constraints.end(), [](auto& constraint) { return constraint.drives; })) {
    std::vector<int> free;
    for (std::size_t i = 0; i < numbers.size(); ++i)
      if (!isHeld[i]) free.push_back(int(i));
    if (!Settle(numbers, free, [this](const Numbers& all) { return Errors(all); }))
      Refuse("They contradict each other.");
    for (auto& element : elements) {
      WriteDrawn(element.feature, Present(element.feature, numbers).numbers);
      element.feature->SetUpToDate(1);
    }
  }
  for (auto& constraint : constraints) {
    if (constraint.drives || !constraint.parameter) continue;
    Numbers measured = constraint.Measure();  // nothing between elements that do not suit it
    if (!measured.empty()) constraint.SetValue(measured[0]);
  }
}
}  // namespace

void SolveSketch(const QORISpecObject_var& sketch) { Solving(sketch).Run(); }
}  // namespace neighbours
