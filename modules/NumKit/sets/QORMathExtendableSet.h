#pragma once
// Coordinates in one array that grows when needed and shrinks only by Compress. Copies have an array of their own.
#include <vector>

class QORMathTransformation;

class QORMathExtendableSet {
 public:
  QORMathExtendableSet() = default;

  explicit QORMathExtendableSet(long doubles) { SetSize(doubles); }

  virtual ~QORMathExtendableSet() = default;
  virtual void Compress();

 protected:
  void SetSize(long doubles);  // new ones hold anything
  void CopyDatas(const QORMathExtendableSet& other);
  void ApplyTransfoToPoints(const QORMathTransformation&, long count);
  void ApplyTransfoToVectors(const QORMathTransformation&, long count);

  long inUse = 0;
  std::vector<double> data;  // its size is the capacity
};
