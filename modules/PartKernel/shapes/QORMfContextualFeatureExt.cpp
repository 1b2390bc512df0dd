#include "PartKernel/shapes/QORMfContextualFeatureExt.h"

#include "PartKernel/catalog/FeatureNames.h"

QOR_REGISTER(QORMfContextualFeatureExt, DataExtension, "RidadudovaZavuzaz", "MechanicalContextualFeature")
QOR_ANSWERS(QORMfContextualFeatureExt, QORIGeometricalElement)

QORBrpScope* QORMfContextualFeatureExt::GetScope() {
  QORISpecAttribute_var output = GetAttribute(MaResultOUT);
  QORIGeometricalElement_var result = output ? output->GetSpecObject() : nullptr;
  return result ? result->GetScope() : nullptr;
}
