#pragma once
// Variables of the process environment, its user and language.
#include "system/text.h"

// The value, null only when the variable is unset.
const char* QORGetEnv(const char* name);
// 1 when the variable is set, with an empty value too.
int QORGetEnvValue(const char* name, QORString* value = nullptr);
// "NAME=value" sets the variable, "NAME=" removes it; 0 when done.
int QORPutEnv(const char* assignment);

namespace qor {
std::string UserName();       // login name of the process owner
unsigned int LocaleNumber();  // of the language in "LANG": 0x0409 English, 0x040C French …
}  // namespace qor
