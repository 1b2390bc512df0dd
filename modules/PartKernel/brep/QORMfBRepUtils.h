#pragma once
// From features to what bears their results: the feature, its scope, its body.
#include "PartKernel/interfaces/SelectionCodes.h"
#include "system/component.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORISpecObject)
class QORBrpGraph;
class QORBrpObject;
class QORBrpScope;

class QORMfBRepUtils {
 public:
  static QORISpecObject_var GetResultFeature(const QORISpecObject_var& feature);  // of a shape its solid
  static QORBrpScope* GetScope(const QORISpecObject_var& feature);                // of its result feature, or null
  // Of the feature itself, null when it has none; without a graph in that of its part.
  static QORBrpScope* GetFeatureScope(const QORISpecObject_var& feature, QORBrpGraph* graph);
  static QORBody_var GetBodyOfScope(const QORBrpScope* scope);  // exactly one
  static QORBody_var GetElementBody(const QORIGeometricalElement_var& element);

  // The selection that goes with a naming node, of types 0, 3, 4 and 5.
  static QORIBRepAccess_var GetNodeBRepAccess(QORBrpObject* node, QORBrpScope* scope, QORMfBRepAccessElementType type);

  // The father of a B-Rep feature when both stand for the same cells.
  static QORIGeometricalElement_var GetSupportElement(const QORISpecObject_var& brepFeature);
  // The feature that stands for this one's geometry: the master of a slave, the visible owner of a hidden element.
  static QORISpecObject_var GetReferenceFeature(const QORISpecObject_var& feature);
};
