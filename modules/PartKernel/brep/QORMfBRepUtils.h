#pragma once
// What B-Rep features and selections share: selections made from cells and naming nodes, the feature that supports a
// selection, the scope of a B-Rep feature, the way from features to what bears their results, and their history.
// Lists are appended to.
#include "PartKernel/interfaces/brep_feature_codes.h"
#include "PartKernel/interfaces/selection_codes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QORFace)
QOR_DECLARE(QORGeoFactory)
QOR_DECLARE(QORI2DWFGeometry)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIPrtPart)
QOR_DECLARE(QORIRSur)
QOR_DECLARE(QORISketch)
QOR_DECLARE(QORISpecObject)
class QORBrpGraph;
class QORBrpObject;
class QORBrpScope;
class QORMathPoint;
class QORReportSelect;
class _SEQUENCE_octet;
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;
using QORListPtrQORReportSelect = QORListPtr<QORReportSelect*>;

class QORMfBRepUtils {
 public:
  using Objects = QORListValQORBaseUnknown_var;
  using Features = QORListValQORISpecObject_var;
  using Nodes = QORListPtrQORBrpObject;
  using Selectors = QORListPtrQORReportSelect;

  // --- Selections (cell_selections.cpp) ---
  // Of a cell as an element of that type. An edge or vertex that has no name there gives way to a cell beside it,
  // unless that is not wanted.
  static QORIBRepAccess_var GetBRepAccess(const QORCell_var& cell, QORBrpScope* scope, QORMfBRepAccessElementType type,
                                          int noRetry = 0);
  // Of a naming node, for the types that have one: 0, 3, 4 and 5.
  static QORIBRepAccess_var GetNodeBRepAccess(QORBrpObject* node, QORBrpScope* scope, QORMfBRepAccessElementType type);
  static QORIBRepAccess_var GetNodeBRepAccessWithoutScope(QORBrpObject* node, QORMfBRepAccessElementType type);
  // Takes over the selector, which may be null.
  static QORIBRepAccess_var GetBRepAccessFromNodes(const QORCell_var& cell, QORReportSelect* selector,
                                                   const Nodes& nodes, QORBrpScope* scope,
                                                   QORMfBRepAccessElementType type);
  static QORIBRepAccess_var AsBRepAccess(const QORBaseUnknown_var& object);  // empty when it is null
  // What comes with a face: its axis, its centre or apex, its plane.
  static QORIBRepAccess_var CreateAxisAccess(const QORIRSur_var& face);
  static QORIBRepAccess_var CreateExtremityAccess(const QORIRSur_var& face);
  static QORIBRepAccess_var CreatePlanarSubElementAccess(const QORIRSur_var& face);
  static QORIRSur_var DecodeRSurFromCell(const QORCell_var& cell, const QORIContainer_var& container);
  static void GetAccessIdentifier(const QORIBRepAccess_var& access, _SEQUENCE_octet& identifier, unsigned char& flag);

  // The nodes that name a cell, unless there are some in the list already; answers how many there are then.
  static int ResolveCellNodes(const QORCell_var& cell, QORReportSelect* selector, Nodes& nodes, QORBrpScope* scope);
  // Whether such cells have a node of their own. The others are named by several nodes, and their selections are
  // objects of their own.
  static bool HasNode(QORMfBRepAccessElementType type);
  static QORBrpObject* GetFirstAssociatedNode(const QORBaseUnknown_var& object, QORBrpScope* scope);

  // --- The feature that supports a selection (selection_support.cpp) ---
  static bool IsCompatibleElementType(QORMfBRepType brepType, QORMfBRepAccessElementType elementType);
  static QORMfBRepType GetSelectionKind(QORMfBRepAccessElementType elementType, int relimited);
  static QORISpecObject_var GetSelectingFeature(const QORIBRepAccess_var& access);
  // A preset support counts, then the one that the flags name. Functional kinds take by default the feature that made
  // the cells, relimited ones the result that they were selected on. The answer is a feature or an attribute.
  static QORBaseUnknown_var GetFunctionalSupport(const QORIBRepAccess_var& access, const QORBaseUnknown_var& preset,
                                                 unsigned long flags);
  static QORBaseUnknown_var GetRelimitedSupport(const QORIBRepAccess_var& access, const QORBaseUnknown_var& preset,
                                                unsigned long flags);
  static QORISpecObject_var GetSupportFeature(const QORIBRepAccess_var& access, QORMfBRepType brepType,
                                              const QORBaseUnknown_var& preset, unsigned long flags);
  // What the selected cell is in the body of that support; 10 when it is not there.
  static QORMfBRepAccessElementType GetAccessElementType(const QORIBRepAccess_var& access, QORMfBRepType brepType,
                                                         const QORBaseUnknown_var& preset, unsigned long flags);

