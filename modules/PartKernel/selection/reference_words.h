#pragma once
// Words that stored naming references are made of. They stand in documents: never change one.
#include "system/text.h"

// Kinds of B-Rep features.
inline const QORUnicodeString strMfFsur = "FSur", strMfRsur = "RSur", strMfFedge = "FEdge", strMfRedge = "REdge",
                              strMfBorderRedge = "BorderREdge", strMfWireRedge = "WireREdge", strMfFvertex = "FVertex",
                              strMfBorderFvertex = "BorderFVertex", strMfWireFvertex = "WireFVertex";
// What a B-Rep feature takes from a face or an edge, and selections made of several others.
inline const QORUnicodeString strMfAxis = "Axis", strMfExtremity = "Extremity",
                              strMfPlanarSubElement = "PlanarSubElement", strMfPointOnEdge = "PointOnEdge",
                              strMfSuperBRep = "SuperBRep", strMfIntersectionBRep = "IntersectionBRep";

// Kinds of selections.
inline const QORUnicodeString strSelRSur = "Selection_RSur", strSelREdge = "Selection_REdge",
                              strSelBorderREdge = "Selection_BorderREdge", strSelWireREdge = "Selection_WireREdge",
                              strSelFVertex = "Selection_FVertex", strSelBorderFVertex = "Selection_BorderFVertex",
                              strSelWireFVertex = "Selection_WireFVertex", strSelAxis = "Axis",
                              strSelExtremity = "Extremity", strSelPlanarSubElement = "PlanarSubElement";

// How a B-Rep feature is built, and which feature carries it.
inline const QORUnicodeString strMfBRepWithTemporaryBody = "WithTemporaryBody",
                              strMfBRepWithPermanentBody = "WithPermanentBody", strMfBRepWithoutBody = "WithoutBody",
                              strMfBRepWithBuildError = "WithBuildError",
                              strMfBRepWithoutBuildError = "WithoutBuildError",
                              strWithInitialFeatureSupport = "WithInitialFeatureSupport",
                              strWithLastFeatureSupport = "WithLastFeatureSupport",
                              strWithSelectingFeatureSupport = "WithSelectingFeatureSupport",
                              strWithDefaultFeatureSupport = "WithDefaultFeatureSupport",
                              strWithoutFeatureSupport = "WithoutFeatureSupport";

// Parts of a selection of several cells.
inline const QORUnicodeString strMfSuperBRepInits = "Inits", strMfSuperBRepSecours = "Secours",
                              strMfSuperBRepWithAutomaticSecours = "Automatic", strMfSuperBRepNone = "None",
                              strMfSuperBRepWithMonoBody = "WithMonoBody",
                              strMfSuperBRepWithMultiBody = "WithMultiBody";

// How a selection spreads to neighbouring cells.
inline const QORUnicodeString strMfPropagationFactory = "MfPropagationFactory", strMfPropagation = "MfPropagation",
                              strMfNonePropagation = "MfPropagationNone",
                              strMfTangencyPropagation = "MfTangencyPropagation",
                              strMfAdjacentPropagation = "MfAdjacentPropagation";

// The letter before a label: what is meant of the face, edge or vertex that the label names.
inline const QORUnicodeString MfLabelBRepExtension = "B", MfLabelAxisExtension = "A", MfLabelExtremityExtension = "X",
                              MfLabelPlanarSubElementExtension = "T", MfLabelPointOnEdgeExtension = "P",
                              MfLabelIntersectionBRepExtension = "I", MfLabelSuperBRepExtension = "S";
