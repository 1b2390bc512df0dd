#pragma once

namespace qor {
// Whether what is copied at present may go from its place: people drag it or cut it out.
bool MayLeave();
}  // namespace qor
