#include "NumKit/sorting/QORMathSortedArray.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "NumKit/sorting/key_sort.h"

QORMathSortedArray::QORMathSortedArray(long type, long width, long count, const long* columns, long indexColumn)
    : type(type), width(width), indexColumn(indexColumn), criteria(columns, columns + count) {
  if (count) currentCriterion = criteria.front();
}

// Less by the columns in their order.
template <class T>
static bool IsLess(const T* a, const T* b, const std::vector<long>& columns) {
  for (long column : columns)
    if (a[column] != b[column]) return a[column] < b[column];
  return false;
}

template <class T>
int& QORMathSortedArray::Slot(T* records, long position) const {
  return reinterpret_cast<int*>(records + position * width)[indexColumn];
}

// ---- sorts

namespace {
// Sorts by the first column, then each run of equal ones by the next.
template <class Elements>
void SortByAll(Elements& elements, long first, long last, std::span<const long> columns) {
  if (columns.empty() || first >= last) return;
  elements.column = columns.front();
  numkit::SortByKey(elements, first, last);
  for (long start = first, end; columns.size() > 1 && start <= last; start = end) {
    elements.column = columns.front();
    for (end = start + 1; end <= last && elements.Key(end) == elements.Key(start);) ++end;
    SortByAll(elements, start, end - 1, columns.subspan(1));
  }
}
}  // namespace

template <class T>
auto QORMathSortedArray::NumbersInside(T* records, long base) const {
  auto numberAt = [this, records](long i) -> int& { return Slot(records, i); };
  return numkit::SortedNumbers(numkit::SortedLayout<T>{records, width, base, currentCriterion}, numberAt);
}

template <class T>
void QORMathSortedArray::SortRecords(T* records, long count, T* scratchRecord) const {
  std::vector<T> own(scratchRecord ? 0 : width);
  numkit::SortedRecords<T> elements{records, width, currentCriterion, scratchRecord ? scratchRecord : own.data()};
  numkit::SortByKey(elements, 0, count - 1);
}

template <class T>
void QORMathSortedArray::SortBeside(const T* records, long* index, long count, long base) const {
  numkit::SortedNumbers elements(numkit::SortedLayout<T>{records, width, base, currentCriterion},
                                 [index](long i) -> long& { return index[i]; });
  numkit::SortByKey(elements, 0, count - 1);
}

void QORMathSortedArray::QORMathIntSort(int* records, long count, long base) const {
  auto elements = NumbersInside(records, base);
  numkit::SortByKey(elements, 0, count - 1);
}

void QORMathSortedArray::QORMathDoubleSort(double* records, long count, long base) const {
  auto elements = NumbersInside(records, base);
  numkit::SortByKey(elements, 0, count - 1);
}

void QORMathSortedArray::QORMathIntDirSort(int* records, long count, int* scratchRecord) const {
  SortRecords(records, count, scratchRecord);
}

void QORMathSortedArray::QORMathDoubleDirSort(double* records, long count, double* scratchRecord) const {
  SortRecords(records, count, scratchRecord);
}

void QORMathSortedArray::QORMathFloatDirSort(float* records, long count, float* scratchRecord) const {
  SortRecords(records, count, scratchRecord);
}

void QORMathSortedArray::QORMathDoubleExtSort(const double* records, long* index, long count, long base) const {
  SortBeside(records, index, count, base);
}

void QORMathSortedArray::QORMathFloatExtSort(const float* records, long* index, long count, long base) const {
  SortBeside(records, index, count, base);
}

void QORMathSortedArray::QORMathMultIntSort(int* records, long count, long base) {
  auto elements = NumbersInside(records, base);
  SortByAll(elements, 0, count - 1, criteria);
  if (!criteria.empty()) currentCriterion = criteria.front();
}

void QORMathSortedArray::QORMathMultIntDirSort(int* records, long count) {
  std::vector<int> scratch(width);
  numkit::SortedRecords<int> elements{records, width, currentCriterion, scratch.data()};
  SortByAll(elements, 0, count - 1, criteria);
  if (!criteria.empty()) currentCriterion = criteria.front();
}

// ---- searches

// What is still taken for equal to the value.
static long JustBelow(int value) { return long(value) - 1; }

static double JustBelow(double value) { return value - std::fabs(value) * 1e-15 - 1e-38; }

static float JustBelow(float value) { return float(value - std::fabs(value) * 2.4e-7 - 1e-38); }

