#include "PartKernel/selection/resolution_trace.h"

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "system/errors.h"

static void DumpAsked(QORBrpScope* scope) {
  constexpr int OnItsOwn = 0, InOneLine = 1, Everything = 0;
  QORMfBRepDump::DumpScope(scope, OnItsOwn, InOneLine, Everything);
}

void TraceResolution(const char* asked, QORReportSelect* selector, QORBrpScope* scope) {
  if (!QORMfBRepDump::Debug(MFDebug_ResolutionGN)) return;
  QORMfTrace::trace << "*** Resolution GN *** (" << asked << ")" << endl;
  DumpAsked(scope);
  QORMfBRepDump::DumpSelector(selector, scope);
}

void TraceResolved(const char* asked, const QORListValQORBaseUnknown_var& found) {
  if (QORMfBRepDump::Debug(MFDebug_ResolutionGN)) QORMfBRepDump::DumpOBJS(asked, found);
}

void TraceResolved(const char* asked, const QORListPtrQORBrpObject& nodes) {
  if (QORMfBRepDump::Debug(MFDebug_ResolutionGN)) QORMfBRepDump::DumpNODES(asked, nodes);
}

void TraceResolved(const char* asked, const QORRawCollint& numbers) {
  if (QORMfBRepDump::Debug(MFDebug_ResolutionGN)) QORMfBRepDump::DumpINTS(asked, numbers);
}

void TraceFailedResolution(QORError* error, QORReportSelect* selector, QORBrpScope* scope) {
  if (!QORMfBRepDump::Debug(MFDebug_Error | MFDebug_ResolutionGN | MFDebug_ResolutionGNKO)) return;
  QORMfBRepDump::DumpERR("Resolution BRep KO", error);
  QORMfTrace::trace << comError;
  DumpAsked(scope);
  QORMfTrace::trace << comError;
  QORMfBRepDump::DumpSelector(selector, scope);
}

void FailResolution(QORError* error, QORReportSelect* selector, QORBrpScope* scope) {
  TraceFailedResolution(error, selector, scope);
  qor::Raise(error);
}
