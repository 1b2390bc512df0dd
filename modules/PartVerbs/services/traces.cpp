#include "PartVerbs/services/traces.h"

#include "features/QORIAlias.h"

std::string QORMcoNameOf(const QORBaseUnknown_var& object) { return qor::AliasOf(object).ToUtf8(); }
