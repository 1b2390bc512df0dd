#include "PartKernel/features/QORMfAlgoConfigServices.h"

#include <memory>

#include "NumKit/services/QORSoftwareConfiguration.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORIAlgorithmConfiguration.h"

HRESULT QORMfAlgoConfigServices::CreateConfigurationData(const QORISpecObject_var& feature) {
  QORIAlgorithmConfiguration_var stored = feature;
  if (!stored) return E_FAIL;
  stored->CreateConfigurationData();
  return S_OK;
}

HRESULT QORMfAlgoConfigServices::CreateCurrentConfiguration(QORSoftwareConfiguration*& configuration) {
  configuration = new QORSoftwareConfiguration;
  return S_OK;
}

HRESULT QORMfAlgoConfigServices::GetConfiguration(const QORISpecObject_var& feature,
                                                  QORSoftwareConfiguration*& configuration, int& isCurrent) {
  configuration = nullptr;
  isCurrent = 0;
  QORIAlgorithmConfiguration_var stored = feature;
  if (!stored) return E_FAIL;
  bool current = false;
  if (stored->IsCurrentConfiguration(current) == S_OK && current) {
    isCurrent = 1;
    return CreateCurrentConfiguration(configuration);
  }
  _SEQUENCE_octet data;  // stays empty on a feature without room for it
  stored->GetConfigurationData(data);
  configuration = new QORSoftwareConfiguration(reinterpret_cast<const char*>(data.data()), int(data.size()), 0);
  if (!configuration->IsSupported()) qor::Raise(new QORMfErrInternalError("Algorithme Configuration non supportee"));
  return S_OK;
}

HRESULT QORMfAlgoConfigServices::StoreConfiguration(const QORISpecObject_var& feature,
                                                    QORSoftwareConfiguration* configuration) {
  QORIAlgorithmConfiguration_var stored = feature;
  if (!configuration || !stored) return E_FAIL;
  char* data = nullptr;
  int length = 0;
  configuration->Stream(data, length, 0);
  std::unique_ptr<char[]> owned(data);
  _SEQUENCE_octet octets(data, data + length);
  if (octets.empty()) octets.push_back('N');  // no modifications, yet no longer the current configuration
  stored->SetConfigurationData(octets);
  return S_OK;
}
