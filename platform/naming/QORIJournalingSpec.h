#pragma once
#include "system/component.h"
#include "system/text.h"

// Answered by features that have a name for scripts; others go by their feature name.
class QORIJournalingSpec : public QORBaseUnknown {
  QOR_INTERFACE(QORIJournalingSpec, QORBaseUnknown, "5f0f8a52-7c4e-4d1e-9b57-3a6f0c2e8d41", "QORGngName")
  virtual HRESULT GetJournalingName(QORUnicodeString& name) = 0;
};
QOR_HANDLE(QORIJournalingSpec)
