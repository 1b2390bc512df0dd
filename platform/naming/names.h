#pragma once
// Which nodes of a scope answer a label.
#include <functional>
#include <unordered_map>
#include <vector>

#include "naming/QORBrpObject.h"
#include "naming/label.h"

namespace qor::naming {
// Generations and coverings, each with a name of its own; a face merged from several bears the names of several.
using Origins = std::vector<QORBrpObject*>;

bool Bears(const QORBrpObject* node, const Origins& names);
// A face that joins one of these with others, as a fillet does: it lies where they met. Copies lie elsewhere.
bool Joins(const QORBrpObject* node, const Origins& names);
bool JoinsOnly(const QORBrpObject* node, const std::vector<Origins>& faces);  // and no other face
// Whether each of n things finds a partner of its own among m others.
bool FindPartners(int n, int m, const std::function<bool(int, int)>& fits, std::vector<int>* partners = nullptr);
// The same when both stand in a circle and keep their order.
bool FindPartnersAround(int n, int m, const std::function<bool(int, int)>& fits, std::vector<int>* partners);

class Names {
 public:
  Names() = default;
  explicit Names(const std::vector<QORBrpObject*>& nodes);

  // What the label means in the scope: those that bear it exactly; else, when only one of them names fathers, those of
  // the same feature and short name. Empty when the scope does not know it.
  Origins Find(const Label* label) const;
  // The same for a face that may be gone, while others that were made from it are still there.
  Origins FindAnywhere(const Label* label) const;
  std::vector<int> Bearers(const Origins& names) const;  // positions in the scope, from 0

 private:
  struct Key {
    const Label* head;           // feature and short name
    const QORBrpObject* father;  // one of the names of one of its fathers, null when it has none
    bool operator==(const Key&) const = default;
  };

  struct Hash {
    std::size_t operator()(const Key& key) const {
      return std::hash<const void*>{}(key.head) * 31 + std::hash<const void*>{}(key.father);
    }
  };

  void Add(QORBrpObject* origin);
  const Origins& FindExactly(const Label* label) const;

  std::unordered_map<Key, Origins, Hash> made;
  std::unordered_map<const Label*, Origins> alike;  // of this scope, by feature and short name
  std::unordered_map<const QORBrpObject*, std::vector<int>> bearers;
  mutable std::unordered_map<const Label*, Origins> known;
};
}  // namespace qor::naming
