#pragma once
// New values settle all at once. Where one of them is hard to reach, that could spoil what the others do: then they
// come one after the other.
#include <functional>
#include <optional>

#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
// Settles a picture, and answers whether that led to a drawing that people can have.
using Settle = std::function<bool(Picture& picture)>;

// In the order of their conditions, each from the drawing before. Nothing where one of them cannot be reached.
std::optional<Picture> SettleOneByOne(const Picture& start, const Settle& settle);
}  // namespace neighbours
