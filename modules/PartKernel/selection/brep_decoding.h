#pragma once
// From what other modules hold (a cell, a face, a stored reference, a feature with a keyword) to selections.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QORDomain)
QOR_DECLARE(QORFace)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfBRepFeature)
QOR_DECLARE(QORIMfRsur)
QOR_DECLARE(QORINamingContext)
QOR_DECLARE(QORIRSur)
QOR_DECLARE(QORISpecObject)
class QORBrpScope;
class QORNamingReference;

// What an edge or a vertex is taken for. Faces are faces, except that wires have none.
enum QORMfBRepDecodeType : int {
  QORMfBRepDecodeAutomatic,  // what it is in its body
  QORMfBRepDecodeWire,
  QORMfBRepDecodeBorder,
  QORMfBRepDecodePlain
};

// Whether a face or an edge beside the cell will do when the cell itself has no name.
enum QORMfBRepSelectType : int { QORMfBRepSelectFallback, QORMfBRepSelectExact };

// --- One cell: its selection, empty when it cannot be selected ---
// It is looked up in a scope: the one given, that of an element, or that of a body in the naming graph of a container.
QORIBRepAccess_var QORBRepDecode(const QORCell_var& cell, QORBrpScope* scope, QORMfBRepDecodeType decodeType,
                                 QORMfBRepSelectType selectType);
QORIBRepAccess_var QORBRepDecode(const QORCell_var& cell, QORBrpScope* scope);
QORIBRepAccess_var QORBRepDecode(const QORCell_var& cell, const QORIGeometricalElement_var& element,
                                 QORMfBRepDecodeType decodeType, QORMfBRepSelectType selectType);
QORIBRepAccess_var QORBRepDecode(const QORCell_var& cell, const QORIGeometricalElement_var& element);
QORIBRepAccess_var QORBRepDecode(const QORIContainer_var& brepContainer, const QORCell_var& cell,
                                 const QORBody_var& body, QORMfBRepDecodeType decodeType,
                                 QORMfBRepSelectType selectType);
QORIBRepAccess_var QORBRepDecode(const QORIContainer_var& brepContainer, const QORCell_var& cell,
                                 const QORBody_var& body);
QORIBRepAccess_var QORBRepDecode(const QORIContainer_var&, const QORCell_var& cell, QORBrpScope* scope);
QORIBRepAccess_var QORBRepDecode(const QORIContainer_var&, const QORCell_var& cell,
                                 const QORIGeometricalElement_var& element);
// The domain says what is meant: a wire, a border or what lies within a sheet or a volume.
QORIBRepAccess_var QORBRepDecode(const QORCell_var& cell, const QORDomain_var& domain, QORBrpScope* scope,
                                 QORMfBRepSelectType selectType);
QORIBRepAccess_var QORBRepDecode(const QORCell_var& cell, const QORDomain_var& domain,
                                 const QORIGeometricalElement_var& element, QORMfBRepSelectType selectType);
QORIBRepAccess_var QORBRepDecode(const QORIContainer_var& brepContainer, const QORCell_var& cell,
                                 const QORDomain_var& domain, const QORBody_var& body, QORMfBRepSelectType selectType);

// What comes with a face: its axis, its centre or apex, its plane.
QORIBRepAccess_var QORBRepDecodeAxis(const QORCell_var& cell, const QORIGeometricalElement_var& element);
QORIBRepAccess_var QORBRepDecodeAxis(const QORIRSur_var& face);
QORIBRepAccess_var QORBRepDecodeAxis(const QORIContainer_var&, const QORCell_var& cell,
                                     const QORIGeometricalElement_var& element);
QORIBRepAccess_var QORBRepDecodeExtremity(const QORCell_var& cell, const QORIGeometricalElement_var& element);
QORIBRepAccess_var QORBRepDecodeExtremity(const QORIRSur_var& face);
QORIBRepAccess_var QORBRepDecodeExtremity(const QORIContainer_var&, const QORCell_var& cell,
                                          const QORIGeometricalElement_var& element);
QORIBRepAccess_var QORBRepDecodePlanarSubElement(const QORCell_var& cell, const QORIGeometricalElement_var& element);
QORIBRepAccess_var QORBRepDecodePlanarSubElement(const QORIRSur_var& face);
QORIBRepAccess_var QORBRepDecodePlanarSubElement(const QORIContainer_var&, const QORCell_var& cell,
                                                 const QORIGeometricalElement_var& element);

