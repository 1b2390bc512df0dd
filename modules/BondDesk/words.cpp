// What scenarios read of a constraint.
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/solving/services/constraint_types.h"
#include "commands/scenarios/driver.h"
#include "knowledge/QORICkeParm.h"

namespace qor {
static std::string ReadConstraint(Driver& driver, const Driver::Words& words) {
  QORICst_var constraint = words.empty() ? nullptr : QORBaseUnknown_var(driver.ReadPath(words[0])->GetLeafElement());
  if (!constraint) throw ScriptError("this is no constraint");
  std::string text = QORFStringCstType(constraint->GetCstType()).ToUtf8();
  text += " " + QORFStringCstMode(constraint->GetCstMode()).ToUtf8();
  return constraint->GetValue() ? text + " " + Driver::Write(constraint->GetRealValue()) : text;
}
QOR_READING(constraint, "object: its type, \"Constrained\" or \"Measured\", and its value", ReadConstraint)
}  // namespace qor
