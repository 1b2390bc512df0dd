#pragma once
// What the commands and panels of constraints share: which types there are, how a constraint in space is made from what
// was picked, and what goes with it when it is deleted.
#include "PartKernel/interfaces/QORICstData.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"
#include "knowledge/QORICkeParm.h"
#include "panels/QORDialog.h"

// Each appends to the list and answers its size. Names are those of panels; the types are those that constraints in a
// part can have, with an empty handle for one that the catalog lacks.
int CstUI_ListOfCstType(QORListValQORUnicodeString& names);
int CstUI_ListOfCstObjectType(const QORIContainer_var& container, QORListValQORICstData_var& data);
QORICstData_var CstUI_ObjectCstType(const QORIContainer_var& container, int type);

// A button or menu item named after a type reads as people call that type, unless it has a text of its own.
void TitleByType(QORDialog& item);

// Driving constraints. Faces, edges and vertices become features first, which go again when the factory refuses; then
// the answer is empty. Elements may be empty from the end.
QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2);
QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORICkeParm_var& parameter);
QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type, double value,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORBaseUnknown_var& element3);
QORISpecObject_var CstUI_Create3DConstraint(const QORICstFactory_var& factory, int type,
                                            const QORBaseUnknown_var& element1, const QORBaseUnknown_var& element2,
                                            const QORBaseUnknown_var& element3, const QORICkeParm_var& parameter);

// Deletes the feature. Of geometry imported into a sketch, all that came with it goes too.
HRESULT CstUI_FEDelete(const QORISpecObject_var& feature);
HRESULT CstUI_FEDeleteImport(const QORISpecObject_var& feature);

// A face, edge or vertex that was made a feature for a constraint goes when no constraint has it. Never raises.
void DeleteUnusedSelection(const QORBaseUnknown_var& element);

// A new feature for the same face, edge or vertex, so that two constraints do not share one; else the element itself.
QORISpecObject_var CstUI_BRepDuplicator(const QORBaseUnknown_var& element);
