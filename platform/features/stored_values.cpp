#include "features/stored_values.h"

#include "features/records/catalogs.h"

static constexpr int Coefficients = 12;

QORListValQORISpecObject_var qor::FeaturesIn(const QORISpecAttribute_var& attribute) {
  QORListValQORISpecObject_var features;
  if (!attribute) return features;
  bool list = attribute->GetType() == tk_list;
  for (int i = list, last = list ? attribute->Size() : 0; i <= last; ++i)
    if (QORISpecObject_var feature = attribute->GetSpecObject(i)) features.Append(feature);
  return features;
}

bool qor::IsLost(const QORISpecAttribute_var& attribute) {
  features::Feature* owner = attribute ? features::FeatureOf(attribute->GetOwner()) : nullptr;
  auto* link = owner ? std::get_if<features::LinkPtr>(&owner->Read(features::NameOf(attribute->GetName()))) : nullptr;
  return link && !(*link)->Get();
}

QORMathTransformation qor::ReadTransformation(const QORISpecAttribute_var& list) {
  if (!list || list->Size() != Coefficients) return {};
  double values[Coefficients];
  for (int i = 0; i < Coefficients; ++i) values[i] = list->GetDouble(i + 1);
  return {values, Coefficients};
}

void qor::WriteTransformation(const QORISpecAttribute_var& list, const QORMathTransformation& transformation) {
  double values[Coefficients];
  transformation.GetCoef(values, Coefficients);
  for (int i = 0; i < Coefficients; ++i) list->SetDouble(values[i], i + 1);
}
