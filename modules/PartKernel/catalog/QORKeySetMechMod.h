#pragma once
// Keys of the attributes that the feature catalog "MechMod" declares, one accessor for each type and attribute.
#include "features/QORISpecAttrKey.h"

class QORISpecAttrAccess;

// clang-format off
#define QOR_MECHMOD_KEYS(KEY) \
  KEY(GetKeyMechanicalFeature_FtrList,                     "_FtrList") \
  KEY(GetKeyMechanicalFeaturefixed,                        "fixed") \
  KEY(GetKeyMechanicalFeaturerigid,                        "rigid") \
  KEY(GetKeyMechanicalFeaturebloc_children,                "bloc_children") \
  KEY(GetKeyMechanicalFeatureMMAlias,                      "MMAlias") \
  KEY(GetKeyMechanicalShapeFeatureResultIN,                "ResultIN") \
  KEY(GetKeyMechanicalShapeFeatureResultOUT,               "ResultOUT") \
  KEY(GetKeyMechanicalPartCurrentFeature,                  "CurrentFeature") \
  KEY(GetKeyMechanicalPartMainTool,                        "MainTool") \
  KEY(GetKeyMechanicalPart_ReferencePlanes,                "_ReferencePlanes") \
  KEY(GetKeyMechanicalPart_DefaultValuesObject,            "_DefaultValuesObject") \
  KEY(GetKeyMechanicalPart_PartProperties,                 "_PartProperties") \
  KEY(GetKeyMechanicalPartBodyForExternalReferences,       "BodyForExternalReferences") \
  KEY(GetKeyMechanicalPartExternalPartInputs,              "ExternalPartInputs") \
  KEY(GetKeyMechanicalToolResultOUT,                       "ResultOUT") \
  KEY(GetKeyMechanicalToolVisuOnOff,                       "VisuOnOff") \
  KEY(GetKeyHSXToolVisuOnOff,                              "VisuOnOff") \
  KEY(GetKeyOpenFeatureResultIN,                           "ResultIN") \
  KEY(GetKeyOpenFeatureResultOUT,                          "ResultOUT") \
  KEY(GetKeyMechanicalPartPropertiesResultIN,              "ResultIN") \
  KEY(GetKeyMechanicalPartPropertiesDensity,               "Density") \
  KEY(GetKeyMechanicalPartPropertiesMass,                  "Mass") \
  KEY(GetKeyMechanicalPartPropertiesVolume,                "Volume") \
  KEY(GetKeyMechanicalPartPropertiesWetArea,               "WetArea") \
  KEY(GetKeyMechanicalPartPropertiesCenterOfGravity,       "CenterOfGravity") \
  KEY(GetKeyMechanicalPartPropertiesInertiaMatrix,         "InertiaMatrix") \
  KEY(GetKeyMfInputPrdInput,                               "PrdInput") \
  KEY(GetKeyGeometricalElement3DHideOnOff,                 "HideOnOff") \
  KEY(GetKeyGeometricalElement3DFromExternalSpecification, "FromExternalSpecification") \
  KEY(GetKeyConstraintftype,                               "ftype") \
  KEY(GetKeyConstraintmode,                                "mode") \
  KEY(GetKeyConstraint_FtrList,                            "_FtrList") \
  KEY(GetKeyConstraintvalues,                              "values") \
  KEY(GetKeyConstraintposition,                            "position") \
  KEY(GetKeyConstrainthinge,                               "hinge") \
  KEY(GetKeyConstraintfather,                              "father") \
  KEY(GetKeyConstraintActivity,                            "Activity") \
  KEY(GetKeyConstraintQORCstAttr_Orientation,              "CstAttr_Orientation") \
  KEY(GetKeyConstraintQORCstAttr_Side,                     "CstAttr_Side") \
  KEY(GetKeyConstraintQORCstAttr_Parallelism,              "CstAttr_Parallelism") \
  KEY(GetKeyConstraintQORCstAttr_Reference,                "CstAttr_Reference") \
  KEY(GetKeyConstraintQORCstAttr_RefAxis,                  "CstAttr_RefAxis") \
  KEY(GetKeyConstraintQORCstAttr_Dimension,                "CstAttr_Dimension") \
  KEY(GetKeyConstraintQORCstAttr_DimensionAxis,            "CstAttr_DimensionAxis") \
  KEY(GetKeyConstraintQORCstAttr_Direction,                "CstAttr_Direction") \
  KEY(GetKeyConstraintQORCstAttr_Crv1Param,                "CstAttr_Crv1Param") \
  KEY(GetKeyConstraintQORCstAttr_Crv2Param,                "CstAttr_Crv2Param") \
  KEY(GetKeyConstraintPRTelts,                             "elts") \
  KEY(GetKeyConstraintPRTblocs,                            "blocs") \
  KEY(GetKeydimension3dvertical_offset,                    "vertical_offset") \
  KEY(GetKeydimension3dcenter_offset,                      "center_offset") \
  KEY(GetKeydimension3dvertical_callout_offset,            "vertical_callout_offset") \
  KEY(GetKeyMFparameterMAvalue,                            "MAvalue") \
  KEY(GetKeyMFconstraintMAvalue,                           "MAvalue") \
  KEY(GetKeyMFconstraintelts,                              "elts") \
  KEY(GetKeyMFconstrainttype,                              "type") \
  KEY(GetKeyMFconstraintmode,                              "mode") \
  KEY(GetKeyMFiconsPlugelt,                                "elt") \
  KEY(GetKeyMFiconsPlugcoords,                             "coords") \
  KEY(GetKeyMFiconsPlugcount,                              "count") \
  KEY(GetKeyMFdimensionMADvalue,                           "MADvalue") \
  KEY(GetKeyMFdimensionMADmath,                            "MADmath") \
  KEY(GetKeyMFdimensionMADtype,                            "MADtype") \
  KEY(GetKeyMFdimensionMADflags,                           "MADflags") \
  KEY(GetKeyMFdimensionMADmode,                            "MADmode") \
  KEY(GetKeyBlocbloc_children,                             "bloc_children") \
  KEY(GetKeyBlocActivity,                                  "Activity") \
  KEY(GetKeyGeometricalSubElementSupport,                  "Support") \
  KEY(GetKeyGeometricalSubElementLabel,                    "Label") \
  KEY(GetKeyGeometricalSubElementBRepType,                 "BRepType") \
  KEY(GetKeyGeometricalSubElementCurrentResolveScopeInfo,  "CurrentResolveScopeInfo") \
  KEY(GetKeyGeometricalSubElementSuperBRep,                "SuperBRep") \
  KEY(GetKeyGeometricalSubElementIntersectionBRepShape1,   "IntersectionBRepShape1") \
  KEY(GetKeyGeometricalSubElementIntersectionBRepShape2,   "IntersectionBRepShape2") \
  KEY(GetKeyFeaturePOINTONEDGERatio,                       "Ratio") \
  KEY(GetKeyFeaturePOINTONEDGEXptOnEdge,                   "XptOnEdge") \
  KEY(GetKeyFeaturePOINTONEDGEYptOnEdge,                   "YptOnEdge") \
  KEY(GetKeyFeaturePOINTONEDGEZptOnEdge,                   "ZptOnEdge") \
  KEY(GetKeyMfBoundingPlaneSide,                           "Side") \
  KEY(GetKeyMfSuperBRepFeaturePropagation,                 "Propagation") \
  KEY(GetKeyMfSuperBRepFeatureSecours,                     "Secours") \
  KEY(GetKeyMfSuperBRepFeatureInits,                       "Inits") \
  KEY(GetKeyMfSolidGeomActivity,                           "Activity")

// clang-format on

class QORKeySetMechMod {
 public:
  // The key serves every feature and is never released; null as long as the catalog is not open or lacks the attribute.
  // The access is that of any feature whose container has the catalog; it is needed only until the key is found.
#define QOR_KEY(ACCESSOR, ATTRIBUTE) static QORISpecAttrKey* ACCESSOR(QORISpecAttrAccess* access);
  QOR_MECHMOD_KEYS(QOR_KEY)
#undef QOR_KEY
};
