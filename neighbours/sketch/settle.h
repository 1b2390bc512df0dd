#pragma once
#include <functional>
#include <vector>

namespace neighbours {
// Moves the free numbers, as little as it takes, until all errors are 0. False when that cannot be: the numbers are
// then somewhere on the way.
bool Settle(std::vector<double>& numbers, const std::vector<int>& free,
            const std::function<std::vector<double>(const std::vector<double>&)>& errors);
}  // namespace neighbours
