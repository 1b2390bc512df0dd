#pragma once
// Shapes of the kernel that come from a file. The kernel believes what it reads: a wrong count makes it ask for all
// memory, a wrong parameter lets it count turns for ever.
#include <TopoDS_Shape.hxx>
#include <string_view>

namespace qor::kernel {
// Raises QOROperatorError for numbers that no model has, and for shapes that do not hold each other as shapes do.
// Whether a solid is sound is another question, which its next operation asks.
TopoDS_Shape ReadShapes(std::string_view bytes);
}  // namespace qor::kernel
