#pragma once

namespace qor {
// From the first tree on every object answers QORIRedrawEvent: programs without trees neither load nor ask this
// library.
void AnswerRedraws();
}  // namespace qor
