#include "neighbours/shapes/parameters.h"

#include "features/QORIContainer.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeInst.h"
#include "knowledge/QORICkeMagnitude.h"
#include "knowledge/QORICkeParmFactory.h"
#include "knowledge/QORParmDictionary.h"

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

double GetParameter(const QORISpecObject_var& shape, const char* attribute) {
  QORICkeParm_var parameter = shape->GetAttribute(attribute)->GetSpecObject();
  return parameter ? parameter->Value()->AsReal() * ScaleOf(parameter) : 0;
}

void SetParameter(const QORISpecObject_var& shape, const char* attribute, double value) {
  QORICkeParm_var parameter = shape->GetAttribute(attribute)->GetSpecObject();
  parameter->PutReal(value / ScaleOf(parameter));
}
}  // namespace neighbours
