#pragma once
// Writes what the commands of constraints did in a part as calls on its scripting objects, while a log is recorded.
#include "PartKernel/interfaces/QORICst.h"
#include "features/QORISpecObject.h"

class ZALVOBase;
class ZALVOPart;
class ZALVOReference;

enum LogCstOptions { LogAttributes = 1, LogValue = 2 };

void JournalCstCreation(const QORBaseUnknown_var& constraint, int options);
// Side, orientation, parallelism or mode; an empty value stands for the present one.
void JournalCstAttrChange(const QORICst_var& constraint, const QORUnicodeString& attribute,
                          const QORUnicodeString& value);
void JournalCstVisuLocation(const QORBaseUnknown_var& constraint);  // where its dimension was placed

// One reference for the caller; negative when there is none.
HRESULT GetScriptingReference(const QORISpecObject_var& element, ZALVOPart* part, ZALVOReference** reference);
HRESULT GetScriptingObject(const QORISpecObject_var& element, ZALVOBase** object);
