#pragma once
// What developers see of questions to selectors: with MFDebug_ResolutionGN each question, and each one that failed.
class QORBrpScope;
class QORError;
class QORReportSelect;

void TraceResolution(const char* asked, QORReportSelect* selector, QORBrpScope* scope);  // "nodes", "cells" …
void TraceFailedResolution(QORError* error, QORReportSelect* selector, QORBrpScope* scope);
