#pragma once
// Gives the parameter that a picked object stands for.
#include "system/component.h"

QOR_DECLARE(QORICkeParm)

class QORIParmSelector : public QORBaseUnknown {
  QOR_INTERFACE(QORIParmSelector, QORBaseUnknown, "f3806df9-c851-5697-ab52-1db072c1d663", "KnowledgeItf")
  virtual QORICkeParm_var GetParameter() = 0;
};
QOR_HANDLE(QORIParmSelector)
