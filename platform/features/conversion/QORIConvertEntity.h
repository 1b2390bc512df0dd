#pragma once
// An element of a model of the older generation that can become features.
#include "features/clipboard/QORFormat.h"

QOR_DECLARE(QORIContainer)

class QORIConvertEntity : public QORBaseUnknown {
  QOR_INTERFACE(QORIConvertEntity, QORBaseUnknown, "a1676667-4f42-549b-8634-3e78257d958c", "QORObjectModelerBase")
  // Appends the features that were made in the container.
  virtual void Convert(QORListValQORBaseUnknown_var& made, QORListPtrQORFormat& formats,
                       const QORIContainer_var& container) = 0;
};
QOR_HANDLE(QORIConvertEntity)
