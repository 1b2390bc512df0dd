#include "PartKernel/features/QORMfAlias.h"

#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "features/QORIProperty.h"
#include "features/QORIRedrawEvent.h"
#include "features/QORISpecAttrAccess.h"
#include "system/catalogs.h"
#include "system/errors.h"

QOR_REGISTER(QORMfAlias, CodeExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfAlias, QORIAlias)

void QORMfAlias::SetAlias(const QORUnicodeString& alias) {
  QORISpecAttrAccess_var access = GetImpl();
  access->SetString(QORKeySetMechMod::GetKeyMechanicalFeatureMMAlias(access), alias);
  if (QORIRedrawEvent_var tree = GetImpl()) tree->Redraw();
}

// Documents of earlier levels keep it as a property.
int QORMfAlias::ReadStoredAlias(const QORISpecObject_var& feature, QORUnicodeString& alias) {
  QORISpecAttrAccess_var access = feature;
  auto* key = QORKeySetMechMod::GetKeyMechanicalFeatureMMAlias(access);
  if (access && access->TestAttributeValue(key)) {
    alias = access->GetString(key);
    return 0;
  }
  QORIProperty_var properties = feature;
  if (!properties || !properties->is_property_defined("MMAlias")) return E_FAIL;
  alias = properties->get_property_value("MMAlias").GetText();
  return 0;
}

QORUnicodeString QORMfAlias::GetAlias() {
  QORISpecObject_var self = GetImpl();
  QORUnicodeString alias;
  int found = E_FAIL;
  if (QORError* error = qor::Guard([&] { found = ReadStoredAlias(self, alias); })) {
    Flush(error);
    return alias;
  }
  if (found == 0) return alias;
  if (QORIMechanicalTool_var(self)) {
    QORIPrtPart_var part = QORIMechanicalFeature_var(self)->GetPart();
    if (!part) return "";
    if (part->GetMainTool() == self) return QORMsgCatalog::BuildMessage("MechModNLS", "PartBody");
  }
  return self->GetDisplayName();
}
