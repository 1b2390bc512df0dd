#pragma once
// Selections by name: making selectors and naming references, reading them, and finding again what they stand for.
// Everything new that is returned (selectors, references, label features) belongs to the caller; selectors are deleted,
// references released. Lists are appended to and never emptied.
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "PartKernel/interfaces/selection_codes.h"
#include "naming/QORNamingReference.h"
#include "naming/QORReportSelect.h"

QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfRsur)
QOR_DECLARE(QORIRSur)

class QORMfBRepResolve {
 public:
  using Objects = QORListValQORBaseUnknown_var;
  using Features = QORListValQORISpecObject_var;
  using Nodes = QORListPtrQORBrpObject;
  using Scopes = QORListPtrQORBrpScope;

  // --- Selectors (selectors.cpp) ---
  static QORReportSelect* GetSelector(QORBrpScope* scope, const QORCell_var& cell, QORMfBRepType type,
                                      const Nodes& as = {});
  static QORReportSelect* GetSelector(const QORUnicodeString& label);
  static QORReportSelect* GetSelector(const QORISpecObject_var& labelFeature);
  static QORReportSelect* GetSelector(QORNamingReference* reference, const QORINamingContext_var& context);
  static QORReportSelect* GetSelector(QORReportSelect* selector);  // a copy
  static QORUnicodeString GetExtendedLabel(QORReportSelect* selector);
  // A new feature that stores the label, in the container given or where the old one is.
  static QORISpecObject_var GetSpecLabel(QORReportSelect* selector, const QORIContainer_var& container);
  static QORISpecObject_var GetSpecLabel(const QORISpecObject_var& labelFeature);
  static QORISpecObject_var GetSpecLabel(QORNamingReference* reference, const QORINamingContext_var& context);

  static QORMfBRepAccessElementType GetBRepAccessElementType(const QORCell_var& cell, QORReportSelect* selector);
  static QORMfBRepAccessElementType GetBRepAccessElementType(QORBrpObject* node, QORReportSelect* selector);
  static QORMfBRepAccessElementType GetBRepAccessElementType(QORReportSelect* selector, QORBrpScope* scope);
  static QORMfBRepAccessElementType GetBRepAccessElementType(QORBrpObject* node, QORBrpScope* scope);
  static QORMfBRepType GetBRepType(const QORCell_var& cell, QORReportSelect* selector);
  static QORMfBRepType GetBRepType(QORBrpObject* node, QORReportSelect* selector);
  static QORMfBRepType GetBRepType(QORReportSelect* selector, QORBrpScope* scope);
  static int GetCellDimension(QORBrpObject* node);
  static QORMfNodeReportType GetReportType(QORBrpObject* node);
  static int IsImpactedBy(QORReportSelect* selector, const QORISpecObject_var& feature);
  static void GetNecessaryFeatures(QORReportSelect* selector, const QORINamingContext_var& context, Features& features);

