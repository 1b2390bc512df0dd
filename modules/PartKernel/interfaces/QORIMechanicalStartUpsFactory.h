#pragma once
// Finds or creates start-ups of the feature catalog.
#include "system/component.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORISpecObject)

class QORIMechanicalStartUpsFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMechanicalStartUpsFactory, QORBaseUnknown, "5ede8690-1667-11d2-a1cb-00805fc71400",
                "RidadudovaZavuzaz")
  virtual QORISpecObject_var CreateStartUpMechanicalFeature(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpMechanicalFeature(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalRoot(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalPart(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpMechanicalPart(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalShapeFeature(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalInternalFeature(QORIContainer_var catalog) = 0;

  virtual QORISpecObject_var CreateStartUpGeometricalData(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpGeometricalElement(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpGeometricalElement3D(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpGeometricalElement3D(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpGeometrical2DWireFrame(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpGeometrical3DWireFrame(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpGeometrical2DWireFrameAlias(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpGeometricalElementAlias(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpLine(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpPoint(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpPlane(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpSolid(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpSolid(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpSkin(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpImportedBody(QORIContainer_var catalog) = 0;

  virtual QORISpecObject_var CreateStartUpGeometricalSubElement(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpGeometricalSubElement(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureAXIS(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureEXTREMITY(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeaturePLANARSUBELEMENT(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureFSUR(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureRSUR(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureFEDGE(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureREDGE(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureFVERTEX(QORIContainer_var catalog) = 0;

  virtual QORISpecObject_var CreateStartUpConstraint(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpConstraintType(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpConstraint(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpBloc(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpBloc(QORIContainer_var catalog) = 0;

  virtual QORISpecObject_var CreateStartUpMechanicalTool(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeaturePOINTONEDGE(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpFeaturePOINTONEDGE(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureBoundingPlane(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalFormFeature(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalContextualFeature(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalUserFeature(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpDefaultValuesBag(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureBORDERREDGE(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureWIREREDGE(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureBORDERFVERTEX(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureWIREFVERTEX(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMechanicalPartProperties(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpHSXTool(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureSuperBRep(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var UpgradeStartUpFeatureSuperBRep(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeaturePropagation(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureTangencyPropagation(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpFeatureAdjacentPropagation(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpOpenFeature(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpMfInput(QORIContainer_var catalog) = 0;
  virtual QORISpecObject_var CreateStartUpAxisSystem(QORIContainer_var catalog) = 0;
};
QOR_HANDLE(QORIMechanicalStartUpsFactory)
