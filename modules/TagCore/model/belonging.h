#pragma once
// Which camera a marker was drawn on.
#include "TagCore/interfaces/QORI2DMarker.h"

namespace markers {
QORUnicodeString NameOn(QORICamera* camera);  // of the markers and of the start-up that they share

// A marker that knows its camera only by name belongs to one of that name from now on.
bool BelongsTo(const QORI2DMarker_var& marker, QORICamera* camera);
}  // namespace markers
