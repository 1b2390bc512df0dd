#include "scene/displays/QORGraphicPathElement.h"

#include "features/QORISpecObject.h"

QOR_REGISTER(QORGraphicPathElement, Implementation, "Visualization")
QOR_ANSWERS(QORGraphicPathElement, QORGraphicElementIntersection)
QOR_ANSWERS(QORGraphicPathElement, QORGraphicElementNormale)

// Stands beside the object that was picked, so that it is found from there, and goes along when the path is copied.
class QORPickedPlace : public qor::Answers<qor::Object, QORGraphicElementIntersection, QORGraphicElementNormale> {
  QOR_CLASS(QORPickedPlace, QORBaseUnknown)
  static constexpr bool CreatedByName = false;

  QORPickedPlace(const QORMathPoint& point, const QORMathDirection& normal, double pixelSize)
      : point(point), normal(normal), pixelSize(pixelSize) {}

  QORMathPoint GetIntersection() override { return point; }

  double GetPixelSize() override { return pixelSize; }

  QORMathDirection GetNormale() override { return normal; }

 private:
  QORMathPoint point;
  QORMathDirection normal;
  double pixelSize;
};
QOR_REGISTER(QORPickedPlace, Implementation, "Visualization")
QOR_ANSWERS(QORPickedPlace, QORGraphicElementIntersection)
QOR_ANSWERS(QORPickedPlace, QORGraphicElementNormale)

QORGraphicPathElement::QORGraphicPathElement(const QORPathElement& path, const QORMathPoint& point,
                                             const QORMathDirection& normal, double pixelSize)
    : Answers(&path) {
  InitToLeafElement();
  NextFatherElement();
  AddBrotherElement(qor::Take(qor::Unknown(new QORPickedPlace(point, normal, pixelSize))));
}

QORMathPoint QORGraphicPathElement::GetIntersection() {
  QORGraphicElementIntersection_var place = qor::Take(Search(QORGraphicElementIntersection::ClassId()));
  return place ? place->GetIntersection() : QORMathPoint();
}

double QORGraphicPathElement::GetPixelSize() {
  QORGraphicElementIntersection_var place = qor::Take(Search(QORGraphicElementIntersection::ClassId()));
  return place ? place->GetPixelSize() : 0;
}

QORMathDirection QORGraphicPathElement::GetNormale() {
  QORGraphicElementNormale_var place = qor::Take(Search(QORGraphicElementNormale::ClassId()));
  return place ? place->GetNormale() : QORMathDirection(0, 0, 1);
}
