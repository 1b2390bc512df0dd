#pragma once
// The container of a document's containers.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIContainer)

class QORICompoundContainer : public QORBaseUnknown {
  QOR_INTERFACE(QORICompoundContainer, QORBaseUnknown, "e59632b3-e5be-5260-bd80-8fe0e5bd3f38", "QORObjectModelerBase")
  // Looks for the user identifier first, then for the type; empty when there is none.
  virtual QORIContainer_var GetContainer(const QORUnicodeString& name) = 0;
};
QOR_HANDLE(QORICompoundContainer)
