#pragma once
// Software configuration frozen on a feature.
#include "system/component.h"

class _SEQUENCE_octet;

class QORIAlgorithmConfiguration : public QORBaseUnknown {
  QOR_INTERFACE(QORIAlgorithmConfiguration, QORBaseUnknown, "b0c0d0ba-f4e3-11d3-be04-0004ac9617e5", "RidadudovaZavuzaz")
  virtual HRESULT CreateConfigurationData() = 0;
  virtual bool HasConfigurationData() = 0;
  virtual HRESULT IsCurrentConfiguration(bool& current) = 0;
  virtual HRESULT GetConfigurationData(_SEQUENCE_octet& data) = 0;
  virtual HRESULT SetConfigurationData(const _SEQUENCE_octet& data) = 0;
};
QOR_HANDLE(QORIAlgorithmConfiguration)
