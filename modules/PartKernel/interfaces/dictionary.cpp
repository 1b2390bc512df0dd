// Enters the interfaces of this folder into the dictionary at load, so that they are found by name.
#include "PartKernel/interfaces/QORIAccessReferenceObject.h"
#include "PartKernel/interfaces/QORIAlgorithmConfiguration.h"
#include "PartKernel/interfaces/QORIAlternateSelection.h"
#include "PartKernel/interfaces/QORIAncestry.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIBRepAccessPriv.h"
#include "PartKernel/interfaces/QORIBloc.h"
#include "PartKernel/interfaces/QORIBlocFactory.h"
#include "PartKernel/interfaces/QORIBorderFVertex.h"
#include "PartKernel/interfaces/QORIBorderREdge.h"
#include "PartKernel/interfaces/QORICharacteristicAxis.h"
#include "PartKernel/interfaces/QORICharacteristicExtremity.h"
#include "PartKernel/interfaces/QORICharacteristicPlanarSubElement.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstAnalyse.h"
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORICstElement.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIDatumFactory.h"
#include "PartKernel/interfaces/QORIDensity.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIExtBloc.h"
#include "PartKernel/interfaces/QORIExtCst.h"
#include "PartKernel/interfaces/QORIFVertex.h"
#include "PartKernel/interfaces/QORIFVertexAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIGiveSolverCst.h"
#include "PartKernel/interfaces/QORIHSXTool.h"
#include "PartKernel/interfaces/QORIIsolate.h"
#include "PartKernel/interfaces/QORILoadForUpdate.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalActivity.h"
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "PartKernel/interfaces/QORIMechanicalCutAndPastable.h"
#include "PartKernel/interfaces/QORIMechanicalEvents.h"
#include "PartKernel/interfaces/QORIMechanicalExport.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMechanicalImport.h"
#include "PartKernel/interfaces/QORIMechanicalImportFactory.h"
#include "PartKernel/interfaces/QORIMechanicalMethods.h"
#include "PartKernel/interfaces/QORIMechanicalPartProperties.h"
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "PartKernel/interfaces/QORIMechanicalRoot.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMechanicalVisu.h"
#include "PartKernel/interfaces/QORIMf3DBehavior.h"
#include "PartKernel/interfaces/QORIMfActivityRestore.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfBRepPriv.h"
#include "PartKernel/interfaces/QORIMfBRepSubElem.h"
#include "PartKernel/interfaces/QORIMfBiDimResult.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfBoundingPlane.h"
#include "PartKernel/interfaces/QORIMfBrepContainer.h"
#include "PartKernel/interfaces/QORIMfCCP.h"
#include "PartKernel/interfaces/QORIMfContextualPart.h"
#include "PartKernel/interfaces/QORIMfExtremity.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIMfGeom.h"
#include "PartKernel/interfaces/QORIMfGeometryAccess.h"
#include "PartKernel/interfaces/QORIMfHiddenGeomElt.h"
#include "PartKernel/interfaces/QORIMfImport.h"
#include "PartKernel/interfaces/QORIMfInput.h"
#include "PartKernel/interfaces/QORIMfInternalImportFactory.h"
#include "PartKernel/interfaces/QORIMfIntersectionBRep.h"
#include "PartKernel/interfaces/QORIMfLine.h"
#include "PartKernel/interfaces/QORIMfMonoDimResult.h"
#include "PartKernel/interfaces/QORIMfPartExtReferences.h"
#include "PartKernel/interfaces/QORIMfPlanarSubElement.h"
#include "PartKernel/interfaces/QORIMfPlane.h"
#include "PartKernel/interfaces/QORIMfPoint.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"
#include "PartKernel/interfaces/QORIMfProcView.h"
#include "PartKernel/interfaces/QORIMfPropagFactManager.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfPropagationFactory.h"
#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfRestore.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIMfScopeAccess.h"
#include "PartKernel/interfaces/QORIMfShapeAccess.h"
#include "PartKernel/interfaces/QORIMfShapeCCP.h"
#include "PartKernel/interfaces/QORIMfSolidBodyAccess.h"
#include "PartKernel/interfaces/QORIMfSuperBRep.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIMfSynchroFailureReportMng.h"
#include "PartKernel/interfaces/QORIMfTool.h"
#include "PartKernel/interfaces/QORIMfTriDimResult.h"
#include "PartKernel/interfaces/QORIMfWireFvertex.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/interfaces/QORIMfZeroDimResult.h"
#include "PartKernel/interfaces/QORIMoveFamily.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/interfaces/QORIOutsideContext.h"
#include "PartKernel/interfaces/QORIPartition.h"
#include "PartKernel/interfaces/QORIPrtBooleanOperation.h"
#include "PartKernel/interfaces/QORIPrtContCCPManagement.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "PartKernel/interfaces/QORIPrtSolidManagement.h"
#include "PartKernel/interfaces/QORIPrtStartUps.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIREdgeAccess.h"
#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeDependent.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeFeatureProperties.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/interfaces/QORIShapeUpdate.h"
#include "PartKernel/interfaces/QORISlaveGeometry.h"
#include "PartKernel/interfaces/QORISolverAccess.h"
#include "PartKernel/interfaces/QORITTRSFactory.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/interfaces/QORIUsrCstType.h"
#include "PartKernel/interfaces/QORIWireFVertex.h"
#include "PartKernel/interfaces/QORIWireREdge.h"
#include "system/at_load.h"

