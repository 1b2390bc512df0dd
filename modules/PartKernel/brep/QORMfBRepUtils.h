#pragma once
// From features to what bears their results (the feature, its scope, its body), from cells to their selections, and the
// order of features in the history of a part.
#include "PartKernel/interfaces/SelectionCodes.h"
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORIRSur)
QOR_DECLARE(QORISpecObject)
class QORBrpGraph;
class QORBrpObject;
class QORBrpScope;
class QORReportSelect;
using QORListPtrQORBrpObject = QORListPtr<QORBrpObject*>;

class QORMfBRepUtils {
 public:
  static QORISpecObject_var GetResultFeature(const QORISpecObject_var& feature);  // of a shape its solid
  static QORBrpScope* GetScope(const QORISpecObject_var& feature);                // of its result feature, or null
  // Of the feature itself, null when it has none; without a graph in that of its part.
  static QORBrpScope* GetFeatureScope(const QORISpecObject_var& feature, QORBrpGraph* graph);
  static QORBody_var GetBodyOfScope(const QORBrpScope* scope);  // exactly one
  static QORBody_var GetElementBody(const QORIGeometricalElement_var& element);

  // The father of a B-Rep feature when both stand for the same cells.
  static QORIGeometricalElement_var GetSupportElement(const QORISpecObject_var& brepFeature);
  // The feature that stands for this one's geometry: the master of a slave, the visible owner of a hidden element.
  static QORISpecObject_var GetReferenceFeature(const QORISpecObject_var& feature);

  // --- Selections (CellSelections.cpp) ---
  // Of a cell; when it cannot be named, of a cell that it bounds, unless that is forbidden. Empty when there is none.
  static QORIBRepAccess_var GetBRepAccess(const QORCell_var& cell, QORBrpScope* scope, QORMfBRepAccessElementType type,
                                          int noRetry);
  // That goes with a naming node, of types 0, 3, 4 and 5.
  static QORIBRepAccess_var GetNodeBRepAccess(QORBrpObject* node, QORBrpScope* scope, QORMfBRepAccessElementType type);
  static QORIBRepAccess_var GetNodeBRepAccessWithoutScope(QORBrpObject* node, QORMfBRepAccessElementType type);
  // Of a cell with the nodes that name it: its own one, or those around it. Takes over the selector, which may be null.
  static QORIBRepAccess_var GetBRepAccessFromNodes(const QORCell_var& cell, QORReportSelect* selector,
                                                   const QORListPtrQORBrpObject& nodes, QORBrpScope* scope,
                                                   QORMfBRepAccessElementType type);
  // What comes with a face.
  static QORIBRepAccess_var CreateAxisAccess(const QORIRSur_var& face);
  static QORIBRepAccess_var CreateExtremityAccess(const QORIRSur_var& face);
  static QORIBRepAccess_var CreatePlanarSubElementAccess(const QORIRSur_var& face);
  static QORBrpObject* GetFirstAssociatedNode(const QORBaseUnknown_var& object, QORBrpScope* scope);
  // Finds the nodes around a cell unless the list has some already; answers its size.
  static int ResolveCellNodes(const QORCell_var& cell, QORReportSelect* selector, QORListPtrQORBrpObject& nodes,
                              QORBrpScope* scope);

  // --- The history of a part (History.cpp) ---
  static void ListNextShapes(const QORISpecObject_var& shape, QORListValQORISpecObject_var& next);
  // The feature that made an edge or a vertex, from those that bear the faces around it.
  static QORISpecObject_var GetInitialFeatureOfFedge(const QORISpecObject_var& feature1,
                                                     const QORISpecObject_var& feature2);
  static QORISpecObject_var GetInitialFeatureOfFvertex(const QORListValQORISpecObject_var& features);
  // Positive when the first comes earlier, 0 when they cannot be compared.
  static int CompareFeatures(const QORISpecObject_var& feature1, const QORISpecObject_var& feature2);
  // Appends each once, the earliest first, and answers how many.
  static int SortFeatures(const QORListValQORISpecObject_var& features, QORListValQORISpecObject_var& sorted);
  // Its position in the list; 0 and an empty feature when the order cannot be told.
  static int GetEarliestFeature(const QORListValQORISpecObject_var& features, QORISpecObject_var& earliest);
};
