#pragma once
// A part that is drawn on another one has a copy of the face below, or of the whole solid, which knows nothing of where
// that comes from. Who needs that hears of each copy while the other part is open.
#include <functional>

#include "NumKit/QORMathTransformation.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "features/QORISpecObject.h"

// The import is about to show the face at that place. Until then it shows the last copy, if there was one.
using FaceCopied = std::function<void(const QORISpecObject_var& import, const QORIBRepAccess_var& face,
                                      const QORMathTransformation& place)>;
FaceCopied& GetFaceCopied();

// The same for the result of a feature.
using SolidCopied = std::function<void(const QORISpecObject_var& import, const QORISpecObject_var& source,
                                       const QORMathTransformation& place)>;
SolidCopied& GetSolidCopied();
