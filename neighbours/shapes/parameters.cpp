#include "neighbours/shapes/parameters.h"

#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORParmDictionary.h"
#include "neighbours/build_step.h"

namespace neighbours {
// Parameters keep metres.
static double ScaleOf(const QORICkeParm_var& parameter) {
  return parameter->Magnitude() == QORParmDictionary::FindMagnitude("Length") ? 1000 : 1;
}

void NeedParameters(const QORISpecObject_var& shape, std::initializer_list<ShapeParameter> parameters) {
  QORICkeParmFactory_var factory = shape->GetFeatContainer();
  for (auto& [attribute, kind, start] : parameters) {
    QORISpecAttribute_var held = shape->GetAttribute(attribute);
    if (!held || held->TestValue()) continue;
    held->SetSpecObject(kind == ShapeParameter::Length ? factory->MakeLength(attribute, 0)
                                                       : factory->MakeAngle(attribute, 0));
    QORIDescendants_var(shape)->AppendChild(held->GetSpecObject());
    SetParameter(shape, attribute, start);
  }
}

// Programs ask for it by name.
static QORICkeParm_var ParameterOf(const QORISpecObject_var& shape, const char* name) {
  if (!shape || shape->IsNull()) Refuse("There is no shape: it was not given, or it is gone.");
  QORISpecAttribute_var held = shape->GetAttribute(name);
  QORICkeParm_var parameter = held ? held->GetSpecObject() : nullptr;
  if (!parameter) Refuse("\"" + shape->GetDisplayName() + "\" has no parameter \"" + name + "\".");
  return parameter;
}

double GetParameter(const QORISpecObject_var& shape, const char* attribute) {
  QORICkeParm_var parameter = ParameterOf(shape, attribute);
  return parameter->Value()->AsReal() * ScaleOf(parameter);
}

void SetParameter(const QORISpecObject_var& shape, const char* attribute, double value) {
  QORICkeParm_var parameter = ParameterOf(shape, attribute);
  parameter->PutReal(value / ScaleOf(parameter));
}
}  // namespace neighbours
