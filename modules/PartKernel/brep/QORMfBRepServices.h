#pragma once
// What ties features to the naming graph of their part (the number of a feature is that of its scope), and features
// made from cells. The words of stored naming references stand in selection/reference_words.h.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
QOR_DECLARE(QORCell)
QOR_DECLARE(QORFace)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIGeometricalElement)
QOR_DECLARE(QORIMfBRep)
QOR_DECLARE(QORIMfFedge)
QOR_DECLARE(QORIMfFsur)
QOR_DECLARE(QORINamingContext)
QOR_DECLARE(QORIPrtContainer)
QOR_DECLARE(QORISketch)
QOR_DECLARE(QORISpecAttrAccess)
QOR_DECLARE(QORISpecAttribute)
QOR_DECLARE(QORISpecObject)
class QORBrpGraph;
class QORBrpObject;
class QORBrpScope;
class QORMfMechanicalFeature;
class QORProcReport;

namespace qor::naming {
struct Label;
}

using QORListPtrQORBaseUnknown = QORListPtr<QORBaseUnknown*>;

int QORMfGetDiezele(const QORISpecObject_var& feature);  // its number in its container, 0 when it has none
QORISpecObject_var QORMfFindSpecObject(int number, const QORINamingContext_var& context);  // empty when it is gone
QORISpecObject_var QORMfFindFeature(const QORBrpScope* scope);                             // the owner of the scope
QORBrpGraph* QORMfFindBrpGraph(const QORIContainer_var& brepContainer);  // null when it is another container
QORBrpGraph* QORMfGraphOfPart(const QORIContainer_var& features);        // null outside of parts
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

// The element of the sketch that a naming node stands for, and the feature that a selection was made on, or the element
// of it when it is a sketch.
QORISpecObject_var QORMfGetSketchSubElem(const QORBrpObject* node, const QORISketch_var& sketch);
QORISpecObject_var QORMfGetSpecFromBRepConnector(const QORIBRepAccess_var& selection, int withSketchElement);

// The B-Rep feature of a cell: functional, or relimited to the result of an element. Empty when the cell has no name.
QORISpecObject_var QORMfFeaturizeF(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer, const QORIContainer_var& container);
QORISpecObject_var QORMfFeaturizeF(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer);
QORISpecObject_var QORMfFeaturizeR(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer, const QORIContainer_var& selecting);
QORISpecObject_var QORMfFeaturizeR(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer);
// The B-Rep feature stands for what has that name from now on. That follows from what people do to other features.
void QORMfRename(const QORIMfBRep_var& selection, const qor::naming::Label* name);
// Who cuts or rounds an edge goes on where it is only divided, so the B-Rep feature stands for all of that from now on.
void QORMfTakeUndivided(const QORIMfBRep_var& edge);
// What the edge was made by is going to run another way: where it is the end of a round face, it stays that.
void QORMfTakeRoundEnd(const QORIMfBRep_var& edge);
// In the body that the face was last made for; the edge is the one that the faces share.
QORIMfFsur_var QORMfFeaturizeFsur(const QORFace_var& face, const QORIPrtContainer_var& partContainer,
                                  const QORIContainer_var& container);
QORIMfFsur_var QORMfFeaturizeFsur(const QORFace_var& face, const QORIPrtContainer_var& partContainer);
QORIMfFedge_var QORMfFeaturizeFedge(const QORFace_var& face1, const QORFace_var& face2,
                                    const QORIPrtContainer_var& partContainer, const QORIContainer_var& container);

// Former ways to scopes and reports. The first still works, the others say what has taken their place.
void QORMfDeleteScope(QORIContainer*, QORBaseUnknown* feature);
void QORMfDeleteScope(QORIContainer*, QORMfMechanicalFeature* feature);
void QORMfCreateScope(QORIContainer*, QORBaseUnknown* feature, int, QORBody*);
void QORMfCreateScope(QORIContainer*, QORMfMechanicalFeature* feature, int, QORBody*);
void QORMfOpenReport();
QORProcReport* QORMfGetProcReport();
void QORMfCreateReport(QORIContainer*, QORBody*, int);
void QORMfStoreReport(QORBaseUnknown*, QORBody*);
void QORMfCloseReport();
int QORMfNewFillBRep();
