#pragma once
#include "scene/QOR2DRep.h"
#include "scene/QORBag.h"

class QOR2DBagRep : public QORBag<QOR2DRep> {
  QOR_CLASS(QOR2DBagRep, QOR2DRep)
  static constexpr bool CreatedByName = false;
  using QORBag::QORBag;
};
QOR_DECLARE(QOR2DBagRep)
