#pragma once
// The vocabulary of the feature catalog "MechMod": types of features and names of their attributes. Documents store
// these texts. The constants exist once PartKernel is loaded; tables that are filled while it loads use literals.
#include "system/text.h"

// clang-format off
// Types; each is the name of its start-up too, except that "HSXTool" has the start-up "Open_body".
#define QOR_FEATURE_TYPES(NAME) \
  NAME(MfMechanicalFeature,   "MechanicalFeature") \
  NAME(MfRoot,                "MechanicalRoot") \
  NAME(MfPart,                "MechanicalPart") \
  NAME(MfTool,                "MechanicalTool") \
  NAME(MfHSXTool,             "HSXTool") \
  NAME(MfOpenFeature,         "OpenFeature") \
  NAME(MfShapeFeature,        "MechanicalShapeFeature") \
  NAME(MfFormFeature,         "MechanicalFormFeature") \
  NAME(MfContextualFeature,   "MechanicalContextualFeature") \
  NAME(MfInternalFeature,     "MechanicalInternalFeature") \
  NAME(MfUserFeature,         "MechanicalUserFeature") \
  NAME(MfFeatureGeom,         "GeometricalData") \
  NAME(MfWireframe,           "WireframeFeature") \
  NAME(MfGeomElt,             "GeometricalElement") \
  NAME(MfGeom2DWF,            "Geometrical2DWireFrame") \
  NAME(MfGeom3D,              "GeometricalElement3D") \
  NAME(MfGeom3DWF,            "Geometrical3DWireFrame") \
  NAME(MfPointGeom,           "Point") \
  NAME(MfPlaneGeom,           "Plane") \
  NAME(MfLineGeom,            "Line") \
  NAME(MfSolidGeom,           "Solid") \
  NAME(MfSkinGeom,            "Skin") \
  NAME(MfImportedBody,        "ImportedBody") \
  NAME(MfBrep,                "GeometricalSubElement") \
  NAME(MfAXIS,                "FeatureAXIS") \
  NAME(MfEXTREMITY,           "FeatureEXTREMITY") \
  NAME(MfPLANARSUBELEMENT,    "FeaturePLANARSUBELEMENT") \
  NAME(MfFSUR,                "FeatureFSUR") \
  NAME(MfRSUR,                "FeatureRSUR") \
  NAME(MfFEDGE,               "FeatureFEDGE") \
  NAME(MfREDGE,               "FeatureREDGE") \
  NAME(MfFVERTEX,             "FeatureFVERTEX") \
  NAME(MfBORDERREDGE,         "FeatureBORDERREDGE") \
  NAME(MfWIREREDGE,           "FeatureWIREREDGE") \
  NAME(MfBORDERFVERTEX,       "FeatureBORDERFVERTEX") \
  NAME(MfWIREFVERTEX,         "FeatureWIREFVERTEX") \
  NAME(MfPOINTONEDGE,         "FeaturePOINTONEDGE") \
  NAME(MfBoundingPlane,       "FeatureBoundingPlane") \
  NAME(MfSuperBRepFeature,    "FeatureSuperBRep") \
  NAME(MfPropagation,         "FeaturePropagation") \
  NAME(MfTangencyPropagation, "FeatureTangencyPropagation") \
  NAME(MfAdjacentPropagation, "FeatureAdjacentPropagation") \
  NAME(MfConstraint,          "Constraint") \
  NAME(MfConstraintASM,       "ConstraintASM") \
  NAME(MfConstraintPRT,       "ConstraintPRT") \
  NAME(MfConstraintDYS,       "ConstraintDYS") \
  NAME(MfCstType,             "ConstraintType") \
  NAME(MfBloc,                "Bloc") \
  NAME(Mfstyle3d,             "style3d") \
  NAME(Mfdimension3d,         "dimension3d") \
  NAME(MficonicDimension3d,   "iconicDimension3d") \
  NAME(MfMFstaticConstraint,  "MFstaticConstraint") \
  NAME(MfMFparameter,         "MFparameter") \
  NAME(MfMFconstraint,        "MFconstraint") \
  NAME(MfMFiconsPlug,         "MFiconsPlug") \
  NAME(MfMFdimension,         "MFdimension") \
  NAME(MfDefaultValuesBag,    "DefaultValuesBag") \
  NAME(MfPartProperties,      "MechanicalPartProperties") \
  NAME(MfInput,               "MfInput")

