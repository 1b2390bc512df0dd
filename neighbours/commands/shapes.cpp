#include "neighbours/commands/shapes.h"

#include <sstream>

#include "NumKit/QORMathConstants.h"
#include "NumKit/QORMathPlane.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "commands/workshops/factory.h"
#include "features/LifeCycleObject.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "knowledge/outside/QORIHSXFactory.h"
#include "knowledge/outside/QORISketch.h"
#include "neighbours/making.h"

namespace neighbours {
using Feature = QORISpecObject_var;

void RefuseInput(const std::string& why) {
  QORUnicodeString text(why.c_str());
  auto* error = new QORInputError("Refused", "ShapeCommands");
  error->SetNLSParameters(1, &text);
  qor::Raise(error);
}

static void SetFields(const ShapeKind& kind, const Feature& shape, const ShapeValues& values) {
  for (size_t i = 0; i < values.numbers.size(); ++i) SetParameter(shape, kind.fields[i].name, values.numbers[i]);
}

static Feature MakeDrawn(const ShapeKind&, const ShapeInputs& inputs, const ShapeValues& values) {
  Feature sketch = MakeSketch(inputs.part, inputs.support);
  if (QORError* error = qor::Guard([&] { Draw(sketch, values.text); })) {
    LifeCycleObject_var(sketch)->remove(0);
    qor::Raise(error);
  }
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

// The work may go on in a set within the body, or in another body that this one has taken in.
static Feature MakeCombined(const ShapeKind&, const ShapeInputs& inputs, const ShapeValues& values) {
  Feature body = inputs.support;
  for (Feature at = ToolAtWork(QORIPrtContainer_var(body->GetFeatContainer())->GetPart()); at; at = Above(at))
    if (at == body)
      RefuseInput("A body cannot take itself in. First choose \"Continue Here\" on the one that takes it in.");
  return MakeCombination(inputs.support, values.text.c_str());
}

// Explicit elements stand beside the shapes, and need no update.
static Feature MakeExplicit(const ShapeKind& kind, const ShapeInputs& inputs, const ShapeValues& values) {
  bool isPoint = std::string_view(kind.name) == "Point";
  double numbers[6] = {};
  std::istringstream text(values.text);
  for (int i = 0; i < (isPoint ? 3 : 6); ++i)
    if (!(text >> numbers[i])) RefuseInput("\"" + values.text + "\" has too few numbers");
  QORMathPoint first(numbers), second(numbers + 3);
  QORIHSXFactory_var factory = inputs.part->GetFeatContainer();
  Feature made = isPoint ? factory->CreatePoint(first, "")
                 : std::string_view(kind.name) == "Line"
                     ? factory->CreateLine(first, second, "")
                     : factory->CreatePlane(QORMathPlane(first, QORMathDirection(QORMathVector(numbers + 3))), "");
  QORIDescendants_var(ToolAtWork(inputs.part))->AppendChild(made);
  return made;
}

const std::vector<ShapeKind>& GetShapeKinds() {
  constexpr auto Length = ShapeField::Length, Angle = ShapeField::Angle;
  static const std::vector<ShapeField> prism = {{"FirstLength", Length, 20}, {"SecondLength", Length, 0, true}};
  static const std::vector<ShapeKind> kinds = {
      {"Sketch", "plane drawn…", ShapeKind::Plane, {{"Drawn", ShapeField::Text, 0}}, MakeDrawn},
      {"Pad", "sketch length [length the other way]", ShapeKind::Sketch, prism, MakeProfiled},
      {"Pocket", "sketch length [length the other way]", ShapeKind::Sketch, prism, MakeProfiled},
      {"Revolution",
       "sketch [angle [angle the other way]]",
       ShapeKind::Sketch,
       {{"FirstAngle", Angle, QOR2PI, true}, {"SecondAngle", Angle, 0, true}},
       MakeProfiled},
      {"Chamfer", "edge… length", ShapeKind::Edges, {{"Length", Length, 1}}, MakeDressed},
      {"Fillet", "edge… radius", ShapeKind::Edges, {{"Radius", Length, 5}}, MakeDressed},
      {"BooleanOperation",
       "body Add|Remove|Intersect",
       ShapeKind::Body,
       {{"Operation", ShapeField::Operation, 0}},
       MakeCombined},
      {"Point", "x y z", ShapeKind::None, {{"Place", ShapeField::Text, 0}}, MakeExplicit},
      {"Line", "x y z, then those of its end", ShapeKind::None, {{"Ends", ShapeField::Text, 0}}, MakeExplicit},
      {"Plane", "x y z, then its normal", ShapeKind::None, {{"Place", ShapeField::Text, 0}}, MakeExplicit},
  };
  return kinds;
}

const ShapeKind* FindShapeKind(const Feature& feature) {
  static const std::pair<const char*, const char*> names[] = {{"Prism", "Pad"},
                                                              {"Revol", "Revolution"},
                                                              {"Chamfer", "Chamfer"},
                                                              {"Fillet", "Fillet"},
                                                              {"BooleanOperation", "BooleanOperation"}};
  for (auto [type, name] : names) {
    if (!feature->IsSubTypeOf(type)) continue;
    bool isPocket = std::string_view(type) == "Prism" && feature->GetAttribute("Polarity")->GetString() == "PrtRemove";
    for (const ShapeKind& kind : GetShapeKinds())
      if (std::string_view(kind.name) == (isPocket ? "Pocket" : name)) return &kind;
  }
  return nullptr;
}
}  // namespace neighbours
