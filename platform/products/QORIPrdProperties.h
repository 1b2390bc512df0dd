#pragma once
// The parameters that people give a product.
#include "system/component.h"

QOR_DECLARE(QORIParmPublisher)

class QORIPrdProperties : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrdProperties, QORBaseUnknown, "69ccd0c6-2cf0-51a8-931c-252abfe873b6", "QORProductStructure1")
  virtual QORIParmPublisher_var GetParameterSet() = 0;  // of the reference; made at the first call
};
QOR_HANDLE(QORIPrdProperties)
