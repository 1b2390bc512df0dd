#pragma once
// A step in the build of a feature. What goes wrong in it is stored on the feature, with a text that says what was
// being done, and ends the update.
#include <functional>

#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIUpdateError.h"

namespace neighbours {
void BuildStep(const QORIUpdateError_var& feature, const QORUnicodeString& failure, const std::function<void()>& work);
// Ends the step with the reason, in the user's words: whole sentences.
[[noreturn]] void Refuse(const QORUnicodeString& reason);
// The work looks for a selected face or edge. One that is gone ends the step, too: the reason names it, then says what
// helps.
void UseSelected(const QORIMfBRep_var& selection, const std::function<void()>& work, const char* help = "");
}  // namespace neighbours
