#pragma once
// Objects as the lists name them: with all that holds them.
#include "system/component.h"
#include "system/text.h"

QORUnicodeString FullName(const QORBaseUnknown_var& path);  // empty for an empty entry
