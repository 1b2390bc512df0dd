#pragma once
// Writes what a script would call to get the same axis system, while a log is recorded.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"

namespace frames {
void JournallingCreation(const QORIMf3DAxisSystem_var& system);
void JournallingModification(const QORIMf3DAxisSystem_var& system);  // all that defines it, and whether it is current
}  // namespace frames
