#pragma once
// Base of all representations in a plane.
#include <optional>

#include "scene/QOR2DBoundingBox.h"
#include "scene/representations/QORRep.h"

class QOR2DRep : public QORRep {
  QOR_CLASS(QOR2DRep, QORRep)
  static constexpr bool CreatedByName = false;
  using QORRep::QORRep;

  QOR2DBoundingBox GetBoundingElement() const;  // as given, else around what is drawn
  void SetBoundingElement(const QOR2DBoundingBox& given);

 protected:
  QORMathBox Measure() const override;  // as far as the bounding element tells

  void ForgetBounds() override { given.reset(); }

 private:
  std::optional<QOR2DBoundingBox> given;
};
QOR_DECLARE(QOR2DRep)
