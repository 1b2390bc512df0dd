#pragma once
// What markers look like, while they are drawn and afterwards.
#include <vector>

#include "NumKit/plane/QORMathPoint2Df.h"
#include "TagCore/interfaces/QORI2DMarker.h"

class QORGraphicPrimitive;

namespace markers {
// New, for the caller; null when the points are too few.
QORGraphicPrimitive* MakeFigure(QOR2DMarkerType type, const std::vector<QORMathPoint2Df>& points,
                                const QORUnicodeString& text = "");
}  // namespace markers
