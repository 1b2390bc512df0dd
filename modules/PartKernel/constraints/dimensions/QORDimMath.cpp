#include "PartKernel/constraints/dimensions/QORDimMath.h"

#include "NumKit/QORMathTransformation.h"

void QORDimMathElement::SetElements(const QORIDimCst_var& newDimension, const QORBaseUnknown_var& newElement1,
                                    const QORBaseUnknown_var& newElement2, const QORBaseUnknown_var& newElement3) {
  dimension = newDimension;
  element1 = newElement1;
  element2 = newElement2;
  element3 = newElement3;
}

void QORDimMathElement::GetElements(QORIDimCst_var& outDimension, QORBaseUnknown_var& outElement1,
                                    QORBaseUnknown_var& outElement2, QORBaseUnknown_var& outElement3) const {
  outDimension = dimension;
  outElement1 = element1;
  outElement2 = element2;
  outElement3 = element3;
}

void QORDimMath::Allocate(int count) { elements.assign(std::size_t(count), {}); }

void QORDimMath::SetElements(const QORIDimCst_var& dimension, const QORBaseUnknown_var& element1,
                             const QORBaseUnknown_var& element2, const QORBaseUnknown_var& element3) {
  Allocate(1);
  elements[0].SetElements(dimension, element1, element2, element3);
}

void QORDimMath::GetElements(QORIDimCst_var& dimension, QORBaseUnknown_var& element1, QORBaseUnknown_var& element2,
                             QORBaseUnknown_var& element3) const {
  if (!elements.empty()) elements[0].GetElements(dimension, element1, element2, element3);
}

void QORDimMath::GetElements(QORDimMathElement*& all, int& count) {
  all = elements.data();
  count = int(elements.size());
}

void QORDimMath::Transform(const QORMathTransformation& motion, int alsoDrawnPoints) {
  for (QORMathPoint* point : {&firstPoint, &secondPoint, &centre}) *point = motion * *point;
  for (QORMathDirection* direction : {&firstWitness, &axis, &secondWitness})
    *direction = QORMathDirection(motion * QORMathVector(*direction));
  if (!alsoDrawnPoints) return;
  for (QORMathPoint* point : {&firstLineEnd, &secondLineEnd, &callout}) *point = motion * *point;
}
