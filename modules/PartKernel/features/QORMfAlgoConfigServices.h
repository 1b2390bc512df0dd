#pragma once
// The software configuration with which the names of a feature were first resolved. Kept with the feature, it lets
// later levels resolve them the same way.
#include "features/QORISpecObject.h"

class QORSoftwareConfiguration;

// Configurations that are handed out belong to the caller.
class QORMfAlgoConfigServices {
 public:
  static HRESULT CreateConfigurationData(
      const QORISpecObject_var& feature);  // room for it; current until one is stored
  static HRESULT CreateCurrentConfiguration(QORSoftwareConfiguration*& configuration);
  // Raises an error when this software is older than the configuration stored.
  static HRESULT GetConfiguration(const QORISpecObject_var& feature, QORSoftwareConfiguration*& configuration,
                                  int& isCurrent);
  static HRESULT StoreConfiguration(const QORISpecObject_var& feature, QORSoftwareConfiguration* configuration);
};
