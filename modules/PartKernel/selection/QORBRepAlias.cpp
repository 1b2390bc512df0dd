// The name under which people see a selected face, edge or vertex: that of its
// kind.
#include "PartKernel/interfaces/QORICharacteristicAxis.h"
#include "PartKernel/interfaces/QORICharacteristicExtremity.h"
#include "PartKernel/interfaces/QORICharacteristicPlanarSubElement.h"
#include "PartKernel/interfaces/QORIFVertexAccess.h"
#include "PartKernel/interfaces/QORIREdgeAccess.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "features/QORIAlias.h"
#include "system/catalogs.h"

class QORBRepAlias : public qor::Answers<qor::Object, QORIAlias> {
  QOR_CLASS(QORBRepAlias, QORBaseUnknown)

  void SetAlias(const QORUnicodeString&) override {}

  QORUnicodeString GetAlias() override;
};
QOR_REGISTER(QORBRepAlias, CodeExtension, "RidadudovaZavuzaz", "QORBrpObject", "QORBRepAccessImpl",
             "QORBRepAccessSubElemImpl")
QOR_ANSWERS(QORBRepAlias, QORIAlias)

QORUnicodeString QORBRepAlias::GetAlias() {
  static const struct {
    const char *interfaceName, *key;
  } kinds[] = {
      {QORIRSur::ClassName(), "FeatureRSUR"},
      {QORIREdgeAccess::ClassName(), "FeatureREDGE"},
      {QORIFVertexAccess::ClassName(), "FeatureFVERTEX"},
      {QORICharacteristicExtremity::ClassName(), "FeatureEXTREMITY"},
      {QORICharacteristicAxis::ClassName(), "FeatureAXIS"},
      {QORICharacteristicPlanarSubElement::ClassName(), "FeaturePLANARSUBELEMENT"},
  };

  for (auto& kind : kinds)
    if (QORBaseUnknown* answer = GetImpl()->QueryInterface(kind.interfaceName)) {
      answer->Release();
      return QORMsgCatalog::BuildMessage("MechModNLS", kind.key);
    }
  return GetImpl()->IsA();
}
