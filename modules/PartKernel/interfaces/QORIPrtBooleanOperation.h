#pragma once
// Combines the body that it stands in with another one.
#include "system/component.h"

QOR_DECLARE(QORIBasicTool)

class QORIPrtBooleanOperation : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtBooleanOperation, QORBaseUnknown, "99740e92-0d46-5d5b-a304-2262571292ea", "RidadudovaZavuzaz")
  virtual QORIBasicTool_var GetSecondOperand() = 0;  // the body that it consumes, empty when there is none
};
QOR_HANDLE(QORIPrtBooleanOperation)
