#include "NumKit/sorting/QORMathTreeDim.h"

#include <algorithm>
#include <limits>

QORMathTreeDim::QORMathTreeDim(long dimensions, long capacity) : trees(dimensions) {
  ends.reserve(2 * dimensions * capacity);
}

void QORMathTreeDim::AddBox(const double* box) {
  ends.insert(ends.end(), box, box + 2 * trees.size());
  ++count;
}

void QORMathTreeDim::GetBox(double* box, long index) const {
  std::copy_n(&ends[2 * trees.size() * index], 2 * trees.size(), box);
}

double QORMathTreeDim::Arrange(std::vector<Interval>& tree, long first, long last) {
  if (first > last) return -std::numeric_limits<double>::infinity();
  long root = (first + last) / 2;
  double below = std::max(Arrange(tree, first, root - 1), Arrange(tree, root + 1, last));
  return tree[root].highest = std::max(tree[root].upper, below);
}

void QORMathTreeDim::BuildTree(double within) {
  tolerance = within;
  for (size_t d = 0; d < trees.size(); ++d) {
    trees[d].clear();
    for (long box = 0; box < count; ++box) {
      const double* pair = &ends[2 * (trees.size() * box + d)];
      trees[d].push_back({pair[0], pair[1], box, 0});
    }
    std::sort(trees[d].begin(), trees[d].end(), [](auto& a, auto& b) { return a.lower < b.lower; });
    Arrange(trees[d], 0, count - 1);
  }
}

// Leaves out whole subtrees that end before the interval or begin behind it.
template <class Found>
void QORMathTreeDim::Find(const std::vector<Interval>& tree, long first, long last, double lower, double upper,
                          const Found& found) {
  while (first <= last) {
    long root = (first + last) / 2;
    if (tree[root].highest < lower) return;
    Find(tree, first, root - 1, lower, upper, found);
    if (tree[root].lower > upper) return;
    if (tree[root].upper >= lower) found(tree[root].box);
    first = root + 1;
  }
}

void QORMathTreeDim::BoolBox(const double* box, long* result) const {
  std::fill_n(result, count, 0);
  for (size_t d = 0; d < trees.size(); ++d)
    Find(trees[d], 0, count - 1, box[2 * d] - tolerance, box[2 * d + 1] + tolerance,
         [&](long found) { result[found] |= 1L << d; });
}

void QORMathTreeDim::BoolTree(long* matrix) const {
  for (long box = 0; box < count; ++box) BoolBox(&ends[2 * trees.size() * box], matrix + box * count);
}
