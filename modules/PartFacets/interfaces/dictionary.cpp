// Enters the interfaces of this folder into the dictionary at load, so that they are found by name.
#include "PartFacets/interfaces/QORI3DGeometricalElement.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIBodyRequest.h"
#include "PartFacets/interfaces/QORIBuildShape.h"
#include "PartFacets/interfaces/QORICharacteristicGeomElem.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORICstRetriever.h"
#include "PartFacets/interfaces/QORIDimBehavior.h"
#include "PartFacets/interfaces/QORIDimConstraint.h"
#include "PartFacets/interfaces/QORIDimCst.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartFacets/interfaces/QORIDimElementExtension.h"
#include "PartFacets/interfaces/QORIDimFactory.h"
#include "PartFacets/interfaces/QORIDimFilter.h"
#include "PartFacets/interfaces/QORIDimGraphicalAnnotation.h"
#include "PartFacets/interfaces/QORIDimIconPlug.h"
#include "PartFacets/interfaces/QORIDimLineStyle.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "PartFacets/interfaces/QORIDimRepresentation.h"
#include "PartFacets/interfaces/QORIDimStyle.h"
#include "PartFacets/interfaces/QORIDimTest.h"
#include "PartFacets/interfaces/QORIDimTextStyle.h"
#include "PartFacets/interfaces/QORIDimVisualization.h"
#include "PartFacets/interfaces/QORIDimWDimension.h"
#include "PartFacets/interfaces/QORIExplodeGeomRelation.h"
#include "PartFacets/interfaces/QORIFaceColorFactory.h"
#include "PartFacets/interfaces/QORIGenFeatureRequest.h"
#include "PartFacets/interfaces/QORIInverseFlag.h"
#include "PartFacets/interfaces/QORIMfOrientation.h"
#include "PartFacets/interfaces/QORIMfSynchroFailureReport.h"
#include "PartFacets/interfaces/QORIMmGeneralSettings.h"
#include "PartFacets/interfaces/QORIParentChildrenList.h"
#include "PartFacets/interfaces/QORIPartDoc.h"
#include "PartFacets/interfaces/QORIPartLinks.h"
#include "PartFacets/interfaces/QORIPartRequest.h"
#include "PartFacets/interfaces/QORIPathAccessUI.h"
#include "PartFacets/interfaces/QORIPattern.h"
#include "PartFacets/interfaces/QORIPatternAccess.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartFacets/interfaces/QORIRGE.h"
#include "PartFacets/interfaces/QORISlidingSketch.h"
#include "PartFacets/interfaces/QORISpecificElement.h"
#include "PartFacets/interfaces/QORITTRS.h"
#include "PartFacets/interfaces/QORITTRSList.h"
#include "PartFacets/interfaces/QORIUpgrade.h"
#include "PartFacets/interfaces/QORIVisuBodyContainer.h"
#include "PartFacets/interfaces/QORIVisuHierarchy.h"
#include "PartFacets/interfaces/QORIWF3DUpgrade.h"
#include "PartFacets/interfaces/ZALVOAxisSystem.h"
#include "PartFacets/interfaces/ZALVOAxisSystems.h"
#include "PartFacets/interfaces/ZALVOBodies.h"
#include "PartFacets/interfaces/ZALVOBody.h"
#include "PartFacets/interfaces/ZALVOConstRadEdgeFillet.h"
#include "PartFacets/interfaces/ZALVOConstraint.h"
#include "PartFacets/interfaces/ZALVOConstraints.h"
#include "PartFacets/interfaces/ZALVOFactory.h"
#include "PartFacets/interfaces/ZALVOFixTogether.h"
#include "PartFacets/interfaces/ZALVOFixTogethers.h"
#include "PartFacets/interfaces/ZALVOGeometricElements.h"
#include "PartFacets/interfaces/ZALVOHybridBodies.h"
#include "PartFacets/interfaces/ZALVOHybridBody.h"
#include "PartFacets/interfaces/ZALVOHybridShape.h"
#include "PartFacets/interfaces/ZALVOHybridShapeFactory.h"
#include "PartFacets/interfaces/ZALVOHybridShapes.h"
#include "PartFacets/interfaces/ZALVOOriginElements.h"
#include "PartFacets/interfaces/ZALVOPart.h"
#include "PartFacets/interfaces/ZALVOPartDocument.h"
#include "PartFacets/interfaces/ZALVOShape.h"
#include "PartFacets/interfaces/ZALVOShapeFactory.h"
#include "PartFacets/interfaces/ZALVOShapes.h"
#include "PartFacets/interfaces/ZALVOSketches.h"
#include "PartFacets/interfaces/ZALVOSolidShape.h"
#include "PartFacets/interfaces/ZALVOVarRadEdgeFillet.h"
#include "system/at_load.h"

