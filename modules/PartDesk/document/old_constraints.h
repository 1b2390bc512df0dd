#pragma once
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

// Brings constraints that older levels of the software saved up to date, by the levels that their container names.
// Some go on the way: their features have no container any more.
void ConvertOldConstraints(const QORListValQORBaseUnknown_var& members, const QORListValQORUnicodeString& levels);
