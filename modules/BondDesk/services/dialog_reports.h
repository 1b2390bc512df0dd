#pragma once
// What the commands and panels of constraints tell: lines into their trace, and boxes when nothing can be made.
#include <string>

#include "commands/dialogs/QORCommand.h"

namespace qor {
void TraceDialog(const QORCommand& command, const char* operation, const char* text);
// The cause is a key of the catalog, as is the command in the title. Answers what the user pressed, 0 without a frame.
int ShowConstraintFailure(QORCommand& command, const std::string& cause, const std::string& title);
}  // namespace qor