// Attributes. Update errors, neighbours, the current tool and the list of imports are no attributes of the catalog:
// features gain them when they need them.
#define QOR_FEATURE_ATTRIBUTES(NAME) \
  NAME(MaResultOUT,               "ResultOUT") \
  NAME(MaResultIN,                "ResultIN") \
  NAME(MaSupport,                 "Support") \
  NAME(MaLabel,                   "Label") \
  NAME(MaBRepType,                "BRepType") \
  NAME(MaCurrentResolveScopeInfo, "CurrentResolveScopeInfo") \
  NAME(MaSuperBRep,               "SuperBRep") \
  NAME(MaIntersectionBRepShape1,  "IntersectionBRepShape1") \
  NAME(MaIntersectionBRepShape2,  "IntersectionBRepShape2") \
  NAME(MaAdjacentsLabels,         "AdjacentsLabels") \
  NAME(MaRatio,                   "Ratio") \
  NAME(MaSide,                    "Side") \
  NAME(MaXptOnEdge,               "XptOnEdge") \
  NAME(MaYptOnEdge,               "YptOnEdge") \
  NAME(MaZptOnEdge,               "ZptOnEdge") \
  NAME(MaPropagation,             "Propagation") \
  NAME(MaSecours,                 "Secours") \
  NAME(MaInits,                   "Inits") \
  NAME(MaUpdateError,             "__UpdateError") \
  NAME(MaFormUpdateError,         "__FormUpdateError") \
  NAME(MaNext,                    "FtrNext") \
  NAME(MaPrevious,                "FtrPrevious") \
  NAME(MaFtrList,                 "_FtrList") \
  NAME(MaActivity,                "Activity") \
  NAME(MaReferencePlanes,         "_ReferencePlanes") \
  NAME(MaDensity,                 "Density") \
  NAME(MaVolume,                  "Volume") \
  NAME(MaMass,                    "Mass") \
  NAME(MaWetArea,                 "WetArea") \
  NAME(MaCenterOfGravity,         "CenterOfGravity") \
  NAME(MaInertiaMatrix,           "InertiaMatrix") \
  NAME(MaPrdInput,                "PrdInput") \
  NAME(MaExternalSpecification,   "FromExternalSpecification") \
  NAME(MaPrtAssemblyContext,      "ExternalPartInputs") \
  NAME(MaListOfImports,           "ListOfImports") \
  NAME(MaExternalReferences,      "BodyForExternalReferences") \
  NAME(CurrentFeature,            "CurrentFeature") \
  NAME(CurrentTool,               "CurrentTool") \
  NAME(MainTool,                  "MainTool")

// Attributes of the display of constraints.
#define QOR_DIMENSION_ATTRIBUTES(NAME) \
  NAME(A_vertical_offset,         "vertical_offset") \
  NAME(A_center_offset,           "center_offset") \
  NAME(A_vertical_callout_offset, "vertical_callout_offset") \
  NAME(A_MAvalue,                 "MAvalue") \
  NAME(A_elts,                    "elts") \
  NAME(A_type,                    "type") \
  NAME(A_mode,                    "mode") \
  NAME(A_elt,                     "elt") \
  NAME(A_coords,                  "coords") \
  NAME(A_count,                   "count") \
  NAME(A_MADvalue,                "MADvalue") \
  NAME(A_MADmath,                 "MADmath") \
  NAME(A_MADtype,                 "MADtype") \
  NAME(A_MADflags,                "MADflags") \
  NAME(A_MADmode,                 "MADmode")

#define QOR_NAME(NAME, TEXT) extern const QORUnicodeString NAME;
QOR_FEATURE_TYPES(QOR_NAME)
QOR_FEATURE_ATTRIBUTES(QOR_NAME)
QOR_DIMENSION_ATTRIBUTES(QOR_NAME)
#undef QOR_NAME
// clang-format on
