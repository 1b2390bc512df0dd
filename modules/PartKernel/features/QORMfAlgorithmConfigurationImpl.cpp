// Keeps a software configuration in an attribute of the feature; empty, it means the current one.
#include "PartKernel/interfaces/QORIAlgorithmConfiguration.h"
#include "features/QORISpecObject.h"

class QORMfAlgorithmConfigurationImpl : public qor::Answers<qor::Object, QORIAlgorithmConfiguration> {
  QOR_CLASS(QORMfAlgorithmConfigurationImpl, QORBaseUnknown)

  HRESULT CreateConfigurationData() override {
    if (HasConfigurationData()) return E_FAIL;
    QORISpecObject_var(GetImpl())->AddAttribute(attributeName, tk_list, tk_octet, sp_NEUTRAL);
    return S_OK;
  }

  bool HasConfigurationData() override { return !!Attribute(); }

  HRESULT IsCurrentConfiguration(bool& current) override {
    QORISpecAttribute_var attribute = Attribute();
    if (!attribute) return E_FAIL;
    current = attribute->GetOctets().empty();
    return S_OK;
  }

  HRESULT GetConfigurationData(_SEQUENCE_octet& data) override {
    QORISpecAttribute_var attribute = Attribute();
    if (!attribute || attribute->GetOctets().empty()) return E_FAIL;
    data = attribute->GetOctets();
    return S_OK;
  }

  HRESULT SetConfigurationData(const _SEQUENCE_octet& data) override {
    QORISpecAttribute_var attribute = Attribute();
    return attribute ? attribute->SetOctets(data) : E_FAIL;
  }

 private:
  static constexpr const char* attributeName = "_AlgorithmConfiguration";

  QORISpecAttribute_var Attribute() const { return QORISpecObject_var(GetImpl())->GetAttribute(attributeName); }
};
QOR_REGISTER(QORMfAlgorithmConfigurationImpl, CodeExtension, "RidadudovaZavuzaz", "GeometricalData")
QOR_ANSWERS(QORMfAlgorithmConfigurationImpl, QORIAlgorithmConfiguration)
