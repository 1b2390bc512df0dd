#include "NumKit/sets/QORMathExtendableSet.h"

#include <algorithm>

#include "NumKit/QORMathTransformation.h"

void QORMathExtendableSet::SetSize(long doubles) {
  if (long(data.size()) < doubles) {
    data.reserve(doubles);
    data.resize(doubles);
  }
  inUse = doubles;
}

void QORMathExtendableSet::Compress() {
  data.resize(inUse);
  data.shrink_to_fit();
}

void QORMathExtendableSet::CopyDatas(const QORMathExtendableSet& other) {
  SetSize(other.inUse);
  std::copy_n(other.data.begin(), other.inUse, data.begin());
}

template <class Element>
static void Apply(double* data, long count, const QORMathTransformation& transformation) {
  auto* elements = reinterpret_cast<Element*>(data);
  std::transform(elements, elements + count, elements, [&](const Element& e) { return transformation * e; });
}

void QORMathExtendableSet::ApplyTransfoToPoints(const QORMathTransformation& transformation, long count) {
  Apply<QORMathPoint>(data.data(), count, transformation);
}

void QORMathExtendableSet::ApplyTransfoToVectors(const QORMathTransformation& transformation, long count) {
  Apply<QORMathVector>(data.data(), count, transformation);
}
