// The connected groups of a body.
#include <unordered_set>

#include "geometry/kernel/QORZRKContainer.h"

using namespace qor::kernel;

namespace {
// Cells of one dimension that bound nothing, gathered by what they share.
class Groups {
 public:
  Groups(const QORZRKBody& body, int dimension) : body(body), dimension(dimension) {
    for (auto& cell : body.Table()[dimension])
      if (body.UsesOf(cell).empty()) free.push_back(cell);
  }

  // The next group, empty after the last.
  std::vector<QORZRKCell*> Next() {
    std::vector<QORZRKCell*> group;
    while (next < free.size() && done.count(free[next])) ++next;
    if (next == free.size()) return group;
    Take(free[next], group);
    for (std::size_t i = 0; i < group.size(); ++i)
      for (auto* border : BordersOf(group[i]))
        for (auto& use : body.UsesOf(border))
          if (use.by->GetDimension() == dimension && body.UsesOf(use.by).empty()) Take(use.by, group);
    return group;
  }

 private:
  void Take(QORZRKCell* cell, std::vector<QORZRKCell*>& group) {
    if (done.insert(cell).second) group.push_back(cell);
  }

  std::vector<const QORZRKCell*> BordersOf(QORZRKCell* cell) const {
    if (dimension == 0) return {};
    if (dimension == 1) return {static_cast<QORZRKEdge*>(cell)->ends[0], static_cast<QORZRKEdge*>(cell)->ends[1]};
    std::vector<const QORZRKCell*> all;
    for (auto& border : cell->borders) all.push_back(border.cell);
    return all;
  }

  const QORZRKBody& body;
  const int dimension;
  std::vector<QORZRKCell*> free;
  std::size_t next = 0;
  std::unordered_set<const QORZRKCell*> done;
};

// Edges as they follow each other, each with its sense on the way. The first edge of the group keeps its own sense.
class Chain {
 public:
  Chain(std::vector<QORZRKCell*> group, int sense) : left(std::move(group)) {
    Append(0, sense);
    while (Extend(true)) {
    }
    while (Extend(false)) {
    }
    while (!left.empty()) Append(0, 1);  // branches
  }

  std::vector<QORZRKDomain::Member> members;

 private:
  static const QORZRKVertex* EndOf(const QORZRKDomain::Member& member, bool last) {
    auto* edge = static_cast<QORZRKEdge*>(+member.cell);
    return edge->ends[(member.orientation > 0) == last];
  }

  void Append(std::size_t at, int sense) {
    members.push_back({left[at], sense});
    left.erase(left.begin() + at);
  }

  bool Extend(bool forward) {
    const QORZRKVertex* end = forward ? EndOf(members.back(), true) : EndOf(members.front(), false);
    for (std::size_t i = 0; i < left.size(); ++i)
      for (int sense : {1, -1})
        if (QORZRKDomain::Member next{left[i], sense}; EndOf(next, !forward) == end) {
          members.insert(forward ? members.end() : members.begin(), next);
          left.erase(left.begin() + i);
          return true;
        }
    return false;
  }

  std::vector<QORZRKCell*> left;
};
}  // namespace

void QORZRKBody::FindDomains(const Senses& senses) {
  for (int dimension : {3, 2, 1, 0}) {
    Groups groups(*this, dimension);
    for (auto group = groups.Next(); !group.empty(); group = groups.Next()) {
      std::vector<QORZRKDomain::Member> members;
      if (dimension == 1)
        members = Chain(group, senses.at(group[0])).members;
      else
        for (auto* cell : group) members.push_back({cell, dimension == 2 ? senses.at(cell) : 1});
      domains.push_back(container->Add(new QORZRKDomain(dimension, std::move(members))));
    }
  }
}
