#pragma once
#include "system/errors.h"

class QOROperatorError : public QORError {  // an operation on geometry that finds no sound result
  QOR_ERROR(QOROperatorError, QORError)
  using QORError::QORError;
};
class QORTopObjInternalError : public QORInternalError {  // a body was asked about a cell that it does not hold
  QOR_ERROR(QORTopObjInternalError, QORInternalError)
  using QORInternalError::QORInternalError;
};

namespace qor {
[[noreturn]] void RaiseInput(const char* what, const char* file, int line);     // QORInputError
[[noreturn]] void RaiseOperator(const char* what, const char* file, int line);  // QOROperatorError
[[noreturn]] void RaiseForeignCell(const char* file, int line);                 // QORTopObjInternalError
}  // namespace qor
