#pragma once
// The reference of an import: the feature elsewhere whose result it copies. The link of the import keeps the update
// stamp that the reference had at the last copy. As long as it has the same one, the import is synchronised.
#include "features/QORISpecObject.h"

QOR_DECLARE(QORIMechanicalImport)
QOR_DECLARE(QORIProduct)
QOR_DECLARE(QORISpecAttrAccess)

inline constexpr const char* RefUpdateStamp = "_RefUpdateStamp";  // of the link

// Of the master when the reference is the output of another feature. That of an element of a sketch also counts the
// moves of the sketch. 0 without a reference.
int StampOfReference(const QORISpecObject_var& reference);
void RecordStampOfReference(const QORISpecObject_var& link, const QORISpecObject_var& reference);

QORISpecObject_var MasterOr(const QORISpecObject_var& feature);        // the feature when it has no master
QORISpecObject_var AxisOfSketchOf(const QORISpecObject_var& element);  // empty when it belongs to no sketch

// The context of the product to which an input belongs, by its number; 0 for none.
int ContextOfInput(const QORIProduct_var& product, const QORISpecObject_var& input);

// What a link holds: the reference, or in an assembly the input of a context. A closed document is opened for it.
QORISpecObject_var InputOfLink(const QORISpecAttrAccess_var& link);
QORBaseUnknown_var RelayOfLink(const QORISpecAttrAccess_var& link);  // the reference, or in an assembly the connector
// The reference itself. When a face, edge or vertex was selected, the feature that made it. Empty when it is gone, or
// no feature.
QORISpecObject_var FeatureBehindLink(const QORISpecAttrAccess_var& link);

// The import that the object is, or on which a face, edge or vertex was selected.
QORIMechanicalImport_var ImportBehind(const QORBaseUnknown_var& object);

// An import from another part of an assembly lies where that part has it. Nothing in its own part may move it.
bool FollowsAnotherPart(const QORISpecObject_var& feature);