  // --- Writing naming references (naming_references.cpp) ---
  static QORNamingReference* GetNamingReference(QORReportSelect* selector, const QORINamingContext_var& context);
  static QORNamingReference* GetNamingReference(const QORUnicodeString& label, const QORINamingContext_var& context);
  // Arguments go into the new reference.
  static QORNamingReference* GetBRepNamingReference(QORNamingReference* element, const QORINamingContext_var& context,
                                                    const QORUnicodeString& kind, QORMfBRepBuildType buildType,
                                                    QORMfBRepBuildError buildError, unsigned long superBRepType,
                                                    QORMfBRepSupportType support);
  // The support itself when the extension names no sub-element. The text ends the keyword of a point on an edge.
  static QORNamingReference* GetBRepSubElemNamingReference(QORNamingReference* support,
                                                           const QORUnicodeString& extension,
                                                           const QORUnicodeString& text = {});
  static QORNamingReference* GetBRepAccessNamingReference(QORNamingReference* element, QORMfBRepAccessElementType type,
                                                          const QORIGeometricalElement_var& scopeAccess);
  static QORNamingReference* GetBRepAccessSubElemNamingReference(QORNamingReference* support,
                                                                 const QORUnicodeString& extension);
  static QORNamingReference* GetSpecNamingReference(const QORISpecObject_var& feature);
  static QORNamingReference* GetIntersectionNamingReference(QORNamingReference* initial, QORNamingReference* shape1,
                                                            QORNamingReference* shape2,
                                                            const QORINamingContext_var& context);
  static QORNamingReference* GetIntersectionNamingReference(QORNamingReference* initial,
                                                            const QORISpecObject_var& shape1,
                                                            const QORISpecObject_var& shape2,
                                                            const QORINamingContext_var& context);
  static QORNamingReference* GetPropagationNamingReference(const QORUnicodeString& kind);
  static QORNamingReference* GetSuperBRepFeatureNamingReference(QORNamingReference* initial,
                                                                QORNamingReference* propagation,
                                                                QORNamingReference* inits, QORNamingReference* secours);
  static QORNamingReference* GetSuperBRepInitsNamingReference(QORListPtrQORNamingReference& inits);
  static QORNamingReference* GetSuperBRepSecoursNamingReference(QORListPtrQORNamingReference& secours);
  static QORNamingReference* GetSuperBRepSecoursNamingReference(unsigned long superBRepType);
  static QORNamingReference* GetNoneNamingReference();

  // --- Reading naming references ---
  // References that they hand back stay part of the tree given. 0: cannot be decoded; 1: complete; 2: an older or
  // shorter form.
  static int DecodeMfNamingReference(QORNamingReference* reference, QORNamingReference*& element,
                                     QORUnicodeString& kind, int& isSubElement, QORUnicodeString& extension,
                                     QORMfBRepBuildType& buildType, QORMfBRepBuildError& buildError,
                                     unsigned long& superBRepType, QORMfBRepSupportType& support);
  static int DecodeMfNamingReference(QORNamingReference* reference, QORNamingReference*& element,
                                     QORUnicodeString& kind, int& isSubElement, QORUnicodeString& extension,
                                     QORNamingReference*& scopeAccess);
  static int DecodeInterBRepNamingReference(QORNamingReference* reference, const QORINamingContext_var& context,
                                            QORNamingReference*& initial, QORISpecObject_var& shape1,
                                            QORISpecObject_var& shape2);
  static int DecodePropagationNamingReference(QORNamingReference* reference, QORUnicodeString& kind);
  static int DecodeSuperBRepNamingReference(QORNamingReference* reference, QORNamingReference*& initial,
                                            QORNamingReference*& propagation, QORNamingReference*& inits,
                                            QORNamingReference*& secours);
  static int DecodeSuperBRepInitsNamingReference(QORNamingReference* reference, const QORINamingContext_var& context,
                                                 Features& labelFeatures);
  static int DecodeSuperBRepSecoursNamingReference(QORNamingReference* reference, const QORINamingContext_var& context,
                                                   Features& labelFeatures, unsigned long& superBRepType);
  // An unknown word answers 0 and changes nothing.
  static int DecodeBuildTypeNamingReference(QORNamingReference* word, QORMfBRepBuildType& buildType);
  static int DecodeBuildErrorNamingReference(QORNamingReference* word, QORMfBRepBuildError& buildError);
  static int DecodeSuperBRepTypeNamingReference(QORNamingReference* word, unsigned long& superBRepType);
  static int DecodeBRepSupportTypeNamingReference(QORNamingReference* word, QORMfBRepSupportType& support);
  static double GetRatioFromNamingReference(QORNamingReference* pointOnEdge);
  static QORISpecObject_var FindFeature(QORNamingReference* word, const QORINamingContext_var& context);
  static void GetBRepStrTypeJWR2(QORReportSelect* selector, QORBrpScope* scope, QORUnicodeString& kind);

