#pragma once
// Updates in the order of inputs.
//
// A feature is up to date when it is clean and all its inputs are up to date; those of an inactive one don't count.
// Six members of its record make it cheap to find out, so that a large part in which nothing changed is not asked from
// end to end each time:
//
//   clean      The feature was built since its inputs were last written. Whoever writes one marks the feature, and all
//              that depend on it, as not clean (Spread.h). This one is saved. After undo and redo it is found out anew
//              (Basis.h).
//   answer     What the feature said when it was last asked. Clean features are asked too, because an extension may say
//              no for a reason of its own.
//   known      The answer still holds. That is so only while the answers of all inputs hold, therefore a change, which
//              makes its readers unknown, need not go on behind one that is unknown already.
//   asking     The question is under way. Whoever meets such a feature has found a loop, which is never up to date.
//   searching  The extension uses the question to look for inputs that no attribute holds (AddInput), or to compare
//              what it was built from with what there is now. Nobody can tell which change would make a difference, so
//              it becomes unknown after every one.
//   behind     What a searching one said when it was last asked, though it is clean. Nobody marks it, so whoever shows
//              its state, or that of its readers, is told when this changes.
//
// An update asks first. If the answer is no, it updates the inputs, lets the extension build, and marks the feature as
// clean. Questions within an update end at the first no, trust what this update has built already ("updatedIn"), and
// keep no answers, since the next build may change them.
#include <functional>

#include "features/records/Feature.h"
#include "features/records/QORSpecObjectExt.h"

namespace features {
// The feature itself, and all its inputs. An extension that compares what it was built from with what there is now
// tells the outcome. It marks nothing: a mark would outlast its reason when that is undone.
bool IsUpToDate(Feature&, std::optional<bool> isAsBuilt = {});
int Update(QORSpecObjectExt&, Feature&, const QORIDomain_var&);  // builds through the extension
void SetUpToDate(Feature&, bool upToDate);
// In the order of the attributes and of their lists, until told to stop.
void ForEachInputOf(const Feature&, const std::function<bool(Feature&, const Link&)>& visit);
// Programs may keep a feature that was deleted, or whose document is closed: an error then.
void RefuseIfGone(const Feature&);
// Updates the early features, which look at a model that nobody computes from them. One that fails stays as it is, not
// up to date, and keeps nobody else from being updated.
void UpdateEarly(Container&, const QORIDomain_var&);

// Inputs that no attribute holds: in the slot SessionInputs or ExternalInputs.
void AddInput(Feature&, Name slot, Feature& input);
void CompareInputs();  // asks all that have such inputs, so that also windows nobody works in show who fell behind
void RemoveInput(Feature&, Name slot, Feature& input);
// The changes of the other feature no longer make this one stale, as far as they come through the attribute (Itself:
// any).
void Silence(Feature&, Name, const Feature* other);

// Where the attribute ends that this one refers to, and its owner; itself when it refers to none, null for a loop.
struct Attribute {
  Feature* owner = nullptr;
  Name name = Itself;
  const Value& Read() const;
};

Attribute Follow(Feature&, Name);
}  // namespace features
