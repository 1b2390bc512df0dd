#pragma once

namespace qor {
// What a change calls for is built with it, as one step, unless people want to start updates themselves.
void UpdateSoon();
}  // namespace qor
