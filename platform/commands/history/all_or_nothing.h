#pragma once
#include <functional>

class QORError;

namespace qor {
// Runs the work. An error that it throws is answered, for the caller to end, after all that the work changed in the
// model was taken back.
QORError* AllOrNothing(const std::function<void()>& work);
}  // namespace qor
