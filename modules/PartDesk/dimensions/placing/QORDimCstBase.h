#pragma once
// What all that answers as a dimension shares: constraints, features that hold a dimension of their own, parameters,
// and dimensions that are only in memory. Classes derive with the interface that they answer:
//   class QORDimCst : public QORDimCstBase<QORIDimCst>
#include "PartDesk/dimensions/placing/QORCstDimType.h"
#include "PartFacets/interfaces/QORIDimConstraint.h"
#include "features/QORISpecObject.h"

namespace qor {
// The services behind the template.
QORDimMath EvaluateDimension(const QORIDimCst_var& dimension);
void GetDimensionPosition(const QORIDimCst_var& dimension, QORMathPoint& point, QORMathDirection& direction);
void MoveDimension(const QORIDimCst_var& dimension, const QORMathPoint* point, int part);
QORIDimDimensionStyle_var FindDimensionStyle(const QORISpecObject_var& dimension);
void UpdateDimensionFlags(const QORIDimCst_var& dimension, int& flags, int mask);  // 0x80, 0x100 and 0x800
}  // namespace qor

template <class I>
class QORDimCstBase : public qor::Answers<qor::Object, I> {
 public:
  QORDimMath GetDimMath() override { return qor::EvaluateDimension(Self()); }

  QORDimMath GetMath() override { return GetDimMath(); }

  int GetPosition(QORMathPoint& point, QORMathDirection& direction) override {
    qor::GetDimensionPosition(Self(), point, direction);
    return 0;
  }

  int MoveTo(const QORMathPoint* point, int part) override {
    qor::MoveDimension(Self(), point, part);
    return 0;
  }

  QORBaseUnknown_var* ListElements(const QORIContainer_var& container, int& count) override {
    auto* elements = new QORBaseUnknown_var[3];
    this->GetElements(container, count, elements);
    return elements;
  }

  void GetElements(const QORIContainer_var& container, QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                   QORBaseUnknown_var& element3) override {
    QORBaseUnknown_var elements[3];
    int count = 0;
    this->GetElements(container, count, elements);
    element1 = elements[0];
    element2 = elements[1];
    element3 = elements[2];
  }

  using I::GetElements;  // that with a count is left to the classes

  QORIDimDimensionStyle_var GetDimensionStyle() override { return qor::FindDimensionStyle(this->GetImpl()); }

  bool IsPreview() override { return false; }

  int UpdateFlags(int& flags, int mask) override {
    qor::UpdateDimensionFlags(Self(), flags, mask);
    return 0;
  }

  QORISpecObject_var GetFather() { return QORISpecObject_var(this->GetImpl())->GetFather(); }

 protected:
  QORIDimCst_var Self() { return this->GetImpl(); }
};
