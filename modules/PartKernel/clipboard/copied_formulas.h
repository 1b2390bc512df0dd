#pragma once
// Formulas that compute what is copied come along. Pasted where what they read is missing, they are left out, and the
// user is told: the values stay as they were. So is one whose parameter another formula computes already.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORISpecObject)

void AddFormulasOf(QORListValQORBaseUnknown_var& copied);

// Gives them their place in the part, and takes them out of the list of what people pasted.
void PlaceFormulas(QORListValQORBaseUnknown_var& pasted, const QORISpecObject_var& part);

// The formula of what moved goes on with its copy, which needs none of its own.
void DropCopiedFormula(const QORISpecObject_var& parameter);
