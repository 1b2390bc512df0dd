#pragma once
// Whether a sketch has anything that shapes are made from: construction elements are not.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

bool HasProfileElement(const QORISpecObject_var& sketch);