// What people place things on when they pick a round face: its centre or apex, then its axis, as far as it has them. At
// a round edge that is the axis of the face that it runs around.
QORListValQORBaseUnknown_var ListCharacteristics(const QORIBRepAccess_var& picked);

// Plain pointers, with a reference for the caller.
QORIBRepAccess* QORBRepDecode(QORIContainer* container, QORCell* cell);  // only faces
QORIRSur* QORBRepDecode(QORIContainer* container, QORFace* face);
QORIBRepAccess* QORBRepDecodeInScope(QORIContainer*, QORCell* cell, QORBaseUnknown* element);

// --- What a description stands for in a result: a list of selections ---
// The result is that of the geometrical element given, else of the feature itself. Without a result the list is empty.
QORListValQORBaseUnknown_var QORBRepDecode(const QORUnicodeString& mechanicalLabel, QORBrpScope* scope);
QORListValQORBaseUnknown_var QORBRepDecode(QORNamingReference* reference, const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecode(QORNamingReference* reference, const QORINamingContext_var& context);

// Appends the edges (dimension 1) or vertices (0) that the selections share.
void QORBRepDecode(QORListValQORBaseUnknown_var& supports, int dimension, QORListValQORBaseUnknown_var& accesses);
void QORBRepDecode(QORListValQORBaseUnknown_var& supports, const QORIGeometricalElement_var& element, int dimension,
                   QORListValQORBaseUnknown_var& accesses);

// Faces by keyword, and the edge or vertex between them. The profile element is the one a face was made from.
QORListValQORBaseUnknown_var QORBRepDecode(const QORListValQORISpecObject_var& features,
                                           const QORListValQORUnicodeString& keywords,
                                           const QORListValQORISpecObject_var& profileElements,
                                           const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORUnicodeString& keyword);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                           const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                           const QORISpecObject_var& profileElement,
                                           const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORUnicodeString& keyword1,
                                           const QORISpecObject_var& profileElement1, const QORUnicodeString& keyword2,
                                           const QORISpecObject_var& profileElement2);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature1, const QORUnicodeString& keyword1,
                                           const QORISpecObject_var& profileElement1,
                                           const QORISpecObject_var& feature2, const QORUnicodeString& keyword2,
                                           const QORISpecObject_var& profileElement2,
                                           const QORIGeometricalElement_var& element);
// The faces that the shape on a sketch made from an element of it.
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& profileElement);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& profileElement,
                                           const QORIGeometricalElement_var& element);

// The faces that a dress-up, mirror, split or shell made from a selection.
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIMfBRep_var& brep);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIMfBRep_var& brep,
                                           const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIMfBRep_var& brep,
                                           QORUnicodeString& keyword);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIMfBRepFeature_var& brep);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIMfBRepFeature_var& brep,
                                           const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIBRepAccess_var& access);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIBRepAccess_var& access,
                                           const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecode(const QORISpecObject_var& feature, const QORIBRepAccess_var& access,
                                           QORUnicodeString& keyword);
// The face that a fillet or chamfer made between two faces.
QORListValQORBaseUnknown_var QORBRepDecodeContextual(const QORISpecObject_var& feature, const QORIMfRsur_var& face1,
                                                     const QORIMfRsur_var& face2);
QORListValQORBaseUnknown_var QORBRepDecodeContextual(const QORISpecObject_var& feature, const QORIMfRsur_var& face1,
                                                     const QORIMfRsur_var& face2,
                                                     const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecodeContextual(const QORISpecObject_var& feature, const QORIRSur_var& face1,
                                                     const QORIRSur_var& face2);
QORListValQORBaseUnknown_var QORBRepDecodeContextual(const QORISpecObject_var& feature, const QORIRSur_var& face1,
                                                     const QORIRSur_var& face2,
                                                     const QORIGeometricalElement_var& element);
QORListValQORBaseUnknown_var QORBRepDecodeContextual(const QORISpecObject_var& feature,
                                                     const QORIMfBRepFeature_var& face1,
                                                     const QORIMfBRepFeature_var& face2);
QORListValQORBaseUnknown_var QORBRepDecodeContextual(const QORISpecObject_var& feature,
                                                     const QORIMfBRepFeature_var& face1,
                                                     const QORIMfBRepFeature_var& face2,
                                                     const QORIGeometricalElement_var& element);