QOR_AT_LOAD {
  QORI3DGeometricalElement::MetaObject();
  QORIBasicTool::MetaObject();
  QORIBodyRequest::MetaObject();
  QORIBuildShape::MetaObject();
  QORICharacteristicGeomElem::MetaObject();
  QORIContainerOfDocument::MetaObject();
  QORICstRetriever::MetaObject();
  QORIDimBehavior::MetaObject();
  QORIDimConstraint::MetaObject();
  QORIDimCst::MetaObject();
  QORIDimDimensionStyle::MetaObject();
  QORIDimElementExtension::MetaObject();
  QORIDimFactory::MetaObject();
  QORIDimFilter::MetaObject();
  QORIDimGraphicalAnnotation::MetaObject();
  QORIDimIconPlug::MetaObject();
  QORIDimLineStyle::MetaObject();
  QORIDimProvider::MetaObject();
  QORIDimRepresentation::MetaObject();
  QORIDimStyle::MetaObject();
  QORIDimTest::MetaObject();
  QORIDimTextStyle::MetaObject();
  QORIDimVisualization::MetaObject();
  QORIDimWDimension::MetaObject();
  QORIExplodeGeomRelation::MetaObject();
  QORIFaceColorFactory::MetaObject();
  QORIGenFeatureRequest::MetaObject();
  QORIInverseFlag::MetaObject();
  QORIMfOrientation::MetaObject();
  QORIMfSynchroFailureReport::MetaObject();
  QORIMmGeneralSettings::MetaObject();
  QORIParentChildrenList::MetaObject();
  QORIPartDoc::MetaObject();
  QORIPartLinks::MetaObject();
  QORIPartRequest::MetaObject();
  QORIPathAccessUI::MetaObject();
  QORIPattern::MetaObject();
  QORIPatternAccess::MetaObject();
  QORIPrtContainer::MetaObject();
  QORIPrtPart::MetaObject();
  QORIRGE::MetaObject();
  QORISlidingSketch::MetaObject();
  QORISpecificElement::MetaObject();
  QORITTRS::MetaObject();
  QORITTRSList::MetaObject();
  QORIUpgrade::MetaObject();
  QORIVisuBodyContainer::MetaObject();
  QORIVisuHierarchy::MetaObject();
  QORIWF3DUpgrade::MetaObject();
  ZALVOAxisSystem::MetaObject();
  ZALVOAxisSystems::MetaObject();
  ZALVOBodies::MetaObject();
  ZALVOBody::MetaObject();
  ZALVOConstRadEdgeFillet::MetaObject();
  ZALVOConstraint::MetaObject();
  ZALVOConstraints::MetaObject();
  ZALVOFactory::MetaObject();
  ZALVOFixTogether::MetaObject();
  ZALVOFixTogethers::MetaObject();
  ZALVOGeometricElements::MetaObject();
  ZALVOHybridBodies::MetaObject();
  ZALVOHybridBody::MetaObject();
  ZALVOHybridShape::MetaObject();
  ZALVOHybridShapeFactory::MetaObject();
  ZALVOHybridShapes::MetaObject();
  ZALVOOriginElements::MetaObject();
  ZALVOPart::MetaObject();
  ZALVOPartDocument::MetaObject();
  ZALVOShape::MetaObject();
  ZALVOShapeFactory::MetaObject();
  ZALVOShapes::MetaObject();
  ZALVOSketches::MetaObject();
  ZALVOSolidShape::MetaObject();
  ZALVOVarRadEdgeFillet::MetaObject();
};
