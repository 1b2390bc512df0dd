#include "scene/displays/QORGraphicPathElement.h"

#include "features/QORISpecObject.h"

QOR_REGISTER(QORGraphicPathElement, Implementation, "Visualization")
QOR_ANSWERS(QORGraphicPathElement, QORGraphicElementIntersection)
QOR_ANSWERS(QORGraphicPathElement, QORGraphicElementNormale)

// Stands beside the object that was picked, so that it is found from there, and goes along when the path is copied.
class QORPickedPlace : public qor::Answers<qor::Object, QORGraphicElementIntersection, QORGraphicElementNormale> {
  QOR_CLASS(QORPickedPlace, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QORPickedPlace(const QORMathPoint& point, const QORMathDirection& normal) : point(point), normal(normal) {}

  QORMathPoint GetIntersection() override { return point; }

  QORMathDirection GetNormale() override { return normal; }

 private:
  QORMathPoint point;
  QORMathDirection normal;
};
QOR_REGISTER(QORPickedPlace, Implementation, "Visualization")
QOR_ANSWERS(QORPickedPlace, QORGraphicElementIntersection)
QOR_ANSWERS(QORPickedPlace, QORGraphicElementNormale)

QORGraphicPathElement::QORGraphicPathElement(const QORPathElement& path, const QORMathPoint& point,
                                             const QORMathDirection& normal)
    : Answers(&path) {
  InitToLeafElement();
  NextFatherElement();
  AddBrotherElement(qor::Take(qor::Unknown(new QORPickedPlace(point, normal))));
}

QORMathPoint QORGraphicPathElement::GetIntersection() {
  QORGraphicElementIntersection_var place = qor::Take(Search(QORGraphicElementIntersection::ClassId()));
  return place ? place->GetIntersection() : QORMathPoint();
}

QORMathDirection QORGraphicPathElement::GetNormale() {
  QORGraphicElementNormale_var place = qor::Take(Search(QORGraphicElementNormale::ClassId()));
  return place ? place->GetNormale() : QORMathDirection(0, 0, 1);
}
