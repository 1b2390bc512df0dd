#pragma once
// The reference of an import: the feature elsewhere whose result it copies. The link of the import keeps the update
// stamp that the reference had at the last copy. As long as it has the same one, the import is synchronised.
#include "features/QORISpecObject.h"

QOR_DECLARE(QORIConnector)

// Of the master when the reference is the output of another feature. That of an element of a sketch also counts the
// moves of the sketch. 0 without a reference.
int StampOfReference(const QORISpecObject_var& reference);
void RecordStampOfReference(const QORISpecObject_var& link, const QORISpecObject_var& reference);

// What a connector leads to: the feature itself, or the one on which a face, edge or vertex was selected. Empty when it
// is gone, or no feature.
QORISpecObject_var FeatureBehind(const QORIConnector_var& connector);
