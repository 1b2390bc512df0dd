#include "neighbours/shapes/parameters.h"

#include <cmath>

#include "features/QORIAlias.h"
#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORParmDictionary.h"
#include "knowledge/literals.h"
#include "neighbours/build_step.h"
#include "neighbours/shapes/ShapeKind.h"

namespace neighbours {
// Parameters keep metres.
static double ScaleOf(const QORICkeParm_var& parameter) {
  return parameter->Magnitude() == QORParmDictionary::FindMagnitude("Length") ? 1000 : 1;
}

void NeedParameters(const QORISpecObject_var& shape) {
  QORICkeParmFactory_var factory = shape->GetFeatContainer();
  const ShapeKind* made = FindShapeKind(shape);
  if (!made) return;  // from a start-up that no table knows, such as that of a damaged document
  for (auto& [name, kind, start, optional] : made->fields) {
    if (kind != ShapeField::Length && kind != ShapeField::Angle) continue;
    QORISpecAttribute_var held = shape->GetAttribute(name);
    if (held->TestValue()) continue;
    held->SetSpecObject(kind == ShapeField::Length ? factory->MakeLength(name, 0) : factory->MakeAngle(name, 0));
    QORIDescendants_var(shape)->AppendChild(held->GetSpecObject());
    SetParameter(shape, name, start);
  }
}

// Programs ask for it by name.
static QORICkeParm_var ParameterOf(const QORISpecObject_var& shape, const char* name) {
  if (!shape || shape->IsNull()) Refuse("There is no shape: it was not given, or it is gone.");
  QORISpecAttribute_var held = shape->GetAttribute(name);
  QORICkeParm_var parameter = held ? held->GetSpecObject() : nullptr;
  if (!parameter) Refuse("\"" + qor::AliasOf(shape) + "\" has no parameter \"" + name + "\".");
  return parameter;
}

double GetParameter(const QORISpecObject_var& shape, const char* attribute) {
  QORICkeParm_var parameter = ParameterOf(shape, attribute);
  return parameter->Value()->AsReal() * ScaleOf(parameter);
}

void SetParameter(const QORISpecObject_var& shape, const char* attribute, double value) {
  QORICkeParm_var parameter = ParameterOf(shape, attribute);
  if (!std::isfinite(value)) Refuse(QORUnicodeString("\"") + attribute + "\" needs a number.");
  if (std::string why = cke::WhyComputed(parameter); !why.empty()) Refuse((why + ".").c_str());
  parameter->PutReal(value / ScaleOf(parameter));
}

void ExchangeParameters(const QORISpecObject_var& shape, const char* one, const char* other) {
  QORISpecObject_var first = ParameterOf(shape, one), second = ParameterOf(shape, other);
  shape->GetAttribute(one)->SetSpecObject(second);
  shape->GetAttribute(other)->SetSpecObject(first);
  first->SetName(other);
  second->SetName(one);
}
}  // namespace neighbours
