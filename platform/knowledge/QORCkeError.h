#pragma once
// A formula or a value that cannot be understood or computed.
#include "system/errors.h"
#include "system/lists.h"

class QORCkeError : public QORInputError {
  QOR_ERROR(QORCkeError, QORInputError)
  using QORInputError::QORInputError;
  [[noreturn]] static void Refuse(const std::string& reason);

  QORListValQORBaseUnknown_var outputs;  // parameters that an update could not compute; else empty
};
