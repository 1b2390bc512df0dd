#pragma once
// What components of an assembly stand on, and how constraints join them.
#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "PartKernel/interfaces/QORICst.h"
#include "products/drawn_on.h"

namespace neighbours {
// A constraint of an assembly as far as it matters for others.
struct AsmConstraint {
  explicit AsmConstraint(const QORBaseUnknown_var& constraint);

  bool Holds(const products::Feature* component) const;

  QORBaseUnknown_var feature;
  std::vector<products::Feature*> elements;  // connectors, each in its component
  std::uint64_t changed;    // last, in the count of the session: it, its values, or where its elements lie
  std::uint64_t order = 0;  // among all constraints of the assembly
};

bool IsInForce(const QORICst_var& constraint);   // one that only measures, or is switched off, holds nothing
bool IsViolated(const QORICst_var& constraint);  // one that lost a component waits for people, not for an update
std::vector<AsmConstraint> ListInForce(products::Feature& reference);
// The constraints that hold a component of an assembly, or the assembly itself, without a look at all the others.
QORListValQORBaseUnknown_var ListConstraintsOn(products::Feature& component);
int CountConstraints(products::Feature& reference);
// Those of the assembly that changed since, in the count of the session: found from what changed, without a look at all
// the others. One whose way leads nowhere any more counts once, and then waits for people.
std::vector<AsmConstraint> ListChanged(products::Feature& reference, std::uint64_t since);
bool HaveAllChanged(products::Feature& reference, std::uint64_t since);  // or lead nowhere
bool AreConstrained(const products::Feature* one, const products::Feature* other,
                    const std::vector<AsmConstraint>& constraints);

// The components beside this one that constraints hold to the same elements: they go wherever it goes.
std::vector<products::Feature*> ListHeldAlike(products::Feature& component);

// The ways to what the parts in a component stand on. A part goes along with what its first shape was drawn on, tied to
// or taken from, and with what its own constraints hold it to. Whatever else it takes from others only shapes it:
// bodies that are cut out of it or joined to it, the edges around which a bore was drawn, and values.
std::set<const products::Feature*> ListGround(products::Feature& component);

// What the components of an assembly stand on.
class Standing {
 public:
  explicit Standing(products::Feature& reference);

  // A component goes wherever these go. Null stands for what cannot go along: what lies outside of the assembly, or
  // beside what the part is drawn on here. None is among them that constraints join to the component.
  std::vector<products::Feature*> ListCarriers(products::Feature* component) const;

  // What the component stands on when that is one beside it alone. Those that constraints join to it count only when
  // there are no others.
  const products::DrawnOn* FindOnlySource(products::Feature* component) const;

  // The same, or one of several that all leave the component in one place.
  const products::DrawnOn* FindAgreeing(products::Feature* component) const;

  bool AreJoined(const products::Feature* one, const products::Feature* other) const {
    return AreConstrained(one, other, constraints);
  }

 private:
  template <class Agree>
  const products::DrawnOn* FindSource(products::Feature* component, const Agree& agree) const;

  std::map<products::Feature*, std::vector<products::DrawnOn>> drawn;
  std::vector<AsmConstraint> constraints;  // in force; empty when nothing is drawn on others
};
}  // namespace neighbours