  // --- The scope of a B-Rep feature (own_scope.cpp) ---
  // From the cells found in the scope of its support, where the lists may have empty places; the version is that of the
  // feature, the first cell is the one that it answers as.
  static void FillScope(const QORGeoFactory_var& factory, QORBrpScope* newScope, QORMfBRepBuildType bodyMode,
                        int dimension, double version, QORBrpScope* supportScope, const Objects& cells,
                        const Selectors& selectors, const QORRawCollint&, QORCell_var& firstCell);
  // The cells of a dimension that it has; it may also hold their borders. Answers how many there are.
  static int ListScopeCells(const QORBrpScope* scope, int dimension, Objects& cells);
  // For each cell 1 or -1 when it is an edge that runs with or against the border of its first face, else 0.
  static void ComputeEdgeOrientations(QORBrpScope* scope, const Objects& cells, const Selectors& selectors,
                                      QORRawCollint& orientations);
  static QORBrpObject* CreateScopeNode(QORBrpScope* scope, const Objects& objects);
  static QORBrpObject* CreateChildScopeNode(const Objects& objects, QORBrpScope* scope, const Nodes& fathers);

  // --- From features to scopes, bodies and faces (QORMfBRepUtils.cpp) ---
  static QORISpecObject_var GetResultFeature(const QORISpecObject_var& feature);  // of a shape its solid
  static QORBrpScope* GetScope(const QORISpecObject_var& feature);                // of its result feature, or null
  // Of the feature itself, null when it has none; without a graph in that of its part.
  static QORBrpScope* GetFeatureScope(const QORISpecObject_var& feature, QORBrpGraph* graph);
  static QORBody_var GetBodyOfScope(const QORBrpScope* scope);  // exactly one
  static QORBody_var GetElementBody(const QORIGeometricalElement_var& element);
  static QORIPrtPart_var GetPartOfScope(const QORBrpScope* scope);
  static QORBrpScope* FindScopeOfBody(const QORISpecObject_var& feature, const QORBody_var& body);
  // 0 no scope, 1 a scope of its own, 2 that of the feature it hides behind, 3 none because nothing uses it
  static int IsElemWithScope(const QORISpecObject_var& feature);

  // The father of a B-Rep feature when both stand for the same cells.
  static QORIGeometricalElement_var GetSupportElement(const QORISpecObject_var& brepFeature);
  // The feature that stands for this one's geometry: the master of a slave, the visible owner of a hidden element.
  static QORISpecObject_var GetReferenceFeature(const QORISpecObject_var& feature);

  static QORFace_var GetFaceOfFeature(const QORISpecObject_var& feature);
  static QORFace_var GetFaceInScope(const QORISpecObject_var& feature, QORBrpScope* scope);
  static QORFace_var GetFaceInElement(const QORISpecObject_var& feature, const QORIGeometricalElement_var& element);
  // Asks the body or, without one, that of the feature's support. 1: the normal points out of the material, -1 into it.
  static int GetSurfaceOrientation(const QORISpecObject_var& feature, const QORBody_var& body);
  static QORMathPoint GetSurfaceCenter(const QORISpecObject_var& feature, const QORBody_var& body);

  // --- Sketches and the shapes on them (sketch_elements.cpp) ---
  static void ListSketchElementsOfLabel(const QORIMfBRep_var& brep, Features& elements);
  static QORI2DWFGeometry_var GetSketchSubElement(const QORISketch_var& sketch, QORBrpObject* node);
  static QORISketch_var GetSketchOfGeometry(const QORI2DWFGeometry_var& geometry);  // empty for construction elements
  static QORISpecObject_var GetProfileFeature(const QORISpecObject_var& feature);   // the shape on a sketch, or empty

  // --- History (History.cpp) ---
  static void ListLastFeaturesOfFaces(const QORIRSur_var& face1, const QORIRSur_var& face2, Features& features);
  static void ListNextShapes(const QORISpecObject_var& feature, Features& shapes);
  // Which feature made the edge or vertex where faces of these features meet.
  static QORISpecObject_var GetInitialFeatureOfFedge(const QORISpecObject_var& feature1,
                                                     const QORISpecObject_var& feature2);
  static QORISpecObject_var GetInitialFeatureOfFvertex(const Features& features);
  // The feature that stands for this one in a body, that body, the operation that consumes it, and the body of that.
  static void GetToolContext(const QORISpecObject_var& feature, QORISpecObject_var& shape, QORISpecObject_var& tool,
                             QORISpecObject_var& usingShape, QORISpecObject_var& usingTool);
  // Above 0 when the first one is earlier, below when it is later, 0 when they cannot be compared.
  static int CompareFeatures(const QORISpecObject_var& feature1, const QORISpecObject_var& feature2);
  static int SortFeatures(const Features& features, Features& sorted);  // earliest first, each once
  // Its position in the list, 0 when that cannot be told.
  static int GetEarliestFeature(const Features& features, QORISpecObject_var& earliest);
};
