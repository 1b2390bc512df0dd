#pragma once
// Sorts records with coordinates into the cells of a regular grid, so that the records of a cell stand together.
// Records outside the grid count for the nearest cell.
#include <cstddef>
#include <cstdint>
#include <vector>

#include "NumKit/sorting/QORMathSortedArray.h"

class QORMathPackedArray {
 public:
  QORMathPackedArray() = default;
  // One origin and one size of a cell for each dimension: doubles when bit 0 of the type is set, else floats.
  QORMathPackedArray(long type, long width, long dimensions, const long* columns, long indexColumn, const void* origins,
                     const void* cellSizes);

  // Fills the position of each cell's first record; an empty cell has that of the next one. Fewer than two records
  // are left alone.
  void QORMathFloatDirPackSort(float* records, long count, const long* cellsPerDimension, long* cellStart);
  void QORMathFloatExtPackSort(const float* records, long count, const long* cellsPerDimension, long* index,
                               long* cellStart);
  long QORMathFloatDirPackSearch(const float* point) const;  // the cell of a point in the grid of the last sort

  // Record i, or bit i, becomes the former one number index[i].
  void QORMathFloatExtIndApply(float* records, long count, const long* index, float* scratchRecord = nullptr) const;
  static void QORMathBitExtIndApply(std::uint32_t* bits, long count, const long* index);

 private:
  template <class Elements>
  void Pack(Elements& elements, long first, long last, std::size_t dimension, long cell, long* cellStart);
  template <class Elements>
  void PackAll(Elements&& elements, long count, const long* cellsPerDimension, long* cellStart);
  long CellAlong(std::size_t dimension, float value) const;

  QORMathSortedArray layout;
  std::vector<float> origins, sizes;
  std::vector<long> cells, strides;
};

enum QORMathRounding { QORMathLeadingDigit, QORMathOneTwoFive, QORMathPowersOfTen, QORMathTenStepsADecade };

// Rounds a magnitude up to a round number of a series, as for scales: the result divided by the scale. The mode is a
// QORMathRounding.
float QORMathRoundingFloat(const float* value, float* scale, const int* mode);
