#pragma once
// Features that store the label of a selection in a document.
#include "features/QORISpecObject.h"
#include "naming/label.h"
QOR_DECLARE(QORIContainer)

namespace qor::naming {
// The numbers in the stored text are positions in a list of links to the features meant: so the label of a pasted
// selection names the pasted features, and whoever removes a feature finds the selections that need it.
QORISpecObject_var CreateLabelFeature(const Label* label, const QORIContainer_var& container);
// Null when the feature stores none. Of a feature that is gone the label names nothing, until undo brings it back.
const Label* ReadLabelFeature(const QORISpecObject_var& labelFeature);
}  // namespace qor::naming
