#pragma once
// What went into an operation, as the graph knows it.
#include <unordered_map>
#include <vector>

#include "naming/QORBrpScope.h"
#include "naming/QORReportAppliElt.h"
#include "naming/journal.h"

namespace qor::naming {
class Inputs {
 public:
  using Nodes = std::vector<QORBrpObject*>;
  using Pairs = std::vector<std::array<QORBrpObject*, 2>>;

  Inputs(const QORBrpGraph& graph, std::vector<QORReportAppliElt*> operands);

  bool AreKnown() const { return !scopes.empty() || !nodes.empty(); }

  bool Has(const QORBrpScope* scope) const;
  QORBrpObject* NodeOf(const Object& object) const;  // null when it has none
  // What names an inner edge or vertex of an operand: the nodes around it.
  Nodes NodesAround(const Object& object) const;
  // The nodes that meet at an inner edge of an operand; none for other objects.
  Pairs PairsOf(const Object& edge) const;
  Pairs PairsBetween(const QORBrpObject* first, const QORBrpObject* second) const;  // at edges of merged faces
  const QORUnicodeString* KeyOf(const Object& object) const;  // the role it plays, null when it plays none

 private:
  void Enter(QORBrpObject* node);
  std::vector<QORReportAppliElt*> operands;
  std::vector<const QORBrpScope*> scopes;
  std::unordered_map<const QORBaseUnknown*, QORBrpObject*> nodes;  // by their cells
};
}  // namespace qor::naming
