#pragma once
// Form features make a form of their own and combine it with the body, as a prism does. They keep an error of that form
// apart from errors of their update.
#include "PartKernel/shapes/QORMfShapeFeature.h"

class QORMfFormFeatureExt : public QORMfShapeFeature {
  QOR_CLASS(QORMfFormFeatureExt, QORMfShapeFeature)
  // An update error goes first: the other one is not stored beside it.
  void SetFormUpdateError(QORMfErrUpdate* error) override;
  void UnsetFormUpdateError() override;
  QORMfErrUpdate* GetFormUpdateError() override;

  void SetScope(QORBrpScope*) override {}
};
