#pragma once
// What a change means for other features.
#include <map>
#include <utility>
#include <vector>

#include "features/records/Feature.h"

namespace features {
// Something about the feature is different, also after an undo: nobody relies on earlier answers any more.
void Changed(Feature&, Name = Itself);
// Somebody gave the attribute another value: the feature goes stale if it is an input, and so does who reads it.
void Rewritten(Feature&, Name);
// Marks the feature as not up to date, and all that depend on it; answers those that were. While it is being updated
// only the others go stale, unless one insists.
std::vector<Ref<Feature>> MakeStale(Feature&, bool insist = false);
// For what has to agree with an attribute of that name: called with the owner after each new value, whoever wrote it,
// as part of the same undo step. One for each name.
void FollowAttribute(const char* name, void (*follow)(Feature&));
// The features that depend on this one go stale.
std::vector<Ref<Feature>> MakeReadersStale(Feature&);
void Forget(Feature&);

// Attributes, or Itself for features that had to be built again, with the newest stamp that there was at their last
// change.
using Changes = std::map<std::pair<Ref<Feature>, Name>, int>;
// The features that claim to be up to date, though they were built before one of those changes of what they read.
std::vector<Ref<Feature>> BuiltBefore(const Changes&);

std::vector<Ref<Feature>> ReadersOf(Feature&);  // all that depend on it

// No attribute holds that input: the owner compares it when asked, and needs no mark.
bool IsAdded(const Link&);

void Publish(Feature&, const char* event);

// Components that an output of their father holds, and no input, are its results: built with it.
std::vector<Feature*> Results(const Feature&);
Feature* Producer(Feature&);  // whose update makes the feature: itself, or the father whose result it is
}  // namespace features
