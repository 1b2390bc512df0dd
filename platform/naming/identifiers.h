#pragma once
// Features and geometry by the numbers that scopes, nodes and labels carry.
#include "features/QORISpecObject.h"
QOR_DECLARE(QORINamingContext)

namespace qor::naming {
int NumberOf(const QORBaseUnknown_var& feature);                                   // 0 when it has none
QORISpecObject_var FindFeature(int number, const QORINamingContext_var& context);  // empty when it is gone
QORBaseUnknown_var FindGeometry(int tag, const QORINamingContext_var& context);
}  // namespace qor::naming
