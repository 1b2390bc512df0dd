#pragma once
// Formulas of parameters, as the user writes them.
#include "knowledge/QORICkeParm.h"

namespace qor {
// Only stored parameters have formulas, if their user access allows it.
bool CanHaveFormula(const QORICkeParm_var& parameter);
QORUnicodeString GetFormula(const QORICkeParm_var& parameter);  // empty when there is none
// For people who wonder where the value comes from: the formula, or the name of what else writes it, as a design table.
QORUnicodeString TellSource(const QORICkeParm_var& parameter);
// Names in the text are those below the publisher; an empty text removes the formula. Throws a QORCkeError that tells
// what is wrong with the text.
void SetFormula(const QORICkeParm_var& parameter, const QORUnicodeString& text, const QORIParmPublisher_var& publisher);

// What people work in, as far as formulas reach: in a sketch, they know the names of the whole part.
QORIParmPublisher_var PublisherAtWork();

// Asks the user for it, who has pressed a button in that widget. What belongs to a running command goes with its
// Cancel.
void EditFormula(const QORICkeParm_var& parameter, const QORIParmPublisher_var& publisher, const QORCommand& asking);
}  // namespace qor
