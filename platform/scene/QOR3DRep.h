#pragma once
// Base of all representations in space.
#include <optional>

#include "scene/QOR3DBoundingSphere.h"
#include "scene/representations/QORRep.h"

class QOR3DRep : public QORRep {
  QOR_CLASS(QOR3DRep, QORRep)
  static constexpr bool CreatedByName = false;
  using QORRep::QORRep;

  QOR3DBoundingSphere GetBoundingElement() const;  // as given, else around what is drawn
  void SetBoundingElement(const QOR3DBoundingSphere& given);

 protected:
  QORMathBox Measure() const override;  // as far as the bounding element tells

  void ForgetBounds() override { given.reset(); }

 private:
  std::optional<QOR3DBoundingSphere> given;
};
QOR_DECLARE(QOR3DRep)
