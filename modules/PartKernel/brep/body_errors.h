#pragma once
// What developers see of an error that comes up while a body is made of selected cells.
#include <source_location>

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/traces/QORMfTrace.h"

inline void TellBodyError(const char* text, QORError* error,
                          std::source_location at = std::source_location::current()) {
  if (!QORMfBRepDump::Debug(MFDebug_Error)) return;
  QORMfTrace::trace << comError << text << endl;
  QORMfTrace::trace << comment << "(" << at.file_name() << " @" << int(at.line()) << ")" << endl;
  QORMfBRepDump::DumpERR("", error);
}
