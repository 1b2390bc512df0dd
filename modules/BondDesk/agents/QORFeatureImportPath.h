#pragma once
// What a selection agent answers: the picked path, and what became of it on the way.
#include "NumKit/QORMathTransformation.h"
#include "scene/displays/QORGraphicPathElement.h"

namespace qor {
class DecodedPick {
 public:
  DecodedPick(int context, unsigned char featurized, const QORMathTransformation& place)
      : context(context), featurized(featurized), place(place) {}

  int GiveContext() const { return context; }  // as QORFeatureAgent::ElementInContext

  unsigned char IsAFeaturizedGeometry() const { return featurized; }

  // Of the picked part as the edited one sees it.
  void GiveContextTransformation(QORMathTransformation& out) const { out = place; }

 private:
  int context;
  unsigned char featurized;
  QORMathTransformation place;
};
}  // namespace qor

class QORFeatureImportPath : public QORPathElement, public qor::DecodedPick {
  QOR_CLASS(QORFeatureImportPath, QORPathElement)
  static constexpr bool CreatedByName = false;

  QORFeatureImportPath(const QORPathElement& path, const qor::DecodedPick& pick)
      : QORPathElement(&path), DecodedPick(pick) {}
};

// The same for a pick in a viewer, which keeps its place.
class QORFeatureImportGraphicPath : public QORGraphicPathElement, public qor::DecodedPick {
  QOR_CLASS(QORFeatureImportGraphicPath, QORGraphicPathElement)
  static constexpr bool CreatedByName = false;

  QORFeatureImportGraphicPath(const QORGraphicPathElement& path, const qor::DecodedPick& pick)
      : QORGraphicPathElement(path), DecodedPick(pick) {}
};
