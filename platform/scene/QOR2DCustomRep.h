#pragma once
#include "scene/QOR2DRep.h"
#include "scene/QORPrimitives.h"

class QOR2DCustomRep : public QORPrimitives<QOR2DRep> {
  QOR_CLASS(QOR2DCustomRep, QOR2DRep)
  static constexpr bool CreatedByName = false;
  using QORPrimitives::QORPrimitives;
};
