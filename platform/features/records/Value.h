#pragma once
// What an attribute holds.
#include <cstdint>
#include <memory>
#include <optional>
#include <variant>
#include <vector>

#include "features/CORBAAny.h"
#include "features/feature_codes.h"
#include "features/records/Names.h"
#include "features/records/Ref.h"

namespace features {
class Feature;

// From a slot to a feature or to one of its attributes. While it stands in a slot, the target knows it
// (Feature::pointing).
struct Link {
  explicit Link(Feature* target = nullptr, Name attribute = Itself);
  Link(const Link& other);  // to the same target, standing nowhere yet
  ~Link();
  void Leave();          // its slot: the target forgets it
  Feature* Get() const;  // null when the target is dead or not loaded

  Feature* target;
  Name attribute;
  std::uint64_t serial = 0;  // order in which links were made; given when the link first stands in a slot
  Feature* owner = nullptr;  // null as long as it stands in no slot
  Name slot = Itself;
  bool holds = false;      // the slot is one for components
  bool component = false;  // the owner is the target's father
  bool silent = false;     // the owner deals with the target's changes itself: they don't make it stale
  int stampSeen = 0;       // of an input in another document, or an added one: its stamp at the last build of the owner
  _SEQUENCE_octet name;    // of a link to another document, kept when it is broken
  std::uint32_t walk = 0;  // last walk that came by
  Ref<Feature> kept;       // the target, while the link waits in the journal
};

using LinkPtr = std::unique_ptr<Link>;

using Integers = std::vector<int>;
using Doubles = std::vector<double>;
using Texts = std::vector<QORUnicodeString>;
using Links = std::vector<LinkPtr>;
using Element = std::variant<int, double, QORUnicodeString, LinkPtr>;
// Booleans are integers; nothing: the attribute was emptied.
using Value = std::variant<std::monostate, int, double, QORUnicodeString, LinkPtr, _SEQUENCE_octet, void*, Integers,
                           Doubles, Texts, Links>;

struct Declaration {
  Name name;
  TCKind kind;
  TCKind element = TCKind(0);
  QORAttrInOut quality = sp_NEUTRAL;
  QORUnicodeString requiredType;
  int setting = 0;
  int step = 0;  // the transaction that declared it last; 0: none takes it back

  bool HoldsLinks() const { return LinkKind(kind) || LinkKind(element); }

  bool HoldsComponents() const { return kind == tk_component || element == tk_component; }

  bool HoldsExternals() const { return kind == tk_external || element == tk_external; }

  static bool LinkKind(TCKind k) { return k == tk_specobject || k == tk_component || k == tk_external; }
};

// An attribute that the feature says something about; the others are as the start-up declares them.
struct Slot {
  Name name;
  std::optional<QORAttrInOut> quality;
  bool written = false;  // false: the default shows
  Value value;
  std::uint64_t changed = 0;  // as that of the feature
  std::uint64_t version = 0;  // each value has another number, which undo brings back with it; 0: as it was loaded
};
}  // namespace features
