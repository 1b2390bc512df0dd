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

std::vector<double> qor::ReadNumbers(const QORISpecAttribute_var& list) {
  std::vector<double> numbers;
  for (int i = 1; list && i <= list->Size(); ++i) numbers.push_back(list->GetDouble(i));
  return numbers;
}

void qor::WriteNumbers(const QORISpecAttribute_var& list, const std::vector<double>& numbers) {
  if (list->Size() != int(numbers.size())) list->ClearValue();
  for (std::size_t i = 0; i < numbers.size(); ++i) list->SetDouble(numbers[i], int(i) + 1);
}

QORMathTransformation qor::ReadTransformation(const QORISpecAttribute_var& list) {
  const std::vector<double> values = ReadNumbers(list);
  if (values.size() != Coefficients) return {};
  return {values.data(), Coefficients};
}

void qor::WriteTransformation(const QORISpecAttribute_var& list, const QORMathTransformation& transformation) {
  std::vector<double> values(Coefficients);
  transformation.GetCoef(values.data(), Coefficients);
  WriteNumbers(list, values);
}
