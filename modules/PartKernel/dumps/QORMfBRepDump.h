#pragma once
// Dumps of features, selections and names for developers.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORISpecObject)

class QORMfBRepDump {
 public:
  // The names from the top father down to the feature, separated by "/"; on an error, what was built so far.
  static QORUnicodeString GetFeatureFullName(const QORISpecObject_var& feature);
};