QOR_AT_LOAD {
  QORIAccessReferenceObject::MetaObject();
  QORIAlgorithmConfiguration::MetaObject();
  QORIAlternateSelection::MetaObject();
  QORIAncestry::MetaObject();
  QORIBRepAccess::MetaObject();
  QORIBRepAccessPriv::MetaObject();
  QORIBloc::MetaObject();
  QORIBlocFactory::MetaObject();
  QORIBorderFVertex::MetaObject();
  QORIBorderREdge::MetaObject();
  QORICharacteristicAxis::MetaObject();
  QORICharacteristicExtremity::MetaObject();
  QORICharacteristicPlanarSubElement::MetaObject();
  QORICst::MetaObject();
  QORICstAnalyse::MetaObject();
  QORICstData::MetaObject();
  QORICstElement::MetaObject();
  QORICstFactory::MetaObject();
  QORIDatumFactory::MetaObject();
  QORIDensity::MetaObject();
  QORIDump::MetaObject();
  QORIExtBloc::MetaObject();
  QORIExtCst::MetaObject();
  QORIFVertex::MetaObject();
  QORIFVertexAccess::MetaObject();
  QORIFeaturize::MetaObject();
  QORIGeometricalElement::MetaObject();
  QORIGiveSolverCst::MetaObject();
  QORIHSXTool::MetaObject();
  QORIIsolate::MetaObject();
  QORILoadForUpdate::MetaObject();
  QORIMMNotifier::MetaObject();
  QORIMechanicalActivity::MetaObject();
  QORIMechanicalCCP::MetaObject();
  QORIMechanicalCutAndPastable::MetaObject();
  QORIMechanicalEvents::MetaObject();
  QORIMechanicalExport::MetaObject();
  QORIMechanicalFeature::MetaObject();
  QORIMechanicalImport::MetaObject();
  QORIMechanicalImportFactory::MetaObject();
  QORIMechanicalMethods::MetaObject();
  QORIMechanicalPartProperties::MetaObject();
  QORIMechanicalProperties::MetaObject();
  QORIMechanicalRoot::MetaObject();
  QORIMechanicalRootFactory::MetaObject();
  QORIMechanicalStartUpsFactory::MetaObject();
  QORIMechanicalTool::MetaObject();
  QORIMechanicalVisu::MetaObject();
  QORIMf3DBehavior::MetaObject();
  QORIMfActivityRestore::MetaObject();
  QORIMfAxis::MetaObject();
  QORIMfBRep::MetaObject();
  QORIMfBRepFactory::MetaObject();
  QORIMfBRepFeature::MetaObject();
  QORIMfBRepPriv::MetaObject();
  QORIMfBRepSubElem::MetaObject();
  QORIMfBiDimResult::MetaObject();
  QORIMfBorderFvertex::MetaObject();
  QORIMfBorderRedge::MetaObject();
  QORIMfBoundingPlane::MetaObject();
  QORIMfBrepContainer::MetaObject();
  QORIMfCCP::MetaObject();
  QORIMfContextualPart::MetaObject();
  QORIMfExtremity::MetaObject();
  QORIMfFedge::MetaObject();
  QORIMfFsur::MetaObject();
  QORIMfFvertex::MetaObject();
  QORIMfGeom::MetaObject();
  QORIMfGeometryAccess::MetaObject();
  QORIMfHiddenGeomElt::MetaObject();
  QORIMfImport::MetaObject();
  QORIMfInput::MetaObject();
  QORIMfInternalImportFactory::MetaObject();
  QORIMfIntersectionBRep::MetaObject();
  QORIMfLine::MetaObject();
  QORIMfMonoDimResult::MetaObject();
  QORIMfPartExtReferences::MetaObject();
  QORIMfPlanarSubElement::MetaObject();
  QORIMfPlane::MetaObject();
  QORIMfPoint::MetaObject();
  QORIMfPointOnEdge::MetaObject();
  QORIMfProcReport::MetaObject();
  QORIMfProcView::MetaObject();
  QORIMfPropagFactManager::MetaObject();
  QORIMfPropagation::MetaObject();
  QORIMfPropagationFactory::MetaObject();
  QORIMfPublicFeature::MetaObject();
  QORIMfRedge::MetaObject();
  QORIMfRestore::MetaObject();
  QORIMfRsur::MetaObject();
  QORIMfScopeAccess::MetaObject();
  QORIMfShapeAccess::MetaObject();
  QORIMfShapeCCP::MetaObject();
  QORIMfSolidBodyAccess::MetaObject();
  QORIMfSuperBRep::MetaObject();
  QORIMfSuperBRepFeature::MetaObject();
  QORIMfSynchroFailureReportMng::MetaObject();
  QORIMfTool::MetaObject();
  QORIMfTriDimResult::MetaObject();
  QORIMfWireFvertex::MetaObject();
  QORIMfWireRedge::MetaObject();
  QORIMfZeroDimResult::MetaObject();
  QORIMoveFamily::MetaObject();
  QORINamingPart::MetaObject();
  QORIOutsideContext::MetaObject();
  QORIPartition::MetaObject();
  QORIPrtBooleanOperation::MetaObject();
  QORIPrtContCCPManagement::MetaObject();
  QORIPrtManagement::MetaObject();
  QORIPrtProceduralView::MetaObject();
  QORIPrtSolidManagement::MetaObject();
  QORIPrtStartUps::MetaObject();
  QORIREdge::MetaObject();
  QORIREdgeAccess::MetaObject();
  QORIRGEFactory::MetaObject();
  QORIRSur::MetaObject();
  QORIShapeDependent::MetaObject();
  QORIShapeFeatureBody::MetaObject();
  QORIShapeFeatureProperties::MetaObject();
  QORIShapeInOutAccess::MetaObject();
  QORIShapeInOutPlugs::MetaObject();
  QORIShapeUpdate::MetaObject();
  QORISlaveGeometry::MetaObject();
  QORISolverAccess::MetaObject();
  QORITTRSFactory::MetaObject();
  QORIUpdateError::MetaObject();
  QORIUsrCstType::MetaObject();
  QORIWireFVertex::MetaObject();
  QORIWireREdge::MetaObject();
};