// The last position of low + 1 … high whose key is not above the value; low when there is none.
template <class Key, class Value>
static long LastNotAbove(long low, long high, const Key& key, Value value) {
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

template <class T, class RecordAt>
long QORMathSortedArray::Search(long count, const T* target, const RecordAt& recordAt) const {
  long low = -1, high = count - 1;
  for (long column : criteria) {
    auto key = [&](long position) { return recordAt(position)[column]; };
    high = LastNotAbove(low, high, key, target[column]);
    if (high < 0) return high;
    low = LastNotAbove(low, high, key, JustBelow(target[column]));
    if (low == high) break;
  }
  return high;
}

long QORMathSortedArray::QORMathIntSearch(const int* records, long count, const int* target, long base, long) const {
  return Search(count, target, [&](long i) { return records + (Slot(const_cast<int*>(records), i) - base) * width; });
}

long QORMathSortedArray::QORMathDoubleSearch(const double* records, long count, const double* target, long base,
                                             long) const {
  return Search(count, target,
                [&](long i) { return records + (Slot(const_cast<double*>(records), i) - base) * width; });
}

long QORMathSortedArray::QORMathIntDirSearch(const int* records, long count, const int* target, long) const {
  return Search(count, target, [&](long i) { return records + i * width; });
}

long QORMathSortedArray::QORMathDoubleDirSearch(const double* records, long count, const double* target, long) const {
  return Search(count, target, [&](long i) { return records + i * width; });
}

long QORMathSortedArray::QORMathFloatDirSearch(const float* records, long count, const float* target, long) const {
  return Search(count, target, [&](long i) { return records + i * width; });
}

long QORMathSortedArray::QORMathFloatExtSearch(const float* records, const long* index, long count, const float* target,
                                               long base, long) const {
  return Search(count, target, [&](long i) { return records + (index[i] - base) * width; });
}

// ---- merges

template <class T>
int QORMathSortedArray::Compare(const T* a, const T* b) const {
  return IsLess(a, b, criteria) ? -1 : IsLess(b, a, criteria) ? 1 : 0;
}

// Walks both runs in order and calls keep(fromB, place in its run) for every record that stays.
template <class T, class A, class B, class Keep>
static void Merge(long countA, long countB, long tieColumn, const A& recordA, const B& recordB, const auto& compare,
                  const Keep& keep) {
  long i = 0, j = 0;
  while (i < countA && j < countB) {
    const T *a = recordA(i), *b = recordB(j);
    int order = compare(a, b);
    if (order == 0 && tieColumn >= 0) {
      bool second = b[tieColumn] > a[tieColumn];
      keep(second, second ? j : i);
      ++i;
      ++j;
    } else if (order <= 0) {
      keep(false, i++);
    } else {
      keep(true, j++);
    }
  }
  while (i < countA) keep(false, i++);
  while (j < countB) keep(true, j++);
}

long QORMathSortedArray::QORMathIntDirMerge(const int* a, const int* b, int* out, long countA, long countB,
                                            long tieColumn) const {
  int* end = out;
  Merge<int>(
      countA, countB, tieColumn, [&](long i) { return a + i * width; }, [&](long j) { return b + j * width; },
      [&](const int* x, const int* y) { return Compare(x, y); },
      [&](bool fromB, long place) { end = std::copy_n((fromB ? b : a) + place * width, width, end); });
  return (end - out) / width;
}

template <class T>
long QORMathSortedArray::MergeInside(T* records, long countA, long countB, long tieColumn, long base) const {
  auto place = [&](long position) { return long(Slot(records, position)) - base; };
  std::vector<long> order;  // places of the records that stay
  std::vector<char> stays(countA + countB);
  Merge<T>(
      countA, countB, tieColumn, [&](long i) { return records + place(i) * width; },
      [&](long j) { return records + place(countA + j) * width; },
      [&](const T* x, const T* y) { return Compare(x, y); },
      [&](bool fromB, long i) { stays[order.emplace_back(place(fromB ? countA + i : i))] = 1; });

  // Records from behind fill the gaps in front.
  long kept = long(order.size()), behind = kept;
  std::vector<long> moved(countA + countB, -1);
  for (long gap = 0; gap < kept; ++gap) {
    if (stays[gap]) continue;
    while (!stays[behind]) ++behind;
    std::copy_n(records + behind * width, width, records + gap * width);
    moved[behind++] = gap;
  }
  for (long i = 0; i < kept; ++i) Slot(records, i) = int(base + (moved[order[i]] >= 0 ? moved[order[i]] : order[i]));
  return kept;
}

long QORMathSortedArray::QORMathIntMerge(int* records, long countA, long countB, long tieColumn, long base,
                                         long) const {
  return MergeInside(records, countA, countB, tieColumn, base);
}

long QORMathSortedArray::QORMathDoubleMerge(double* records, long countA, long countB, long tieColumn, long base,
                                            long) const {
  return MergeInside(records, countA, countB, tieColumn, base);
}
