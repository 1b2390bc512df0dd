#pragma once
#include "scene/QOR3DRep.h"
#include "scene/QORBag.h"

class QOR3DBagRep : public QORBag<QOR3DRep> {
  QOR_CLASS(QOR3DBagRep, QOR3DRep)
  static constexpr bool CreatedByName = false;
  using QORBag::QORBag;
};
QOR_DECLARE(QOR3DBagRep)
