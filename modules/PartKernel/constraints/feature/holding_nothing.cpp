#include "PartKernel/constraints/feature/holding_nothing.h"

#include <algorithm>

#include "PartKernel/interfaces/QORIMechanicalProperties.h"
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