  // --- Where the nodes of two shapes meet ---
  static void ResolveGNIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                    QORBrpScope* scope, Nodes& nodes1, Nodes& nodes2);
  static int GetCellsIntersection(QORBrpObject* node1, QORBrpObject* node2, Objects& cells);
  static int GetCellsIntersection(Nodes& nodes1, Nodes& nodes2, Objects& cells);
  static int GetBRepsIntersection(QORBrpObject* node1, QORBrpObject* node2, QORBrpScope* scope, Objects& accesses);
  static int GetBRepsIntersection(Nodes& nodes1, Nodes& nodes2, QORBrpScope* scope, Objects& accesses);
  static int GetNodesIntersection(QORBrpObject* node1, QORBrpObject* node2, QORBrpScope* scope, int selection,
                                  Objects& accesses);
  static int GetNodesIntersection(Nodes& nodes1, Nodes& nodes2, QORBrpScope* scope, int selection, Objects& accesses);

  // --- Initial and last features of a selection ---
  static QORISpecObject_var GetInitialFeature(QORReportSelect* selector, const QORINamingContext_var& context);
  static QORISpecObject_var GetInitialFeature(QORReportSelect* selector, QORBrpScope* scope, QORMfNodeReportType type);
  static QORISpecObject_var GetInitialFeature(const QORIBRepAccess_var& face1, const QORIBRepAccess_var& face2,
                                              QORReportSelect* selector, QORMfNodeReportType type);
  static QORISpecObject_var GetInitialFeature(Objects& faces, QORReportSelect* selector, QORMfNodeReportType type);
  static int ValideInitialFeature(QORReportSelect* selector, Nodes& nodes, const QORISpecObject_var& candidate,
                                  Features& ancestors, QORRawCollint& counts);
  static int IsInSpecsList(int node, const QORISpecObject_var& candidate, Features& ancestors, QORRawCollint& counts);
  static QORISpecObject_var GetLastFeature(const QORIBRepAccess_var& face1, const QORIBRepAccess_var& face2);
  static QORISpecObject_var GetLastFeature(Objects& faces);
  static QORBrpScope* GetCreatingScope(Nodes& nodes);

  // --- Common scopes and masters of faces ---
  static QORBrpScope* SearchScopeAncestor(const QORIBRepAccess_var& face1, const QORIBRepAccess_var& face2);
  static QORBrpScope* SearchScopeAncestor(Objects& faces);
  static void SearchScopesAncestor(const QORIBRepAccess_var& face1, const QORIBRepAccess_var& face2, Scopes& scopes);
  static void GetCreatingScopes(Objects& faces, Scopes& scopes);
  static void SearchRSurPosition(Scopes& scopes, Objects& faces, int& scope, int& face);
  static void SearchRSursPosition(Scopes& scopes, Objects& faces, QORRawCollint& scopePositions,
                                  QORRawCollint& facePositions);
  static int GetInitialMasterFeatures(QORReportSelect* selector, Objects& faces, Features& masters, Nodes& nodes);
  static int GetMovable(QORReportSelect* selector, Objects& faces, Objects& movables);

  // --- What a selector stands for in a scope ---
  static void ResolveBRep(QORReportSelect* selector, QORBrpScope* scope, Objects& accesses);
  // selection: 0 all nodes, -1 each one once, else the side of the edge or the face around the vertex
  static void ResolveBrpObject(QORReportSelect* selector, QORBrpScope* scope, int selection, Nodes& nodes);
  static void ResolveBrpObject(QORReportSelect* selector, QORBrpScope* scope, Nodes& nodes);
  static void ResolveUniqueBrpObject(QORReportSelect* selector, QORBrpScope* scope, Nodes& nodes);
  static void ResolveNodes(QORReportSelect* selector, QORBrpScope* scope, int selection, Objects& accesses);
  static void ResolveNodes(QORReportSelect* selector, QORBrpScope* scope, Objects& accesses);
  static void Resolve(QORReportSelect* selector, QORBrpScope* scope, Objects& cells);
  static void Resolve(QORReportSelect* selector, QORBrpScope* scope, Objects& cells, Nodes& nodes, QORRawCollint& cards,
                      QORRawCollint& orientations);
  static int IsSolvable(QORReportSelect* selector, QORBrpScope* scope);
  static int GetCard(QORReportSelect* selector, QORBrpScope* scope);
  static void ResolveIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                  QORBrpScope* scope, Objects& cells);
  static void ResolveNodesIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                       QORBrpScope* scope, int selection, Objects& accesses);
  static void ResolveNodesIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                       QORBrpScope* scope, Objects& accesses);
  static void ResolveBRepIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                      QORBrpScope* scope, Objects& accesses);
  static int IsSolvableIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2,
                                    QORBrpScope* scope);

  // --- The same from features, keywords, labels and stored references ---
  static void ResolveBRep(QORReportSelect* selector, const QORISpecObject_var& feature, QORBrpScope* scope,
                          Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORUnicodeString& keyword, QORBrpScope* scope,
                          Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                          const QORISpecObject_var& element, QORBrpScope* scope, Objects& accesses,
                          QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                          const QORISpecObject_var& element1, const QORISpecObject_var& element2, QORBrpScope* scope,
                          Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature1, const QORUnicodeString& keyword1,
                          const QORISpecObject_var& element1, const QORISpecObject_var& feature2,
                          const QORUnicodeString& keyword2, const QORISpecObject_var& element2, QORBrpScope* scope,
                          Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const Features& features, const QORListValQORUnicodeString& keywords,
                          const Features& elements, QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORIMfBRep_var& brep, QORBrpScope* scope,
                          Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORIBRepAccess_var& access, QORBrpScope* scope,
                          Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORIMfBRep_var& brep, QORUnicodeString& keyword,
                          QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORIBRepAccess_var& access,
                          QORUnicodeString& keyword, QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORIMfRsur_var& face1, const QORIMfRsur_var& face2,
                          QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type);
  static void ResolveBRep(const QORISpecObject_var& feature, const QORIRSur_var& face1, const QORIRSur_var& face2,
                          QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type);
  // The edges (dimension 1) or vertices (0) that all supports share.
  static void ResolveBRep(Objects& supports, QORBrpScope* scope, int dimension, Objects& accesses);
  static void ResolveBRep(QORNamingReference* reference, const QORINamingContext_var& context, Objects& accesses);
  static void ResolveBRep(QORNamingReference* reference, const QORINamingContext_var& context, QORBrpScope* scope,
                          Objects& accesses);
  static void ResolveMechanicalExtendedLabel(const QORUnicodeString& label, QORBrpScope* scope, Objects& accesses);

  // --- Edges and vertices: orientation, connexity, sharpness, faces around ---
  static void ResolveEdgeOrientations(QORReportSelect* selector, QORBrpScope* scope, Objects& cells,
                                      QORRawCollint& orientations);
  static QORMfConnexityType GetConnexity(QORReportSelect* selector, QORBrpScope* scope);
  static QORMfSharpnessType IsSharp(QORReportSelect* selector, QORBrpScope* scope);
  static void GetFacesToEdge(QORReportSelect* selector, QORBrpScope* scope, int side, Objects& faces);
  static void GetFacesToEdge(QORReportSelect* selector, QORBrpScope* scope, Objects& faces, QORRawCollint& cards);
  static void GetFacesToVertex(QORReportSelect* selector, QORBrpScope* scope, int group, Objects& faces);
  static void GetFacesToVertex(QORReportSelect* selector, QORBrpScope* scope, Objects& faces, QORRawCollint& cards);

  // --- Ancestry of nodes, and scopes that hold them ---
  static int IsDescendantOf(QORBrpObject* node, QORBrpObject* ancestor, QORMfNodeReportType mode);
  static int ValidNode(QORReportSelect* selector, int& merges, QORBrpObject* node, QORBrpObject*& valid,
                       QORBrpObject*& next);
  static bool IsAncestor(QORReportSelect* selector, QORBrpObject* node, QORBrpScope* scope);
  static int GetAllAncestors(QORReportSelect* selector, QORBrpObject* node, Nodes& ancestors);
  static bool ScopeWithSameNodes(QORBrpScope* scope1, QORBrpScope* scope2);
  static int IsInScope(QORBrpObject* node, QORBrpScope* scope);
};
