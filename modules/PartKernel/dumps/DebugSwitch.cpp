#include "PartKernel/dumps/DebugSwitch.h"

#include <bit>

#include "system/environment.h"

static const char* const all = "5";

DebugSwitch::DebugSwitch(const char* variable, unsigned long counted, std::vector<Choice> choices,
                         unsigned long everything, std::vector<unsigned long> settable)
    : variable(variable),
      counted(counted),
      choices(std::move(choices)),
      everything(everything),
      settable(std::move(settable)) {}

const std::optional<std::string>& DebugSwitch::Variable() {
  if (!found) {
    const char* value = QORGetEnv(variable);
    found = value ? std::optional<std::string>(value) : std::nullopt;
  }
  return *found;
}

int DebugSwitch::Test(unsigned long mask) {
  if (word & Forced) return (mask & word & counted) != 0;
  auto& value = Variable();
  if (!value) return 0;
  if (mask & Forced || *value == all) return 1;
  for (auto& choice : choices)
    if (*value == choice.value) return (mask & choice.bits) != 0;
  return 0;
}

unsigned long DebugSwitch::Get() {
  if (word & Forced || !Variable()) return word;
  if (*Variable() == all) word |= everything;
  for (auto& choice : choices)
    if (choice.group && *Variable() == choice.value) word |= choice.bits | Forced;
  return word;
}

void DebugSwitch::Set(unsigned long mask, bool on) {
  word |= Forced;
  for (unsigned long bit : settable) {
    if (!(mask & bit)) continue;
    word = on ? word | bit : word & ~bit;
    return;
  }
}

int DebugSwitch::CountOf(unsigned long bits) const { return std::popcount(word & bits); }
