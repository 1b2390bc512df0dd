#pragma once
// What a change means for other features.
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <vector>

#include "features/records/Feature.h"

namespace features {
// Something about the feature is different, also after an undo: nobody relies on earlier answers any more.
void Changed(Feature&, Name = Itself);
// The features of the container that changed since, in the count of the session. Nothing when that is long ago, when
// one of them died, or when anything outside of the container changed: then everything has to be looked at.
std::optional<std::set<Feature*>> ListChanged(const Container&, std::uint64_t since);
// Somebody gave the attribute another value: the feature goes stale if it is an input, and so does who reads it.
void Rewritten(Feature&, Name);
// Demands an update of the feature, and so of all that depend on it. While it is being updated only the others go
// stale, unless one insists.
void MakeStale(Feature&, bool insist = false);
// For what has to agree with an attribute of that name: called with the owner after each new value, whoever wrote it,
// as part of the same undo step. One for each name.
void FollowAttribute(const char* name, void (*follow)(Feature&));
// The features that depend on this one go stale.
void MakeReadersStale(Feature&);
void Forget(Feature&);

std::vector<Ref<Feature>> ReadersOf(Feature&);  // all that depend on it
// These features, and all that depend on one of them or of their attributes.
std::vector<Ref<Feature>> ReachedFrom(const std::vector<Ref<Feature>>&);
std::uint32_t NextWalk();  // along links, which remember the last one that came by

// No attribute holds that input: the owner compares it when asked, and needs no mark.
bool IsAdded(const Link&);

void Publish(Feature&, const char* event);

// Components that an output of their father holds, and no input, are its results: built with it.
std::vector<Feature*> Results(const Feature&);
Feature* Producer(Feature&);  // whose update makes the feature: itself, or the father whose result it is
}  // namespace features
