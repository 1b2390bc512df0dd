#pragma once
#include "scene/QOR3DRep.h"
#include "scene/QORPrimitives.h"

class QOR3DCustomRep : public QORPrimitives<QOR3DRep> {
  QOR_CLASS(QOR3DCustomRep, QOR3DRep)
  static constexpr bool CreatedByName = false;
  using QORPrimitives::QORPrimitives;

  explicit QOR3DCustomRep(QORGraphicPrimitive* primitive, const QORGraphicAttributeSet& set = {}) {
    AddGP(primitive, set);
  }
};
