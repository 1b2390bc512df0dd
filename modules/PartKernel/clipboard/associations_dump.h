#pragma once
// Writes what a copy or paste made of what to the trace "MMccp".
#include "PartKernel/traces/TraceLines.h"

class QORBaseUnknown_Associations;

// Each source of this folder has a channel of its own.
#define QOR_CCP_TRACE(NAME) static TraceLines NAME("MMccp", "MfCcp trace")

void DumpAssociations(const QORBaseUnknown_Associations& associations);  // nothing while the trace is off
