#pragma once
// The state of a constraint as the user sees it, and what he calls its type.
#include "PartKernel/interfaces/QORICst.h"

enum QORPrtCstStatus : int {
  PrtCstStatus_OK,
  PrtCstStatus_WrongPosition,  // it does not hold
  PrtCstStatus_WrongElements,
  PrtCstStatus_Error  // broken, or it cannot be read
};

QORPrtCstStatus QORPrtCstReadStatus(QORICst_var constraint);
QORPrtCstStatus QORPrtCstConvertStatus(QORCstStatus status);
QORUnicodeString GetUsualName(QORICst_var constraint);  // "Distance"; empty for an empty handle

namespace qor {
void TraceConstraintEdition(const char* text);  // on the channel "CST_UI"
}
