#include "PartVerbs/delete/path_names.h"

#include "PartVerbs/services/QORMcoPathTools.h"

QORUnicodeString FullName(const QORBaseUnknown_var& path) {
  constexpr int allLevels = -1;
  QORUnicodeString text;
  auto* known = path ? dynamic_cast<QORPathElement*>(path->GetImpl()) : nullptr;
  if (known) QORMcoPathTools::BuildPathText(*known, text, allLevels);
  return text;
}
