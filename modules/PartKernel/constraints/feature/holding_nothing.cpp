#include "PartKernel/constraints/feature/holding_nothing.h"

#include <algorithm>
#include <tuple>
#include <vector>

#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "features/QORIAlias.h"
#include "features/documents/QORDocument.h"
#include "features/records/attributes.h"
#include "features/records/catalogs.h"
#include "products/model.h"

// Elements of an assembly are connectors, with the way to their component.
static bool LeadsToMissingFile(const QORBaseUnknown_var& element) {
  products::Feature* connector = features::FeatureOf(element);
  for (int i = 1, count = connector ? features::Size(*connector, products::Attribute().path) : 0; i <= count; ++i)
    if (products::Feature* step = features::ReadExternal(*connector, products::Attribute().path, i);
        step && !products::MissingFileOf(*step).empty())
      return true;
  return false;
}

bool qor::HoldsNothing(const QORICst_var& constraint) {
  return !qor::IsInactive(constraint) && constraint->ReadStatus() == CstStatus_False_Broken &&
         std::ranges::none_of(constraint->GetElements(), LeadsToMissingFile);
}

QORUnicodeString qor::NameConstraints(const QORListValQORBaseUnknown_var& constraints, const QORDocument* shown) {
  std::vector<std::tuple<std::string, int, std::string>> all;  // with their assembly, unless that is shown
  for (const QORISpecObject_var constraint : constraints) {
    const features::Feature& record = *features::FeatureOf(constraint);
    const bool isBelow = record.container->document != shown;
    all.emplace_back(isBelow ? " of " + AliasOf(constraint->GetFather()).ToUtf8() : "", record.number,
                     AliasOf(constraint).ToUtf8());
  }
  std::ranges::sort(all);
  std::string names;
  for (const auto& [assembly, number, name] : all) AddToList(names, name + assembly);
  return names.c_str();
}
