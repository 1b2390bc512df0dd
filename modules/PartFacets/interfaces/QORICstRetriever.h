#pragma once
// Finds or makes constraints on picked elements.
#include "system/component.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIDimCst)
QOR_DECLARE(QORISpecObject)

class QORICstRetriever : public QORBaseUnknown {
  QOR_INTERFACE(QORICstRetriever, QORBaseUnknown, "7fc78333-87e9-0000-0280-030bf0000000", "MecModInterfaces")
  virtual QORIDimCst_var FindConstraint(QORISpecObject_var element1, QORISpecObject_var element2, int type) = 0;
  virtual QORIDimCst_var FindConstraint(QORISpecObject_var element, int type) = 0;
  virtual QORIDimCst_var FindOrCreateConstraint(QORISpecObject_var element1, QORISpecObject_var element2, int type,
                                                QORIContainer_var container) = 0;
  virtual QORIDimCst_var FindOrCreateConstraint(QORISpecObject_var element, int type, QORIContainer_var container) = 0;
};
QOR_HANDLE(QORICstRetriever)
