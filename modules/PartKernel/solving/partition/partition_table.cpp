#include "PartKernel/solving/partition/partition_table.h"

#include <algorithm>
#include <vector>

#include "PartKernel/interfaces/QORIPartition.h"

namespace {
struct Entry {
  QORIBloc_var owner, bloc;
};

struct Owner {
  QORIBloc_var bloc;
  QORBaseUnknown_var element;
};

// Never destroyed: blocs may let go of their partition while the program ends.
struct Table {
  std::vector<Entry> entries;
  std::vector<Owner> owners;
  QORIBloc_var current;
};

Table& PartitionTable() {
  static auto& table = *new Table;
  return table;
}
}  // namespace

void QORMfPartitionSetCurrentBloc(const QORIBloc_var& bloc) { PartitionTable().current = bloc; }

QORIBloc_var QORMfPartitionGetCurrentBloc() { return PartitionTable().current; }

void QORMfPartitionAddBlocPair(const QORIBloc_var& owner, const QORIBloc_var& bloc) {
  PartitionTable().entries.push_back({owner, bloc});
}

void QORMfPartitionAddBloc(const QORBaseUnknown_var& element, const QORIBloc_var& owner, const QORIBloc_var& bloc) {
  QORMfPartitionAddBlocPair(owner, bloc);
  auto& owners = PartitionTable().owners;
  if (std::ranges::none_of(owners, [&](auto& known) { return known.element == element || known.bloc == element; }))
    owners.push_back({owner, element});
}

PartitionedBloc QORMfPartitionFindBloc(const QORIBloc_var& bloc) {
  auto& [entries, owners, current] = PartitionTable();
  auto at = std::ranges::find_if(entries, [&](auto& entry) { return entry.bloc == bloc; });
  if (at == entries.end()) return {};
  PartitionedBloc found{at->owner, nullptr, at != entries.begin() && std::prev(at)->owner == at->owner};
  auto owner = std::ranges::find_if(owners, [&](auto& known) { return known.bloc == at->owner; });
  if (owner != owners.end()) found.element = owner->element;
  return found;
}

void QORMfPartitionRemove(const QORIBloc_var& owner) {
  auto& [entries, owners, current] = PartitionTable();
  if (owner) {
    std::erase_if(entries, [&](auto& entry) { return entry.owner == owner; });
    std::erase_if(owners, [&](auto& known) { return known.bloc == owner; });
    return;
  }
  while (!entries.empty()) {
    QORIBloc_var first = entries.front().owner;
    if (QORIPartition_var partition = first) partition->ResetPartition();
    std::erase_if(entries, [&](auto& entry) { return entry.owner == first; });  // whatever the partition did
  }
  owners.clear();
  current = nullptr;
}
