#pragma once
// The feature catalog of this library. A container opens it before the first feature is made in it.
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

namespace neighbours {
// A start-up of this catalog or of those that it stands on.
QORISpecObject_var FindStartUp(const QORUnicodeString& name, const QORIContainer_var& container);
// A new feature without father, made from the start-up of that name.
QORISpecObject_var Make(const QORUnicodeString& startUp, const QORIContainer_var& container,
                        const QORUnicodeString& name = "");

// Marks new shapes, and copies of such: the planes of their faces depend neither on the borders nor on the way round in
// which an axis was drawn. Those of earlier documents do, and sketches have their places in them.
inline constexpr const char* SteadyFaces = "SteadyFaces";

// Its values: chamfers made before the second one do not take along what is drawn on them, those made before the third
// one not at edges of copied solids.
enum Steadiness { OnceSteady = 1, GoingWithEdges = 2, GoingWithCopies = 3 };
}  // namespace neighbours
