#pragma once

namespace qor {
// What a change calls for is built, unless people want to start updates themselves.
bool UpdateAtOnce();  // false without the library that shows what fails
void UpdateSoon();    // with the change, as one step
}  // namespace qor
