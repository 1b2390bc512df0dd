#pragma once
// What developers see of questions to selectors: with MFDebug_ResolutionGN each of them, else those that failed.
#include "system/component.h"
#include "system/lists.h"
class QORBrpObject;
class QORBrpScope;
class QORError;
class QORReportSelect;
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;

// Before a selector is asked for "nodes", "cells" …, and when it has answered with a list.
void TraceResolution(const char* asked, QORReportSelect* selector, QORBrpScope* scope);
void TraceResolved(const char* asked, const QORListValQORBaseUnknown_var& found);
void TraceResolved(const char* asked, const QORListPtrQORBrpObject& nodes);
void TraceResolved(const char* asked, const QORRawCollint& numbers);
// When it raised an error that is not expected.
void TraceFailedResolution(QORError* error, QORReportSelect* selector, QORBrpScope* scope);
[[noreturn]] void FailResolution(QORError* error, QORReportSelect* selector, QORBrpScope* scope);  // and throws it on
