#include "PartKernel/part/built_sources.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "features/QORIDocRoots.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/documents/links.h"
#include "features/records/catalogs.h"
#include "features/update/Update.h"
#include "products/QORIProduct.h"
#include "system/errors.h"

// A part and what holds its features build nothing, and are as up to date as these from their first update on.
static bool OnlyHolds(const QORISpecAttrAccess_var& feature) {
  if (QORIMechanicalPartProperties_var(feature)) return true;
  if (!QORIPrtPart_var(feature) && !QORIBasicTool_var(feature)) return false;
  return feature->GetQuality(QORKeySetMechMod::GetKeyMechanicalFeature_FtrList(feature)) == sp_IN;
}

static bool IsBuilt(const QORISpecObject_var& feature) {
  if (feature->IsUpToDate(nullptr)) return true;
  bool isBuilt = OnlyHolds(feature);
  if (isBuilt)
    features::ForEachInputOf(*features::FeatureOf(feature), [&](features::Feature& input, const features::Link&) {
      return isBuilt = IsBuilt(&input);
    });
  return isBuilt;
}

void UpdateBuiltSources(const QORISpecObject_var& part) {
  const QORDocument* home = QORDocument::Of(part);
  for (features::Document* source : home ? features::SourcesOf(*home) : std::vector<features::Document*>())
    for (const QORIProduct_var root : qor::RootsOf(static_cast<QORDocument*>(source))) {
      const QORISpecObject_var other = root ? root->ContentOf(0) : nullptr;
      if (!other || other->ActiveUpdate() || other->IsUpToDate(nullptr) || !IsBuilt(other)) continue;
      Flush(qor::Guard([&] { other->Update(nullptr); }));  // what fails is told to whoever asks for it
    }
}
