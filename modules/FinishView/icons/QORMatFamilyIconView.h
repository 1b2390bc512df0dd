#pragma once
// A family on its page: the icons of all its materials.
#include "scene/displays/QORExtIVisu.h"

class QORMatFamilyIconView : public QORExtIVisu {
  QOR_CLASS(QORMatFamilyIconView, QORExtIVisu)
  QORRep* BuildRep() override;
  int BuildHighlightLook(QORPathElement& path, QORRepPath& reps) override;
  int DecodeGraphic(QORRepPath& picked, QORPathElement& path) override;
};
