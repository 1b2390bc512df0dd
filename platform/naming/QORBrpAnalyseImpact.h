#pragma once
#include "system/component.h"
QOR_DECLARE(QORISpecObject)

// Appends the features that hold a selection named through this feature, each once and with one reference.
void QORBrpAnalyseImpact(const QORISpecObject_var& feature, QORListPtrQORISpecObject& impacted, void* = nullptr);
