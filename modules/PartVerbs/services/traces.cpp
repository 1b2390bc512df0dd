#include "PartVerbs/services/traces.h"

#include "features/QORIAlias.h"

std::string QORMcoNameOf(const QORBaseUnknown_var& object) {
  QORIAlias_var named = object;
  return named ? named->GetAlias().ToUtf8() : std::string();
}
