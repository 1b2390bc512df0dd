#pragma once
// A feature as an object of the knowledge language; defaults in QORCkeFeature.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORICkeType)

class QORICkeFeature : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeFeature, QORBaseUnknown, "0f945762-23ce-59bf-92c0-0f04c9376035", "KnowledgeItf")
  virtual QORICkeType_var GetType() = 0;
  virtual QORUnicodeString GetVariableName() = 0;
  virtual void SetVariableName(const QORUnicodeString& name) = 0;
  virtual QORUnicodeString Pathname() = 0;
  virtual QORUnicodeString Function() = 0;
};
QOR_HANDLE(QORICkeFeature)
