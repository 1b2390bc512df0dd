#include "neighbours/sketch/feature/elements.h"

#include <algorithm>
#include <cmath>

#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathConstants.h"
#include "features/QORIDescendants.h"
#include "features/stored_rules.h"
#include "features/stored_values.h"
#include "knowledge/outside/QORI2DGeomReport.h"

namespace neighbours {
static constexpr const char* NumbersAttribute = "Numbers";

static const struct {
  const char* type;
  Drawn drawn;
} axis[] = {{"2DAxis_Origin", {Drawn::Point, {0, 0}}},
            {"2DAxis_HDirection", {Drawn::Line, {0, 0, 1, 0}}},
            {"2DAxis_VDirection", {Drawn::Line, {0, 0, 0, 1}}}};

// Null for what is no feature, such as a selected edge.
static const Drawn* FindAxisPart(const QORISpecObject_var& element) {
  for (auto& [type, drawn] : axis)
    if (element && element->GetType() == type) return &drawn;
  return nullptr;
}

bool IsPartOfAxis(const QORISpecObject_var& element) { return FindAxisPart(element); }

Drawn ReadDrawn(const QORISpecObject_var& element) {
  if (!element) return {};
  if (const Drawn* part = FindAxisPart(element)) return *part;
  QORISpecAttribute_var stored = element->GetAttribute(NumbersAttribute);
  if (!stored) return {};
  const std::vector<double> numbers = qor::ReadNumbers(stored);
  return {ShapeOf(numbers), numbers};
}

static const qor::StoredRule rules[] = {
    {"2DPoint", [](const QORISpecObject_var& point) { return ReadDrawn(point).shape == Drawn::Point; }},
    {"2DLine", [](const QORISpecObject_var& line) { return ReadDrawn(line).shape == Drawn::Line; }},
    {"2DCircle", [](const QORISpecObject_var& circle) {
       Drawn::Shape shape = ReadDrawn(circle).shape;
       return shape == Drawn::Circle || shape == Drawn::Arc;
     }}};

void WriteDrawn(const QORISpecObject_var& element, const std::vector<double>& numbers) {
  qor::WriteNumbers(element->GetAttribute(NumbersAttribute), numbers);
}

// An arc still runs counterclockwise, so its ends change places.
Drawn Mirrored(const Drawn& drawn, const Drawn& line) {
  QORMathVector2D along = line.Along() / line.At(0).DistanceTo(line.At(1));
  Drawn mirrored = drawn;
  for (int i = 0; i < int(drawn.numbers.size()) / 2; ++i) {
    QORMathVector2D place = drawn.At(i) - line.At(0);
    (line.At(0) + (2 * (place * along) * along - place)).GetCoord(&mirrored.numbers[std::size_t(2 * i)]);
  }
  if (drawn.shape != Drawn::Arc) return mirrored;
  const auto ends = mirrored.numbers.begin() + 2;
  std::swap_ranges(ends, ends + 2, ends + 2);
  return mirrored;
}

void Mirror(const QORISpecObject_var& element, const Drawn& line) {
  const Drawn drawn = ReadDrawn(element);
  QORISpecAttribute_var corners = element->GetAttribute(Corners);
  if (drawn.shape == Drawn::Arc && corners->Size() == 2) {
    int first = corners->GetInteger(1);
    corners->SetInteger(corners->GetInteger(2), 1);
    corners->SetInteger(first, 2);
  }
  WriteDrawn(element, Mirrored(drawn, line).numbers);
}

static QORMathBox ExtentOf(const Drawn& drawn) {
  QORMathBox box;
  auto add = [&](double parameter) {
    QORMathPoint2D point = drawn.Evaluate(parameter);
    box.AddInside(QORMathPoint(point.GetX(), point.GetY(), 0));
  };
  QORCrvLimits limits = drawn.Limits();
  add(limits.low);
  add(limits.high);
  double quarter = std::ceil(limits.low / QORPIBY2) * QORPIBY2;
  for (; drawn.IsRound() && quarter < limits.high; quarter += QORPIBY2) add(quarter);
  return box;
}

// Of all that bounds the profile.
static std::vector<QORMathBox> ExtentsOfElements(const QORISpecObject_var& sketch) {
  std::vector<QORMathBox> extents;
  for (const QORISpecObject_var& element : qor::ChildrenOf(sketch, QORI2DGeomReport::ClassName())) {
    const Drawn drawn = ReadDrawn(element);
    if (drawn.shape < Drawn::Line || element->GetAttribute("Construction")->GetInteger()) continue;
    extents.push_back(ExtentOf(drawn));
  }
  return extents;
}

std::vector<QORMathBox> ExtentsOfFigures(const QORISpecObject_var& sketch) {
  std::vector<QORMathBox> figures;
  for (QORMathBox figure : ExtentsOfElements(sketch)) {
    auto touches = [&](const QORMathBox& other) { return other.IsIntersecting(figure, Joined); };
    auto other = std::ranges::find_if(figures, touches);
    for (; other != figures.end(); other = std::ranges::find_if(figures, touches)) {
      figure.AddInside(*other);
      figures.erase(other);
    }
    figures.push_back(figure);
  }
  return figures;
}

QORMathBox ExtentOfDrawing(const QORISpecObject_var& sketch) {
  QORMathBox box;
  for (const QORMathBox& element : ExtentsOfElements(sketch)) box.AddInside(element);
  if (box.IsEmpty()) box.AddInside(QORMathO);
  return box;
}

QORMathPoint2D MiddleOf(const QORMathBox& extent) {
  const QORMathPoint middle = extent.GetStartPoint() + (extent.GetEndPoint() - extent.GetStartPoint()) / 2;
  return {middle.GetX(), middle.GetY()};
}

QORMathPoint2D MiddleOfDrawing(const QORISpecObject_var& sketch) { return MiddleOf(ExtentOfDrawing(sketch)); }
}  // namespace neighbours
