#include "PartKernel/selection/ResolutionTrace.h"

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/traces/QORMfTrace.h"

void TraceResolution(const char* asked, QORReportSelect*, QORBrpScope*) {
  if (!QORMfBRepDump::Debug(MFDebug_ResolutionGN)) return;
  QORMfTrace::trace << "*** Resolution GN *** (" << asked << ")" << endl;
}
void TraceResolved(const char*, const QORListValQORBaseUnknown_var&) {}
void TraceFailedResolution(QORError*, QORReportSelect*, QORBrpScope*) {}
