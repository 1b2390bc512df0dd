#include "ShiftDesk/placing/picked_elements.h"

#include "ShiftDesk/services/MvServices.h"

PickedElement::PickedElement(const QORBaseUnknown_var& picked) : point(picked) {
  if (!point) line = picked;
  if (!point && !line) plane = picked;
}

QORMathVector TranslationOnto(const PickedElement& first, const PickedElement& second) {
  if (first.point && second.point) return ComputePtPtTranslation(first.point, second.point);
  if (first.point && second.line) return ComputePtLnTranslation(first.point, second.line);
  if (first.point && second.plane) return ComputePtPlTranslation(first.point, second.plane);
  if (first.line && second.line) return ComputeLnLnTranslation(first.line, second.line, nullptr);
  if (first.line && second.plane) return ComputeLnPlTranslation(first.line, second.plane, nullptr);
  if (first.plane && second.plane) return ComputePlPlTranslation(first.plane, second.plane, nullptr);
  bool isKnown = first.Kind() && second.Kind();
  return isKnown ? -1 * TranslationOnto(second, first) : QORMathVector(0, 0, 0);
}

QORMathTransformation MotionOnto(const PickedElement& first, const PickedElement& second) {
  if (first.plane && second.line) return MotionOnto(second, first).Inverse();
  QORMathTransformation rotation;
  if (first.line && second.line) rotation = ComputeLnLnRotation(first.line, second.line, nullptr);
  if (first.line && second.plane) rotation = ComputeLnPlRotation(first.line, second.plane, nullptr);
  if (first.plane && second.plane) rotation = ComputePlPlRotation(first.plane, second.plane, nullptr);
  return QORMathTransformation(TranslationOnto(first, second)) * rotation;
}
