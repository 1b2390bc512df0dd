#pragma once
#include <source_location>

#include "system/errors.h"

class QORGeometryInputError : public QORInputError {  // an argument that is missing or of the wrong kind
  QOR_ERROR(QORGeometryInputError, QORInputError)
  using QORInputError::QORInputError;
};

class QORBasicTopInputError : public QORGeometryInputError {  // a body that an operation cannot start from
  QOR_ERROR(QORBasicTopInputError, QORGeometryInputError)
  using QORGeometryInputError::QORGeometryInputError;
};

class QOROperatorError : public QORError {  // an operation on geometry that finds no sound result
  QOR_ERROR(QOROperatorError, QORError)
  using QORError::QORError;
};

class QORTopObjInternalError : public QORInternalError {  // a body was asked about a cell that it does not hold
  QOR_ERROR(QORTopObjInternalError, QORInternalError)
  using QORInternalError::QORInternalError;
};

namespace qor {
[[noreturn]] void RaiseInput(const char* what, std::source_location at = std::source_location::current());
[[noreturn]] void RaiseOperand(const char* what, std::source_location at = std::source_location::current());
[[noreturn]] void RaiseOperator(const char* what, std::source_location at = std::source_location::current());
[[noreturn]] void RaiseForeignCell(std::source_location at = std::source_location::current());
}  // namespace qor
