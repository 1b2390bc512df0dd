#include "NumKit/sorting/QORMathPackedArray.h"

#include <algorithm>
#include <cmath>

#include "NumKit/sorting/key_sort.h"

static std::vector<float> Numbers(long type, long count, const void* values) {
  if (!(type & 1)) return {static_cast<const float*>(values), static_cast<const float*>(values) + count};
  auto* reals = static_cast<const double*>(values);
  return {reals, reals + count};
}

QORMathPackedArray::QORMathPackedArray(long type, long width, long dimensions, const long* columns, long indexColumn,
                                       const void* origins, const void* cellSizes)
    : layout(type, width, dimensions, columns, indexColumn),
      origins(Numbers(type, dimensions, origins)),
      sizes(Numbers(type, dimensions, cellSizes)) {}

// One rule for the sort and the search: a point on a border falls into the same cell in both.
long QORMathPackedArray::CellAlong(size_t dimension, float value) const {
  float place = (value - origins[dimension]) / sizes[dimension];
  long last = cells[dimension] - 1;
  return !(place >= 1) ? 0 : place >= float(last) ? last : long(place);
}

// Sorts the positions by one dimension, cuts them into slabs and goes on with the next dimension in each.
template <class Elements>
void QORMathPackedArray::Pack(Elements& elements, long first, long last, size_t dimension, long cell, long* cellStart) {
  if (dimension == strides.size()) {
    cellStart[cell] = first;
    return;
  }
  elements.column = layout.GetCriteria()[dimension];
  numkit::SortByKey(elements, first, last);
  while (first <= last) {
    elements.column = layout.GetCriteria()[dimension];
    long slab = CellAlong(dimension, elements.Key(first)), end = first;
    while (end < last && CellAlong(dimension, elements.Key(end + 1)) == slab) ++end;
    Pack(elements, first, end, dimension + 1, cell + slab * strides[dimension], cellStart);
    first = end + 1;
  }
}

template <class Elements>
void QORMathPackedArray::PackAll(Elements&& elements, long count, const long* cellsPerDimension, long* cellStart) {
  if (count < 2) return;
  size_t dimensions = layout.GetCriteria().size();
  cells.assign(cellsPerDimension, cellsPerDimension + dimensions);
  strides.assign(dimensions, 1);
  for (size_t i = dimensions - 1; i > 0; --i) strides[i - 1] = cells[i] * strides[i];
  long total = cells[0] * strides[0];
  std::fill_n(cellStart, total, -1);
  Pack(elements, 0, count - 1, 0, 0, cellStart);
  for (long cell = total - 1, next = count; cell >= 0; next = cellStart[cell--])
    if (cellStart[cell] < 0) cellStart[cell] = next;
}

void QORMathPackedArray::QORMathFloatDirPackSort(float* records, long count, const long* cellsPerDimension,
                                                 long* cellStart) {
  std::vector<float> scratch(layout.GetWidth());
  PackAll(numkit::SortedRecords<float>{records, layout.GetWidth(), 0, scratch.data()}, count, cellsPerDimension,
          cellStart);
}

void QORMathPackedArray::QORMathFloatExtPackSort(const float* records, long count, const long* cellsPerDimension,
                                                 long* index, long* cellStart) {
  numkit::SortedLayout<float> all{records, layout.GetWidth(), 0, 0};
  PackAll(numkit::SortedNumbers(all, [index](long i) -> long& { return index[i]; }), count, cellsPerDimension,
          cellStart);
}

long QORMathPackedArray::QORMathFloatDirPackSearch(const float* point) const {
  long cell = 0;
  for (size_t i = 0; i < strides.size(); ++i) cell += CellAlong(i, point[layout.GetCriteria()[i]]) * strides[i];
  return cell;
}

void QORMathPackedArray::QORMathFloatExtIndApply(float* records, long count, const long* index, float*) const {
  long width = layout.GetWidth();
  std::vector<float> former(records, records + count * width);
  for (long i = 0; i < count; ++i) std::copy_n(&former[index[i] * width], width, records + i * width);
}

void QORMathPackedArray::QORMathBitExtIndApply(std::uint32_t* bits, long count, const long* index) {
  std::vector<std::uint32_t> former(bits, bits + (count + 31) / 32);
  for (long i = 0; i < count; ++i) {
    std::uint32_t mask = 1u << i % 32;
    bool set = former[index[i] / 32] >> index[i] % 32 & 1;
    bits[i / 32] = set ? bits[i / 32] | mask : bits[i / 32] & ~mask;
  }
}

float QORMathRoundingFloat(const float* value, float* scale, const int* mode) {
  static const std::vector<float> series[] = {{}, {1, 2, 5}, {1}, {1, 1.25f, 1.6f, 2, 2.5f, 3.2f, 4, 5, 6.25f, 8}};
  if (*value == 0) {
    *scale = 1e10f;
    return *mode < 1 ? float(*mode) : 1;
  }
  double magnitude = std::fabs(double(*value)), factor = magnitude < 10 ? 10 : 0.1, total = 1;
  while (std::isfinite(magnitude) && (magnitude < 1 || magnitude >= 10)) {
    magnitude *= factor;
    total *= factor;
  }
  *scale = float(total);
  if (*mode == QORMathLeadingDigit) return std::floor(float(magnitude));
  for (float member : series[std::clamp<int>(*mode, QORMathOneTwoFive, QORMathTenStepsADecade)])
    if (member >= float(magnitude)) return member;
  *scale = float(total * 0.1);
  return 1;
}
