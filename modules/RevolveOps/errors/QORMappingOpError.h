#pragma once
#include "system/errors.h"

class QORMappingOpError : public QORInputError {  // what the mapping operators cannot lay on their support
  QOR_ERROR(QORMappingOpError, QORInputError)
  using QORInputError::QORInputError;
};
