#pragma once
// Where a pasted point, plane, solid or other element comes to lie. It has no father yet.
#include "features/QORISpecObject.h"

class QORPathElement;

// Behind the element that people point at, or in the body or set; a solid in a body that is still empty. The path may
// be null.
void PlacePastedElement(const QORISpecObject_var& element, QORPathElement* path);

// A constraint that was pasted with its elements holds them together. Not before they have found their places.
void PlacePastedConstraint(const QORISpecObject_var& constraint);
