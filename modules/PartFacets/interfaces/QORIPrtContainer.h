#pragma once
// Feature container of a part document.
#include "system/component.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORISpecObject)

class QORIPrtContainer : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtContainer, QORBaseUnknown, "de9f90ea-1630-11d2-a1cb-00805fc71400", "MecModInterfaces")
  virtual QORISpecObject_var GetPart() = 0;
  virtual QORIContainer_var GetContainer() = 0;
  virtual QORIContainer_var GetGeometryContainer() = 0;
  virtual QORIContainer_var GetResultContainer() = 0;
  virtual QORIContainer_var GetBRepContainer() = 0;
};
QOR_HANDLE(QORIPrtContainer)

namespace qor {
QORISpecObject_var PartIn(const QORBaseUnknown_var& container);  // empty when it is of another kind
QORISpecObject_var PartOf(const QORISpecObject_var& feature);    // the part that the feature belongs to
}  // namespace qor
