#pragma once
// Several versions of one thing: the coarsest whose sag is too small to be seen is drawn.
#include <map>

#include "scene/QOR3DRep.h"
#include "scene/QORBag.h"

class QOR3DLodRep : public QORBag<QOR3DRep> {
  QOR_CLASS(QOR3DLodRep, QOR3DRep)
  static constexpr bool CreatedByName = false;
  using QORBag::QORBag;
  void AddLod(QORRep* child, float sag);
  void Draw(QORRender& render) override;

 private:
  std::map<QORRep*, float> sags;
};
