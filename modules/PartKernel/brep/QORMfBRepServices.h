#pragma once
// What ties features to the naming graph of their part: the number of a feature is that of its scope.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORINamingContext)
QOR_DECLARE(QORISpecAttrAccess)
QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)
class QORBrpGraph;
class QORBrpScope;
using QORListPtrQORBaseUnknown = QORListPtr<QORBaseUnknown*>;

int QORMfGetDiezele(const QORISpecObject_var& feature);  // its number in its container, 0 when it has none
QORISpecObject_var QORMfFindSpecObject(int number, const QORINamingContext_var& context);  // empty when it is gone
QORISpecObject_var QORMfFindFeature(const QORBrpScope* scope);                             // the owner of the scope
QORBrpGraph* QORMfFindBrpGraph(const QORIContainer_var& brepContainer);  // null when it is another container
int QORMfGetTag(const QORBaseUnknown_var& object);                       // 0 when it is no geometry
QORListValQORBaseUnknown_var QORMfGetGNCells(const QORBody_var& body);   // those that bear names

// The element answers as the last object of its scope. The HSX forms are for open bodies: there, a body with one cell
// of the dimension counts as the geometry of that cell.
int QORMfRestoreDelegatedInterfaces(QORBaseUnknown* element);
int QORMfRestoreDelegatedInterfacesHSX(QORBaseUnknown* element, int dimension);
int QORMfGetDelegatedGeometryHSX(const QORIGeometricalElement_var& element, QORListValQORBaseUnknown_var& geometries,
                                 int dimension);

// Appends the B-Rep features that a feature has an effect on, each once and with one reference for the caller; answers
// the size of the list.
int QORMfBRepAnalyseImpact(QORISpecAttrAccess* feature, QORListPtrQORBaseUnknown& impacted);
void QORMfBRepLabelAnalyseImpact(QORISpecAttrAccess* feature, QORListPtrQORBaseUnknown& impacted);
void QORMfAddImpactBRep(QORListPtrQORBaseUnknown& impacted, const QORListValQORISpecAttribute_var* attributes);
