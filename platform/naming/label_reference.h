#pragma once
// Labels in the words of scripts: features go by their names instead of their numbers.
#include "naming/QORNamingReference.h"
#include "naming/label.h"
QOR_DECLARE(QORINamingContext)

namespace qor::naming {
QORNamingReference* NewReference(const Label* label, const QORINamingContext_var& context);
// Null when it names no label, or when one of its features is gone.
const Label* ReadReference(const QORNamingReference* reference, const QORINamingContext_var& context);
}  // namespace qor::naming
