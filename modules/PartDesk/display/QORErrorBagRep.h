#pragma once
#include "scene/QOR3DBagRep.h"

// Is always drawn, wherever the error lies.
class QORErrorBagRep : public QOR3DBagRep {
  QOR_CLASS(QORErrorBagRep, QOR3DBagRep)

  QORErrorBagRep() { SetBoundingElement(QOR3DBoundingSphere::Infinite()); }
};
