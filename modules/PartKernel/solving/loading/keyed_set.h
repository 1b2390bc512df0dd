#pragma once
#include "system/component.h"

class QORSolverNode;
class QORSolverSet;

// A new set of the solver for what moves as one. It knows where the object lies, so that the object turns there and
// not about some point of the elements that are constrained.
QORSolverSet* MakeKeyedSet(const QORBaseUnknown_var& object);

// What holds the node directly below the end: among bodies, the one that it belongs to.
QORSolverNode* TopOfNode(QORSolverNode* node, const QORSolverNode* end);

// The same for a bloc in a drag, within the set of all that can move. What goes along with the bloc is one body with
// it.
QORSolverSet* MakeBodyIn(QORSolverSet& all, const QORBaseUnknown_var& bloc);
