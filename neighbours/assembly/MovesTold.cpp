#include "neighbours/assembly/MovesTold.h"

#include <cstdio>
#include <string>
#include <utility>

#include "features/QORIAlias.h"
#include "system/traces.h"

namespace neighbours {
static QORTrace movesTold("ASSEMBLY", "which step of an update moves which components");

MovesTold::MovesTold(products::Feature& assembly) : assembly(assembly) {
  if (!movesTold.IsActive()) return;
  for (products::Feature* component : products::ComponentsOf(assembly))
    places.push_back(products::OwnPlace(*component));
}

void MovesTold::Tell(const char* step) {
  if (places.empty()) return;
  std::string text;
  auto place = places.begin();
  for (products::Feature* component : products::ComponentsOf(assembly)) {
    const QORMathTransformation now = products::OwnPlace(*component), was = std::exchange(*place++, now);
    if (products::IsSamePlace(was, now)) continue;
    char way[60];
    std::snprintf(way, sizeof way, " by %.3f%s,", (now.GetVector() - was.GetVector()).Norm(),
                  products::IsTurned(was, now) ? " and turned" : "");
    text += " " + qor::AliasOf(QORBaseUnknown_var(component)).ToUtf8() + way;
  }
  if (text.empty()) return;
  text.back() = '\n';
  movesTold.Put((qor::AliasOf(QORBaseUnknown_var(&assembly)).ToUtf8() + ", " + step + ":" + text).c_str());
}
}  // namespace neighbours
