#pragma once
// What components of an assembly stand on, and how constraints join them.
#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "PartKernel/interfaces/QORICst.h"
#include "products/model.h"

namespace neighbours {
// A constraint of an assembly as far as it matters for others.
struct AsmTie {
  explicit AsmTie(const QORBaseUnknown_var& constraint);

  bool Holds(const products::Feature* component) const;

  QORBaseUnknown_var constraint;
  std::vector<products::Feature*> elements;  // connectors, each in its component
  std::uint64_t changed;  // last, in the count of the session: it, its values, or where its elements lie
};

bool IsInForce(const QORICst_var& constraint);  // one that only measures, or is switched off, holds nothing
std::vector<AsmTie> ListInForce(products::Feature& reference);
bool AreTied(const products::Feature* one, const products::Feature* other, const std::vector<AsmTie>& ties);

// What the components of an assembly are drawn on, and what holds them.
class Standing {
 public:
  explicit Standing(products::Feature& reference);

  // What a component stands on: it goes wherever that goes. Null stands for what lies outside of the assembly. Others
  // that it is drawn on only shape it, as when a bore is drawn around a screw: constraints join them to the component,
  // directly or by faces that do not depend on them.
  std::vector<products::Feature*> ListCarriers(const products::Feature* component) const;

 private:
  using Features = std::set<const products::Feature*>;
  Features ListHeldWith(const Features& body) const;
  Features ListDrawnOnBelow(const products::Feature* component) const;

  std::map<const products::Feature*, std::vector<products::DrawnOn>> drawn;
  // Both are empty when nothing is drawn on others.
  std::vector<AsmTie> ties;      // in force
  std::vector<Features> bodies;  // each component with all that rigid joints tie to it
};
}  // namespace neighbours
