#pragma once
// Sorts elements by one key each, in place and without memory of its own. Which of several equal elements comes first
// depends on the steps below: callers that keep results beside the records rely on it, so they are not to be changed.
//
// The elements are reached through
//   Key(i)        the key at a position
//   Take(i)       keeps that element aside, Taken() is its key then
//   Move(i, j)    copies the element from i to j
//   Put(j)        puts the one aside there
// so that records, numbers inside records and lists of record numbers share one algorithm.
#include <algorithm>

namespace numkit {
template <class T>
struct SortedLayout {
  const T* records;
  long width, base, column;

  T KeyOf(long number) const { return records[(number - base) * width + column]; }
};

// Numbers of records are sorted, wherever they stand.
template <class T, class NumberAt>
struct SortedNumbers : SortedLayout<T> {
  NumberAt numberAt;
  long taken = 0;

  SortedNumbers(SortedLayout<T> layout, NumberAt numberAt) : SortedLayout<T>(layout), numberAt(numberAt) {}

  T Key(long i) const { return this->KeyOf(numberAt(i)); }

  T Taken() const { return this->KeyOf(taken); }

  void Take(long i) { taken = numberAt(i); }

  void Move(long from, long to) { numberAt(to) = numberAt(from); }

  void Put(long to) { numberAt(to) = taken; }
};

template <class T>
struct SortedRecords {
  T* records;
  long width, column;
  T* taken;

  T Key(long i) const { return records[i * width + column]; }

  T Taken() const { return taken[column]; }

  void Take(long i) { std::copy_n(records + i * width, width, taken); }

  void Move(long from, long to) { std::copy_n(records + from * width, width, records + to * width); }

  void Put(long to) { std::copy_n(taken, width, records + to * width); }
};

template <class Elements>
void InsertInOrder(Elements& elements, long first, long last) {
  for (long i = first + 1; i <= last; ++i) {
    elements.Take(i);
    long place = i;
    for (; place > first && elements.Key(place - 1) > elements.Taken(); --place) elements.Move(place - 1, place);
    if (place < i) elements.Put(place);
  }
}

// Brings what is less than the element in the middle before it and what is greater behind it. Answers its new place.
// The place that it leaves is a hole, which wanders as the others move into it.
template <class Elements>
long Part(Elements& elements, long first, long middle, long last) {
  elements.Take(middle);
  long greater = first, less = last;
  while (greater < middle && elements.Key(greater) <= elements.Taken()) ++greater;
  while (less > middle && elements.Key(less) >= elements.Taken()) --less;
  if (greater == middle && less == middle) return middle;

  long hole = greater;
  if (hole < middle) elements.Move(hole, middle);
  for (long right = less; right > hole; --right) {
    if (elements.Key(right) > elements.Taken()) continue;
    elements.Move(right, hole++);
    while (hole < right && elements.Key(hole) < elements.Taken()) ++hole;
    if (hole < right) elements.Move(hole, right);
  }
  elements.Put(hole);
  return hole;
}

template <class Elements>
void SortByKey(Elements& elements, long first, long last) {
  struct Range {
    long first, last;
  } pending[64], now{first, last};  // the smaller part always goes first, so there are few

  constexpr int Shifts[] = {0, 1, 0, -1};  // of the middle, in quarters
  for (int waiting = 0, step = 0;;) {
    long length = now.last - now.first;
    if (length <= 13) {
      InsertInOrder(elements, now.first, now.last);
      if (!waiting) return;
      now = pending[--waiting];
      continue;
    }
    long middle = now.first + length / 2 + Shifts[step++ % 4] * (length / 4);
    long place = Part(elements, now.first, middle, now.last);
    Range before{now.first, place - 1}, behind{place + 1, now.last};
    bool beforeIsSmaller = 2 * (place - now.first) < length;
    pending[waiting++] = beforeIsSmaller ? behind : before;
    now = beforeIsSmaller ? before : behind;
  }
}
}  // namespace numkit
