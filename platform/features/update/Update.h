#pragma once
// Updates in the order of inputs.
#include "features/records/Feature.h"
#include "features/records/QORSpecObjectExt.h"

namespace features {
bool IsUpToDate(Feature&);                                       // the feature itself, and all its inputs
int Update(QORSpecObjectExt&, Feature&, const QORIDomain_var&);  // builds through the extension
void SetUpToDate(Feature&, bool upToDate);

// Inputs that no attribute holds: in the slot SessionInputs or ExternalInputs.
void AddInput(Feature&, Name slot, Feature& input);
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
