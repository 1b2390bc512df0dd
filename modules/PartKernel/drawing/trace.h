#pragma once
// What requests of drawings write to the trace.
#include "PartKernel/traces/TraceLines.h"

inline TraceLines requestTrace("MMRequest", "QORMfRoot trace");
