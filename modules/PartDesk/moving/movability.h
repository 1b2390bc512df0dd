#pragma once
// What the compass can move.
#include "system/component.h"

bool IsMovable(QORBaseUnknown* element);

// Asked before a feature answers the interface; 1 when it does.
int QORMfSelectMove3DPreCond(QORBaseUnknown* element, const GUID* interfaceId);
int QORMfSelectMoveSelectorPreCond(QORBaseUnknown* part, const GUID* interfaceId);
