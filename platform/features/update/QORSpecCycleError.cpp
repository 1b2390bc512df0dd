#include "features/update/QORSpecCycleError.h"

QOR_REGISTER(QORSpecCycleError, Implementation, "QORObjectSpecsModeler")

void QORSpecCycleError::Pass(const QORISpecObject_var& member) {
  if (looped) return;
  cycle.Append(member);
  looped = member == origin;
}
