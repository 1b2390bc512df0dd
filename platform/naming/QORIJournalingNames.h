#pragma once
#include "features/QORISpecObject.h"

// Answered by containers whose features have names for scripts that are made of several names (QORIJournalingSpec).
class QORIJournalingNames : public QORBaseUnknown {
  QOR_INTERFACE(QORIJournalingNames, QORBaseUnknown, "526ab415-0c76-48c0-b043-054b653b900f", "QORGngName")
  // Appends all features that may bear the name, and perhaps some that don't: whoever asks looks at each. The own names
  // of features are found without this.
  virtual void ListCandidates(const QORUnicodeString& name, QORListValQORISpecObject_var& features) = 0;
};
QOR_HANDLE(QORIJournalingNames)
