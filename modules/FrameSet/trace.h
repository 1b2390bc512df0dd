#pragma once
// What axis systems write to the trace.
#include "PartKernel/traces/TraceLines.h"

inline TraceLines axisSystemTrace("AxisSystem", "Axis System Model");
