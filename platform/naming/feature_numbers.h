#pragma once
// Features by the numbers that scopes and labels carry.
#include "features/QORISpecObject.h"
QOR_DECLARE(QORINamingContext)

namespace qor::naming {
int NumberOf(const QORBaseUnknown_var& feature);                                   // 0 when it has none
QORISpecObject_var FindFeature(int number, const QORINamingContext_var& context);  // empty when it is gone
}  // namespace qor::naming
