#pragma once
// What update errors write to the trace.
#include "PartKernel/traces/TraceLines.h"

inline TraceLines errorTrace("MMError", "QORMfError trace");
