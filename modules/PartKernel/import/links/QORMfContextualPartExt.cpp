#include "PartKernel/import/links/QORMfContextualPartExt.h"

#include <memory>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMfInput.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "features/QORIConnectable.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "products/QORIConnector.h"
#include "products/QORIProduct.h"

extern "C" int QORMfContextualPartPreCond(QORBaseUnknown* object, const GUID* wanted) {
  if (!(*wanted == QORIMfContextualPart::ClassId() || *wanted == QORIPartition::ClassId())) return 0;
  QORIPrtPart_var part = object;
  QORIProduct_var product = part ? part->GetRootProduct() : nullptr;
  if (product && product->CurrentContext()) return 1;
  QORIProperty_var properties = object;
  return properties && properties->is_property_defined("ContextualPart");
}

QOR_REGISTER(QORMfContextualPartExt, DataExtension, "RidadudovaZavuzaz", "MechanicalPart")
QOR_ANSWERS_IF(QORMfContextualPartExt, QORIMfContextualPart, QORMfContextualPartPreCond)

static QORListValQORBaseUnknown_var LinksOf(const QORISpecAttrAccess_var& part) {
  QORISpecAttrKey* links = QORKeySetMechMod::GetKeyMechanicalPartExternalPartInputs(part);
  return *std::unique_ptr<QORListValQORBaseUnknown_var>(part->ListValues(links, QORIMfInput::ClassName()));
}

int QORMfContextualPartExt::PropagateSynchroMode(int* mode) {
  for (const QORIMfInput_var link : LinksOf(GetImpl())) link->ReactToSynchroMode(mode);
  return 0;
}

// An import holds its link.
int QORMfContextualPartExt::ListImports(QORListValQORISpecObject_var& imports) {
  for (const QORISpecObject_var link : LinksOf(GetImpl())) imports.Append(link->GetFather());
  return 0;
}

int QORMfContextualPartExt::ListRelatedParts(QORListValQORISpecObject_var& parts) {
  QORListValQORISpecObject_var imports;
  ListImports(imports);
  for (const QORIMechanicalImport_var import : imports) {
    QORIMechanicalFeature_var source = import ? import->GetSelectedFeatureInSourceProduct() : nullptr;
    if (source) parts.Append(source->GetPart());
  }
  parts.RemoveDuplicates();
  return 0;
}

int QORMfContextualPartExt::ListConnectables(QORListValQORBaseUnknown_var& connectables) {
  QORListValQORISpecObject_var imports;
  ListImports(imports);
  for (const QORIMechanicalImport_var import : imports) {
    QORIConnector_var relay = import ? import->GetRelayFeature() : nullptr;
    if (relay) connectables.Append(relay->GiveAssociatedConnectable());
  }
  connectables.RemoveDuplicates();
  return 0;
}
