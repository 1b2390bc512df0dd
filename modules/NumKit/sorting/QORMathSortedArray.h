#pragma once
// Sorts, searches and merges records of numbers by some of their columns. The caller owns the records, each "width"
// values long; this object only knows the layout.
//   direct    whole records move
//   indirect  records stay, a column of theirs holds the numbers of the records in order
//   external  records stay, a list beside them holds these numbers
// Numbers of records begin at a base that the caller chooses.
#include <vector>

class QORMathSortedArray {
 public:
  QORMathSortedArray() = default;
  // Type bit 0: doubles. The index column counts in 32-bit units.
  QORMathSortedArray(long type, long width, long criteriaCount, const long* criteria, long indexColumn);

  void SetCurCrit(long column) { currentCriterion = column; }  // for sorts by one column

  void SetIndir(long column) { indexColumn = column; }

  void QORMathIntSort(int* records, long count, long base) const;
  void QORMathDoubleSort(double* records, long count, long base) const;
  void QORMathIntDirSort(int* records, long count, int* scratchRecord = nullptr) const;
  void QORMathDoubleDirSort(double* records, long count, double* scratchRecord = nullptr) const;
  void QORMathFloatDirSort(float* records, long count, float* scratchRecord = nullptr) const;
  void QORMathDoubleExtSort(const double* records, long* index, long count, long base) const;
  void QORMathFloatExtSort(const float* records, long* index, long count, long base) const;
  // By all columns in their order. The first one is current afterwards.
  void QORMathMultIntSort(int* records, long count, long base);
  void QORMathMultIntDirSort(int* records, long count);

  // The last position whose record is not greater than the target, -1 when all are. Reals that differ by rounding
  // count as equal before the next column decides. The mode only told where to begin.
  long QORMathIntSearch(const int* records, long count, const int* target, long base, long mode) const;
  long QORMathDoubleSearch(const double* records, long count, const double* target, long base, long mode) const;
  long QORMathIntDirSearch(const int* records, long count, const int* target, long mode) const;
  long QORMathDoubleDirSearch(const double* records, long count, const double* target, long mode) const;
  long QORMathFloatDirSearch(const float* records, long count, const float* target, long mode) const;
  long QORMathFloatExtSearch(const float* records, const long* index, long count, const float* target, long base,
                             long mode) const;

  // Merges two sorted runs; answers the number of records left. Of equal ones both stay, or with a tie column the one
  // with the greater value there, else the first.
  long QORMathIntDirMerge(const int* a, const int* b, int* out, long countA, long countB, long tieColumn) const;
  long QORMathIntMerge(int* records, long countA, long countB, long tieColumn, long base, long workColumn) const;
  long QORMathDoubleMerge(double* records, long countA, long countB, long tieColumn, long base, long workColumn) const;

  long GetWidth() const { return width; }

  const std::vector<long>& GetCriteria() const { return criteria; }

 private:
  template <class T>
  int& Slot(T* records, long position) const;
  template <class T>
  auto NumbersInside(T* records, long base) const;
  template <class T>
  void SortRecords(T* records, long count, T* scratchRecord) const;
  template <class T>
  void SortBeside(const T* records, long* index, long count, long base) const;
  template <class T, class RecordAt>
  long Search(long count, const T* target, const RecordAt& recordAt) const;
  template <class T>
  int Compare(const T* a, const T* b) const;
  template <class T>
  long MergeInside(T* records, long countA, long countB, long tieColumn, long base) const;

  long type = 0, width = 0, currentCriterion = 0, indexColumn = 0;
  std::vector<long> criteria;
};
