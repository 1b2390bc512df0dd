#pragma once
// What imports and their links write to the trace "MMImport". Each source has a channel of its own.
#include "PartKernel/traces/TraceLines.h"

#define QOR_IMPORT_TRACE(NAME) static TraceLines NAME("MMImport", "QORMfImport trace")
