#pragma once
// Labels of faces, edges and vertices, made from the features that make them: the same labels as an update records.
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/selection/reference_words.h"
#include "system/lists.h"
#include "system/sets.h"

QOR_DECLARE(QORINamingContext)
class QORBrpObject;

QORUnicodeString QORMfGetKey(QORISpecObject_var feature, QORBrpObject* node);  // keyword of the face that it names

// --- Labels of faces ---
// An empty father is left out, except where a face always has fathers. The features are asked for their numbers, so
// they need not be the ones that people see: a dress-up names its faces after its result.

// The face or edge that a line of a sketch stands for: the element itself with an empty name, else the element of that
// name in the sketches of a shape.
void QORBuildSketchEtiquette(const QORBaseUnknown_var& feature, QORUnicodeString elementName, QORUnicodeString& label);
void QORBuildPrismEtiquette(const QORBaseUnknown_var& feature, const QORUnicodeString& keyword,
                            const QORUnicodeString& father, QORUnicodeString& label);
void QORBuildPrismEtiquette(const QORBaseUnknown_var& feature, long face, const QORUnicodeString& father,
                            QORUnicodeString& label);
void QORBuildSweepEtiquette(const QORBaseUnknown_var& feature, long face, const QORUnicodeString& father1,
                            const QORUnicodeString& father2, QORUnicodeString& label);
void QORBuildShellEtiquette(const QORBaseUnknown_var& feature, long face, const QORUnicodeString& father,
                            QORUnicodeString& label);
void QORBuildFilletEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& face1,
                             const QORUnicodeString& face2, QORUnicodeString& label);
void QORBuildChamferEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& face1,
                              const QORUnicodeString& face2, QORUnicodeString& label);
void QORBuildSplitEtiquette(const QORBaseUnknown_var& feature, const QORUnicodeString& father, QORUnicodeString& label);
void QORBuildTransforDuplicateEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& father,
                                        QORUnicodeString& label);
void QORBuildDatumEtiquette(const QORBaseUnknown_var& datum, QORUnicodeString& label);
void QORBuildDatumSubEltEtiquette(const QORBaseUnknown_var& datum, long subElement, QORUnicodeString& label);
// Their faces keep the labels that they had.
void QORBuildThicknessEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& face,
                                QORUnicodeString& label);
void QORBuildDraftEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& face,
                            QORUnicodeString& label);
void QORBuildTransforReplaceEtiquette(const QORBaseUnknown_var& feature, long, const QORUnicodeString& face,
                                      QORUnicodeString& label);

// --- Labels of edges, vertices and pieces of faces ---
// Limits are labels of faces that touch the piece; an edge has them on both sides or on none.
void QORBuildREdgeEtiquette(const QORUnicodeString& face1, const QORUnicodeString& face2, QORUnicodeString& label);
void QORBuildREdgeEtiquette(const QORUnicodeString& face1, const QORUnicodeString& face2,
                            const QORSetValQORUnicodeString& limits1, const QORSetValQORUnicodeString& limits2,
                            QORUnicodeString& label);
void QORBuildRsurEtiquette(const QORUnicodeString& face, const QORSetValQORUnicodeString& limits,
                           QORUnicodeString& label);
void QORBuildFVertexEtiquette(const QORSetValQORUnicodeString& faces, QORUnicodeString& label);

// --- Reading labels ---
void QORReadREdgeEtiquettes(const QORUnicodeString& edge, QORUnicodeString& face1, QORUnicodeString& face2);
void QORReadFVertexEtiquettes(const QORUnicodeString& vertex, QORSetValQORUnicodeString& faces);  // adds to the set
// The name of a face and those of the sketch elements that it was made from. The number is always 0.
void QORParseEtiquette(const QORUnicodeString& face, long& number, QORSetValQORUnicodeString& names,
                       const QORINamingContext_var& context);
// Takes the letter off a label that a selection gives for itself; 0, or 1 for other letters than B, A, X and T.
int QORMfDecodeMechanicalExtendedLabel(const QORUnicodeString& mechanicalLabel, QORUnicodeString& label,
                                       QORUnicodeString& extension);
QORUnicodeString QORMfConvertLabel(const QORUnicodeString& label);  // always empty

// 1 when both name the same element, whatever the order of faces and fathers.
int QORMfSameRSurEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2);
int QORMfSameFSurEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2);
int QORMfSameREdgeEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2);
int QORMfSameFEdgeEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2);
int QORMfSameFVertexEtiquette(const QORUnicodeString& label1, const QORUnicodeString& label2);

int QORMfIsImpactedBy(const QORUnicodeString& label, const QORISpecObject_var& feature);
QORListValQORISpecObject_var QORMfGetNecessaryFeatures(const QORUnicodeString& label,
                                                       const QORINamingContext_var& context);

// --- From features and keywords to labels ---
// Elements are those of the profile that a face was made from, or datums; they may be missing.
QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature, const QORUnicodeString& keyword);
QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                            const QORISpecObject_var& element);
QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                            const QORISpecObject_var& element1, const QORISpecObject_var& element2);
// The edge between two faces.
QORUnicodeString QORMfCreateGNExtendedLabel(const QORISpecObject_var& feature1, const QORUnicodeString& keyword1,
                                            const QORISpecObject_var& element1, const QORISpecObject_var& feature2,
                                            const QORUnicodeString& keyword2, const QORISpecObject_var& element2);
// A face, an edge or a vertex, as one, two or more faces are given.
QORUnicodeString QORMfCreateGNExtendedLabel(const QORListValQORISpecObject_var& features,
                                            const QORListValQORUnicodeString& keywords,
                                            const QORListValQORISpecObject_var& elements);

// The face that a dress-up, mirror or split makes from the one (or the edge) that the label names; of a shell the
// inside or outside face.
QORUnicodeString QORMfCreateGNExtendedLabelContextual(const QORISpecObject_var& feature, const QORUnicodeString& label);
QORUnicodeString QORMfCreateGNExtendedLabelContextual(const QORISpecObject_var& shell, const QORUnicodeString& father,
                                                      const QORUnicodeString& keyword);
// The face that a fillet or chamfer makes between two faces.
QORUnicodeString QORMfCreateGNExtendedLabelContextualFaceFace(const QORISpecObject_var& feature,
                                                              const QORUnicodeString& face1,
                                                              const QORUnicodeString& face2);
