#include "neighbours/commands/shapes.h"

#include <algorithm>
#include <sstream>

#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "features/stored_values.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"
#include "neighbours/order.h"
#include "neighbours/sketch/place/position.h"
#include "neighbours/sketch/place/shape_below.h"
#include "products/QORIMove.h"
#include "system/errors.h"
#include "system/numbers.h"
#include "system/processes.h"

namespace neighbours {
using Feature = QORISpecObject_var;

static constexpr double Rounding = 1e-9;
static constexpr double Opposite = 1e-8;  // so far directions may be from it that were typed as they were shown

void RefuseInput(const std::string& why) {
  QORUnicodeString text(why.c_str());
  auto* error = new QORInputError("Refused", "ShapeCommands");
  error->SetNLSParameters(1, &text);
  qor::Raise(error);
}

// The number that is meant where only a comma is wrong, else another one.
static std::string ShowHowToType(std::string word) {
  while (word.ends_with(',')) word.pop_back();
  std::ranges::replace(word, ',', '.');
  const bool isNumber =
      !word.empty() && word.find_first_not_of("-.0123456789") == word.npos && std::ranges::count(word, '.') <= 1;
  return isNumber ? word : "12.5";
}

double ReadTyped(const std::string& word, const std::string& meaning) {
  qor::EnglishNumbers decimalPoint;
  char* end = nullptr;
  const double number = std::strtod(word.c_str(), &end);
  if (word.empty() || *end || !std::isfinite(number))
    RefuseInput("\"" + word + "\" is no number for the " + meaning + ". Type it like " + ShowHowToType(word) +
                ", without a unit, and with blanks between numbers.");
  return number;
}

static void SetFields(const ShapeKind& kind, const Feature& shape, const ShapeValues& values) {
  for (size_t i = 0; i < values.numbers.size(); ++i) SetParameter(shape, kind.fields[i].name, values.numbers[i]);
}

static Feature MakeDrawn(const ShapeInputs& inputs, const ShapeValues& values) {
  Feature sketch = MakeSketch(inputs.part, inputs.support, inputs.picked);
  Draw(sketch, values.text);
  if (inputs.picked) StandOnShapeBelow(sketch);  // who names a face means that one
  return sketch;
}

static Feature MakeProfiled(const ShapeKind& kind, const ShapeInputs& inputs, const ShapeValues& values) {
  Feature shape = MakeSwept(kind.name, inputs.support);
  SetFields(kind, shape, values);
  return shape;
}

static Feature MakeDressed(const ShapeKind& kind, const ShapeInputs& inputs, const ShapeValues& values) {
  Feature shape = MakeDressUp(inputs.part, kind.name, inputs.edges);
  SetFields(kind, shape, values);
  return shape;
}

// What a feature is part of: a body that an operation has taken in belongs to that operation.
static Feature Above(const Feature& feature) {
  QORIMechanicalTool_var body = feature;
  Feature taker = body ? body->GetBooleanOperation() : nullptr;
  return taker ? taker : feature->GetFather();
}

// It may lie in a set within the body, or in another body that this one has taken in.
static bool Holds(const Feature& body, Feature one) {
  while (one && !(one == body)) one = Above(one);
  return !!one;
}

bool IsBeingBuilt(const Feature& body) {
  return Holds(body, ToolAtWork(QORIPrtContainer_var(body->GetFeatContainer())->GetPart()));
}

// What people have just drawn goes into the main body, where they go on then.
static Feature MakeCombined(const ShapeInputs& inputs, const ShapeValues& values) {
  if (IsBeingBuilt(inputs.support)) {
    const Feature main = QORIPrtPart_var(inputs.part)->GetMainTool();
    if (!main || Holds(inputs.support, main))
      RefuseInput("A body cannot take itself in. First choose \"Continue Here\" on the one that takes it in.");
    QORIPrtManagement_var(inputs.part)->SetCurrentFeature(main);
  }
  return MakeCombination(inputs.support, values.text.c_str());
}

// --- Explicit elements: where they are is told as a text ---

static bool IsKind(const ShapeKind& kind, std::string_view name) { return kind.name == name; }

namespace {
struct Place {
  QORMathPoint point;
  QORMathVector direction = {};  // with the length of a line
};
}  // namespace

// A point, then the end of a line or the normal of a plane.
static Place ReadPlace(const ShapeKind& kind, const std::string& place) {
  std::vector<double> numbers;
  std::istringstream text(place);
  for (std::string word; text >> word;) numbers.push_back(ReadTyped(word, "place"));
  const bool isPoint = IsKind(kind, "Point");
  if (numbers.size() != (isPoint ? 3 : 6))
    RefuseInput(isPoint ? "A point takes three numbers, such as 10 20 30."
                        : "This takes six numbers, as told below the field.");
  const QORMathPoint point(numbers.data());
  if (isPoint) return {point};
  const QORMathVector direction = QORMathPoint(numbers.data() + 3) - (IsKind(kind, "Line") ? point : QORMathO);
  if (direction.Norm() < Rounding) RefuseInput("\"" + place + "\" gives no direction");
  return {point, direction};
}

// They stand beside the shapes, and need no update.
static Feature MakeExplicit(const ShapeKind& kind, const ShapeInputs& inputs, const ShapeValues& values) {
  const auto [point, direction] = ReadPlace(kind, values.text);
  QORIHSXFactory_var factory = inputs.part->GetFeatContainer();
  Feature made = IsKind(kind, "Point")  ? factory->CreatePoint(point, "")
                 : IsKind(kind, "Line") ? factory->CreateLine(point, point + direction, "")
                                        : factory->CreatePlane(QORMathPlane(point, QORMathDirection(direction)), "");
  QORIDescendants_var(ToolAtWork(inputs.part))->AppendChild(made);
  return made;
}

static Feature Make(const ShapeKind& kind, const ShapeInputs& inputs, const ShapeValues& values) {
  switch (kind.support) {
    case ShapeKind::None:
      return MakeExplicit(kind, inputs, values);
    case ShapeKind::Plane:
      return MakeDrawn(inputs, values);
    case ShapeKind::Sketch:
      return MakeProfiled(kind, inputs, values);
    case ShapeKind::Edges:
      return MakeDressed(kind, inputs, values);
    case ShapeKind::Body:
      return MakeCombined(inputs, values);
  }
  return nullptr;
}

QORISpecObject_var MakeShape(const ShapeKind& kind, const ShapeInputs& inputs, const ShapeValues& values) {
  Feature made = Make(kind, inputs, values);
  RequireOrder(inputs.support, made);
  for (const Feature& edge : inputs.edges) RequireOrder(edge, made);
  return made;
}

static Place PlaceOf(const Feature& element) {
  RestoreGeometry(element);
  if (QORPlane_var plane = element) return {plane->GetMathPlane().GetOrigin(), plane->GetMathPlane().GetNormal()};
  if (QORPoint_var point = element) return {point->GetPoint(), {}};
  QORLine_var line = element;
  if (!line) RefuseInput("\"" + element->GetDisplayName().ToUtf8() + "\" has no place that can be typed");
  QORCrvLimits ends = line->limits();
  return {line->point(ends.low), line->point(ends.high) - line->point(ends.low)};
}

std::string DescribePlace(const ShapeKind& kind, const Feature& element) {
  auto [point, direction] = PlaceOf(element);
  QORMathVector second = IsKind(kind, "Line") ? point + direction - QORMathO : direction;
  std::vector<double> numbers = {point.GetX(), point.GetY(), point.GetZ()};
  if (!IsKind(kind, "Point")) numbers.insert(numbers.end(), {second.GetX(), second.GetY(), second.GetZ()});
  qor::EnglishStream<std::ostringstream> text;
  text.precision(9);
  for (double number : numbers) text << (text.tellp() ? " " : "") << (std::abs(number) < Rounding ? 0 : number);
  return text.str();
}

// The shortest one that takes the first direction to the second.
static QORMathTransformation Turn(const QORMathPoint& centre, const QORMathVector& first, const QORMathVector& second) {
  QORMathVector axis = first ^ second;
  if (axis.Norm() < Opposite * first.Norm() * second.Norm())
    axis = std::abs(first.GetX()) < first.Norm() / 2 ? first ^ QORMathI : first ^ QORMathJ;
  return {first.GetAngleTo(second), QORMathLine(centre, axis)};
}

// The direction that it had before one was first typed in its panel.
static QORMathVector FirstDirection(const Feature& element, const QORMathVector& now) {
  QORISpecAttribute_var first = element->AddAttribute("FirstDirection", tk_list, tk_double, sp_NEUTRAL);
  if (!first->Size()) qor::WriteNumbers(first, {now.GetX(), now.GetY(), now.GetZ()});
  return QORMathPoint(qor::ReadNumbers(first).data()) - QORMathO;
}

// It is moved, so that all that stands on it goes along. Sketches turn with their plane, and shortest turns in a row
// may add up to one within it. So each direction is reached over the first one, whatever was typed in between.
void PlaceAnew(const ShapeKind& kind, const Feature& element, const std::string& text) {
  const auto [to, direction] = ReadPlace(kind, text);
  auto [from, old] = PlaceOf(element);
  QORMathTransformation move(to - from);
  if (!IsKind(kind, "Point")) {
    if (IsKind(kind, "Line")) move = move * QORMathTransformation(from, direction.Norm() / old.Norm());
    if (old.GetAngleTo(direction) > Rounding) {
      const QORMathVector first = FirstDirection(element, old);
      move = move * Turn(from, first, direction) * Turn(from, first, old).Inverse();
    }
  }
  if (!move.IsIdentity()) QORIMove_var(element)->Move(move);
}
}  // namespace neighbours
