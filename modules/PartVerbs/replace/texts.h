#pragma once
// The messages of the shared commands.
#include "system/catalogs.h"

inline QORUnicodeString TextOfPartVerbs(const char* key) { return QORMsgCatalog::BuildMessage("PartVerbs", key); }
