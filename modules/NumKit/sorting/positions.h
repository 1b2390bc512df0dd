#pragma once
// Sorting and searching by position: the elements are reached only through less(i, j), swap(i, j) and key(i), so that
// records, numbers inside records and lists of record numbers share one algorithm.
#include <utility>

namespace numkit {
// Sorts the positions from first to last, without memory of its own. Equal elements may change places.
template <class Less, class Swap>
void SortPositions(long first, long last, const Less& less, const Swap& swap) {
  while (last - first > 13) {
    long middle = first + (last - first) / 2;
    if (less(middle, first)) swap(middle, first);
    if (less(last, middle)) swap(last, middle);
    if (less(middle, first)) swap(middle, first);
    swap(first, middle);  // the element in between divides; the last one is not less and ends the walk upwards
    long left = first, right = last + 1;
    while (true) {
      while (less(++left, first)) {
      }
      while (less(first, --right)) {
      }
      if (left >= right) break;
      swap(left, right);
    }
    swap(first, right);
    if (right - first < last - right) {
      SortPositions(first, right - 1, less, swap);
      first = right + 1;
    } else {
      SortPositions(right + 1, last, less, swap);
      last = right - 1;
    }
  }
  for (long i = first + 1; i <= last; ++i)
    for (long j = i; j > first && less(j, j - 1); --j) swap(j, j - 1);
}

// The last position of low + 1 … high whose key is not above the value; low when there is none.
template <class Key, class Value>
long LastNotAbove(long low, long high, const Key& key, Value value) {
  while (low < high) {
    long middle = low + (high - low + 1) / 2;
    if (key(middle) <= value) {
      low = middle;
    } else {
      high = middle - 1;
    }
  }
  return low;
}
}  // namespace numkit
