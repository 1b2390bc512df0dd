#pragma once
// What a pasted feature works on.
#include "features/QORISpecObject.h"

// The inputs that a paste may lead elsewhere: a sketch, faces, edges.
QORListValQORISpecObject_var FavoritesOf(const QORISpecObject_var& feature);
// The features of the scope that refer to the old input refer to the new one. Components stay what they are.
void ReplaceInput(const QORISpecObject_var& old, const QORBaseUnknown_var& made,
                  const QORListValQORISpecObject_var& scope);
