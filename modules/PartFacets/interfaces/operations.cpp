// What scripts can call on the objects of a part: the operations of the interfaces beside this file.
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
#include "knowledge/ZALVODimension.h"
#include "knowledge/ZALVOParameters.h"
#include "knowledge/ZALVORelations.h"
#include "scripting/ZALVOGeometricElement.h"
#include "scripting/ZALVOReference.h"
#include "scripting/dispatch.h"

QOR_OPERATIONS(ZALVOPartDocument, &I::get_Part)
QOR_OPERATIONS(ZALVOPart, &I::get_MainBody, &I::put_MainBody, &I::get_InWorkObject, &I::put_InWorkObject,
               &I::get_Bodies, &I::get_HybridBodies, &I::get_ShapeFactory, &I::get_HybridShapeFactory,
               &I::get_FoldplateFactory, &I::get_FoldplateParameters, &I::get_GeometricElements, &I::get_Constraints,
               &I::get_Relations, &I::get_Parameters, &I::get_AnnotationSets, &I::get_UserSurfaces, &I::get_AxisSystems,
               &I::get_OriginElements, &I::get_Density, &I::CreateReferenceFromName, &I::CreateReferenceFromGeometry,
               &I::CreateReferenceFromObject, &I::FindObjectByName, &I::Update, &I::UpdateObject, &I::IsUpToDate,
               &I::Inactivate, &I::Activate, &I::IsInactive, &I::CreateReferenceFromBRepName, &I::GetCustomerFactory)
QOR_OPERATIONS(ZALVOOriginElements, &I::get_PlaneXY, &I::get_PlaneYZ, &I::get_PlaneZX)
QOR_OPERATIONS(ZALVOFactory)
QOR_OPERATIONS(ZALVOShapeFactory)
QOR_OPERATIONS(ZALVOHybridShapeFactory)
QOR_OPERATIONS(ZALVOBodies, &I::Add, &I::Item)
QOR_OPERATIONS(ZALVOBody, &I::get_Shapes, &I::get_Sketches, &I::get_HybridBodies)
QOR_OPERATIONS(ZALVOShapes, &I::Item)
QOR_OPERATIONS(ZALVOShape)
QOR_OPERATIONS(ZALVOConstRadEdgeFillet)
QOR_OPERATIONS(ZALVOVarRadEdgeFillet)
QOR_OPERATIONS(ZALVOSolidShape)
QOR_OPERATIONS(ZALVOSketches)
QOR_OPERATIONS(ZALVOHybridBodies, &I::Add, &I::Item)
QOR_OPERATIONS(ZALVOHybridBody, &I::get_GeometricElements, &I::get_HybridShapes, &I::get_Bodies, &I::get_HybridBodies,
               &I::get_HybridSketches, &I::Append)
QOR_OPERATIONS(ZALVOHybridShapes, &I::Item)
QOR_OPERATIONS(ZALVOHybridShape)
QOR_OPERATIONS(ZALVOGeometricElements, &I::Item)
QOR_OPERATIONS(ZALVOConstraints, &I::get_BrokenConstraintsCount, &I::get_UnUpdatedConstraintsCount, &I::AddMonoEltCst,
               &I::AddBiEltCst, &I::AddTriEltCst, &I::Item, &I::Remove)
QOR_OPERATIONS(ZALVOConstraint, &I::get_Type, &I::get_Dimension, &I::get_Mode, &I::put_Mode, &I::get_Side, &I::put_Side,
               &I::get_Orientation, &I::put_Orientation, &I::get_DistanceConfig, &I::put_DistanceConfig,
               &I::get_DistanceDirection, &I::put_DistanceDirection, &I::get_AngleSector, &I::put_AngleSector,
               &I::get_ReferenceAxis, &I::put_ReferenceAxis, &I::get_ReferenceType, &I::put_ReferenceType,
               &I::get_Status, &I::GetConstraintVisuLocation, &I::SetConstraintVisuLocation, &I::GetConstraintElement,
               &I::SetConstraintElement, &I::Deactivate, &I::Activate, &I::IsInactive)
QOR_OPERATIONS(ZALVOFixTogethers, &I::Add)
QOR_OPERATIONS(ZALVOFixTogether)
QOR_OPERATIONS(ZALVOAxisSystems, &I::Add, &I::Item)
QOR_OPERATIONS(ZALVOAxisSystem, &I::get_IsCurrent, &I::put_IsCurrent, &I::get_OriginType, &I::put_OriginType,
               &I::get_OriginPoint, &I::put_OriginPoint, &I::get_XAxisType, &I::put_XAxisType, &I::get_YAxisType,
               &I::put_YAxisType, &I::get_ZAxisType, &I::put_ZAxisType, &I::get_XAxisDirection, &I::put_XAxisDirection,
               &I::get_YAxisDirection, &I::put_YAxisDirection, &I::get_ZAxisDirection, &I::put_ZAxisDirection,
               &I::GetOrigin, &I::PutOrigin, &I::GetVectors, &I::PutVectors, &I::GetXAxis, &I::PutXAxis, &I::GetYAxis,
               &I::PutYAxis, &I::GetZAxis, &I::PutZAxis)
