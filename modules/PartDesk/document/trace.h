#pragma once
// What documents of parts write to the trace.
#include "PartKernel/traces/TraceLines.h"

inline TraceLines documentTrace("MMUIdoc", "Documents of parts");
