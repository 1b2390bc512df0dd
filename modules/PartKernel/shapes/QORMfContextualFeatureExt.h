#pragma once
// Contextual features change the body that they are given, as a fillet does. They have no form of their own, so their
// names are those of their result.
#include "PartKernel/shapes/QORMfShapeFeature.h"

class QORMfContextualFeatureExt : public QORMfShapeFeature {
  QOR_CLASS(QORMfContextualFeatureExt, QORMfShapeFeature)
  QORBrpScope* GetScope() override;

  void SetScope(QORBrpScope*) override {}
};
