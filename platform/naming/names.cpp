#include "naming/names.h"

#include <algorithm>

namespace qor::naming {
namespace {
// Pieces and borders go by the name of their node; edges and vertices have none.
const Label* NodeOf(const Label* label) {
  while (label && (label->kind == Label::Piece || label->kind == Label::Border)) label = label->parts.front();
  return label && label->kind == Label::Node ? label : nullptr;
}
}  // namespace

bool Bears(const QORBrpObject* node, const Origins& names) {
  auto& own = node->Origins();
  return std::find_first_of(own.begin(), own.end(), names.begin(), names.end()) != own.end();
}

static bool IsBetweenOthers(const QORBrpObject* origin) { return origin->GetNbParents() > 1 && !origin->GetLabel(); }

bool Joins(const QORBrpObject* node, const Origins& names) {
  for (auto* origin : node->Origins())
    for (int i = IsBetweenOthers(origin) ? origin->GetNbParents() : 0; i >= 1; --i)
      if (Bears(origin->GetParent(i), names) || Joins(origin->GetParent(i), names)) return true;
  return false;
}

bool JoinsOnly(const QORBrpObject* node, const std::vector<Origins>& faces) {
  auto isOneOf = [&](const QORBrpObject* joined) {
    return std::ranges::any_of(faces, [&](auto& face) { return Bears(joined, face); }) || JoinsOnly(joined, faces);
  };
  return std::ranges::any_of(node->Origins(), [&](auto* origin) {
    if (!IsBetweenOthers(origin)) return false;
    for (int i = 1; i <= origin->GetNbParents(); ++i)
      if (!isOneOf(origin->GetParent(i))) return false;
    return true;
  });
}

bool FindPartners(int n, int m, const std::function<bool(int, int)>& fits, std::vector<int>* partners) {
  std::vector<int> takenBy(std::size_t(m), -1);
  std::vector<bool> asked;
  // Gives i a partner; who has it already may change to another one.
  std::function<bool(int)> place = [&](int i) {
    for (int j = 0; j < m; ++j) {
      if (asked[std::size_t(j)] || !fits(i, j)) continue;
      asked[std::size_t(j)] = true;
      auto& holder = takenBy[std::size_t(j)];
      if (holder < 0 || place(holder)) {
        holder = i;
        return true;
      }
    }
    return false;
  };
  for (int i = 0; i < n; ++i) {
    asked.assign(std::size_t(m), false);
    if (!place(i)) return false;
  }
  if (partners) {
    partners->assign(std::size_t(n), -1);
    for (int j = 0; j < m; ++j)
      if (takenBy[std::size_t(j)] >= 0) (*partners)[std::size_t(takenBy[std::size_t(j)])] = j;
  }
  return true;
}

bool FindPartnersAround(int n, int m, const std::function<bool(int, int)>& fits, std::vector<int>* partners) {
  for (int start = 0; start < m; ++start) {
    partners->clear();
    for (int step = 0; step < m && int(partners->size()) < n; ++step)
      if (int j = (start + step) % m; fits(int(partners->size()), j)) partners->push_back(j);
    if (int(partners->size()) == n) return true;
  }
  return false;
}

Names::Names(const std::vector<QORBrpObject*>& nodes) {
  for (int i = 0; i < int(nodes.size()); ++i)
    for (auto* origin : nodes[std::size_t(i)]->Origins()) {
      auto& positions = bearers[origin];
      if (positions.empty()) alike[Head(origin->Name())].push_back(origin);
      positions.push_back(i);
      Add(origin);
    }
}

// With all that it was made from: a father may be asked for under any of its names.
void Names::Add(QORBrpObject* first) {
  std::vector<QORBrpObject*> open{first};
  while (!open.empty()) {
    auto* origin = open.back();
    open.pop_back();
    auto* head = Head(origin->Name());
    auto enter = [&](const QORBrpObject* father) {
      auto& same = made[{head, father}];
      bool isNew = std::find(same.begin(), same.end(), origin) == same.end();
      if (isNew) same.push_back(origin);
      return isNew;
    };
    if (!origin->GetNbParents()) enter(nullptr);
    for (int i = 1; i <= origin->GetNbParents(); ++i)
      for (auto* father : origin->GetParent(i)->Origins())
        if (enter(father)) open.push_back(father);
  }
}

const Origins& Names::FindExactly(const Label* label) const {
  static const Origins none;
  label = NodeOf(label);
  if (!label) return none;
  if (auto found = known.find(label); found != known.end()) return found->second;

  Origins found;
  int count = int(label->parts.size());
  auto fits = [&](const QORBrpObject* origin) {
    return origin->GetNbParents() == count && FindPartners(count, count, [&](int i, int j) {
             return Bears(origin->GetParent(j + 1), FindExactly(label->parts[std::size_t(i)]));
           });
  };
  for (auto* father : count ? FindExactly(label->parts.front()) : Origins{nullptr})
    if (auto same = made.find({Head(label), father}); same != made.end())
      std::copy_if(same->second.begin(), same->second.end(), std::back_inserter(found), fits);
  std::sort(found.begin(), found.end());
  found.erase(std::unique(found.begin(), found.end()), found.end());
  return known[label] = std::move(found);
}

Origins Names::Find(const Label* label) const {
  Origins found;
  label = NodeOf(label);
  if (!label) return found;
  auto isHere = [&](auto* origin) { return bearers.count(origin) > 0; };
  auto& exact = FindExactly(label);
  std::copy_if(exact.begin(), exact.end(), std::back_inserter(found), isHere);
  // Faces of dress-ups have no short name: a lost fillet between two faces must not turn into a corner of three.
  if (!found.empty() || label->name.empty()) return found;
  auto same = alike.find(Head(label));
  if (same == alike.end() || label->parts.empty()) return same == alike.end() ? found : same->second;
  std::copy_if(same->second.begin(), same->second.end(), std::back_inserter(found),
               [](auto* origin) { return !origin->GetNbParents(); });
  return found.size() == 1 ? found : Origins();
}

Origins Names::FindAnywhere(const Label* label) const {
  auto here = Find(label);
  return here.empty() ? FindExactly(label) : here;
}

std::vector<int> Names::Bearers(const Origins& names) const {
  std::vector<int> positions;
  for (auto* origin : names) {
    auto& ofOne = bearers.at(origin);
    positions.insert(positions.end(), ofOne.begin(), ofOne.end());
  }
  std::sort(positions.begin(), positions.end());
  positions.erase(std::unique(positions.begin(), positions.end()), positions.end());
  return positions;
}
}  // namespace qor::naming
