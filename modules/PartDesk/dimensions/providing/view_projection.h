#pragma once
// Puts icons where people see the element that they belong to.
#include <optional>

#include "NumKit/QORMathPoint.h"
#include "system/component.h"

namespace qor {
// Where the line of sight through the point meets what shows the element, or where it passes nearest to its lines.
// Nothing when the element is not shown, or no viewer is there.
std::optional<QORMathPoint> ProjectOnDisplay(const QORBaseUnknown_var& element, const QORMathPoint& point);
}  // namespace qor
