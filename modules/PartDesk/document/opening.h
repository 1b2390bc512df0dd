#pragma once
// What the document and its feature container share when a part is made or opened.
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

class QORFrmEditor;

// Opens the catalogs of parameters, mechanical features and wireframe; for a loaded part only the first.
void OpenFeatureCatalogs(const QORIContainer_var& container, bool loadedPart);

// The editor works in the current axis system of the part, or in the absolute one when there is none.
void FollowAxisSystem(QORFrmEditor* editor, const QORBaseUnknown_var& container);

// Set by the environment once for the process: parts are loaded without the features that nobody asks for.
bool IsPartialLoad();

// A feature that was made from another one, and stands for its geometry, does so again after loading and undo.
void RestoreDelegatedInterfaces(const QORISpecObject_var& feature);
