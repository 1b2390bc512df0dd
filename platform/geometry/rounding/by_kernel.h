#pragma once
#include "geometry/errors.h"
#include "geometry/rounding/DressOrder.h"

class QORGoingOnError : public QOROperatorError {  // what was dressed first leads the others on
  QOR_ERROR(QORGoingOnError, QOROperatorError)
  using QOROperatorError::QOROperatorError;
};

namespace qor::kernel {
inline constexpr const char* EndInTouch = "The edges end where shapes only touch";

// All at once by the kernel's own maker. What it finds has to close, to keep what stands beside the edges, and to
// change no more than lies there. Raises QOROperatorError otherwise.
QORBody_var DressByKernel(const DressOrder&, QORZRKJournalList&);
}  // namespace qor::kernel
