#include "commands/workshops/factory.h"

#include <set>
#include <string>

namespace qor {
static std::set<std::string>& Takers() {
  static std::set<std::string> takers;
  return takers;
}

ArgumentKind::ArgumentKind(const char* commandClass, bool text) {
  if (text) Takers().insert(commandClass);
}

bool ArgumentKind::IsText(const std::string& commandClass) { return Takers().count(commandClass); }
}  // namespace qor
