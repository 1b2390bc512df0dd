#pragma once
#include <functional>

class QORError;

namespace qor {
// Runs the work. An error that it throws is answered, for the caller to end, after all that the work changed in the
// model was taken back.
QORError* AllOrNothing(const std::function<void()>& work);
// The same for work that answers whether it was done. What it changed before it was refused is taken back, too.
QORError* DoneOrNothing(const std::function<bool()>& work);
}  // namespace qor
