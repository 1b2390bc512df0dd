#pragma once
// Constraints that a paste brings without the elements that they hold.
#include "features/QORISpecObject.h"

// Notes one for which the paste that runs finds nothing to hold.
void NoteUnheldConstraint(const QORISpecObject_var& copy, const QORISpecObject_var& source);

// Takes those out of the paste that came without their elements: they have done their work, as what they were pasted on
// has their value now, or stay behind. Raises an error when nothing else was pasted than constraints that do.
QORListValQORBaseUnknown_var WithoutUnheldConstraints(const QORListValQORBaseUnknown_var& pasted);
void ForgetUnheldConstraints();  // of a paste that failed
