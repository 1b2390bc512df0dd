#pragma once
// What is drawn on others, or others are drawn on, moves to another product, or is deleted and something else takes its
// place: who belonged together goes on together.
#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "products/model.h"

namespace products {
// Where the part stands in the assembly of a context. Of a component that was deleted, where it would stand by now;
// none when the assembly no longer shows the part.
std::optional<QORMathTransformation> PlaceInContext(Feature& context);
std::optional<QORMathTransformation> LastPlaceInContext(Feature& context);  // also when it no longer shows any
// Both before a component is deleted. It would have gone with those that constraints hold to the same as it, or else
// with the same part at the same place, and stayed where there are none. An assembly around the one where people do
// that is not changed by it.
void FindStandIns(Feature& component, const std::function<std::vector<Feature*>(Feature&)>& listHeldAlike);
void NoteDeletion(Feature& component, features::Document* edited);
// Before constraints begin to put it anywhere: parts that it stands in for stay where it stood.
void NoteHeld(Feature& component);
// One that was deleted, with the same part at the same place: what was drawn on it is drawn on this component from now
// on, as if it had been cut and pasted.
void SucceedDeleted(Feature& component);
// The same for one that lay there before the other was deleted, such as its copy. That waits for an update: what was
// cut is mostly pasted first, and takes along what was drawn on it. A part that is gone itself may lie as it did in the
// assembly where it was drawn, or in these products.
void FindSuccessor(Feature& connector, const std::vector<Feature*>& products = {});
// Before the component moves: also of what was deleted on another day, in whose place it may lie.
void FindSuccessorsFor(Feature& component);
// Of all that was deleted since, before anything else moves, comes or goes. What was cut is pasted first, maybe into an
// assembly that had nothing to do with it.
void FindSuccessors(const std::vector<Feature*>& pasted = {});

// After a paste, of each original, which was perhaps cut, and its copy: what belonged together does so again.
void TieCopies(const std::vector<std::pair<Feature*, Feature*>>& pasted);
// It may lie in the place of one that was deleted: whoever was copied together with that stands on this one from now
// on.
void SucceedInTies(Feature& component);

// Ways to the component, of parts that are drawn on others, which could not follow it to that product of its tree.
std::vector<Feature*> ListWaysLost(Feature& component, Feature& holder);
}  // namespace products
