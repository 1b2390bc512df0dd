#include "naming/inputs.h"

#include <algorithm>

#include "naming/QORBrpGraph.h"
#include "naming/QORReportNamingStructure.h"
#include "naming/index.h"

namespace qor::naming {
Inputs::Inputs(const QORBrpGraph& graph, std::vector<QORReportAppliElt*> all) : operands(std::move(all)) {
  std::erase(operands, nullptr);
  for (auto* operand : operands) {
    const QORBrpScope* own = operand->GetScope() ? operand->GetScope() : graph.FindScope(operand->GetNumber());
    const QORBrpScope* ofBody = graph.FindScopeAssociatedTo(operand->GetObject());
    for (auto* scope : {own, ofBody}) {
      if (!scope || Has(scope)) continue;
      scopes.push_back(scope);
      for (int i = 1; i <= scope->Size(); ++i) Enter(scope->GetNode(i));
    }
    if (!own && !ofBody)
      for (auto* node : graph.FindNodeAssociatedTo({operand->GetObject()})) Enter(node);
  }
}

void Inputs::Enter(QORBrpObject* node) {
  for (int i = 1; i <= node->GetNbAssociatedObjects(); ++i)
    if (auto object = node->GetAssociatedObject(i)) nodes.emplace(object->GetImpl(), node);
}

bool Inputs::Has(const QORBrpScope* scope) const {
  return std::find(scopes.begin(), scopes.end(), scope) != scopes.end();
}

QORBrpObject* Inputs::NodeOf(const Object& object) const {
  auto found = nodes.find(object->GetImpl());
  return found == nodes.end() ? nullptr : found->second;
}

Inputs::Nodes Inputs::NodesAround(const Object& object) const {
  if (auto pairs = PairsOf(object); pairs.size() == 1) return {pairs[0][0], pairs[0][1]};
  Nodes around;
  for (auto* scope : scopes) {
    auto& index = scope->Index();
    int at = index.Find(object);
    if (at < 0) continue;
    for (int cell : index.Around(at))
      if (auto* node = index.cells[std::size_t(cell)].node) around.push_back(node);
    if (!around.empty()) break;
  }
  return around;
}

Inputs::Pairs Inputs::PairsOf(const Object& edge) const {
  for (auto* scope : scopes) {
    auto& index = scope->Index();
    int at = index.Find(edge);
    if (at < 0 || index.cells[std::size_t(at)].type != CellType::InnerEdge) continue;
    auto& cell = index.cells[std::size_t(at)];
    if (cell.joint) return cell.joint->pairs;
    auto *first = index.cells[std::size_t(cell.bounded[0])].node,
         *second = index.cells[std::size_t(cell.bounded.back())].node;
    if (first && second) return {{first, second}};
  }
  return {};
}

Inputs::Pairs Inputs::PairsBetween(const QORBrpObject* first, const QORBrpObject* second) const {
  Pairs pairs;
  for (auto* scope : scopes)
    for (auto& joint : scope->Joints()) {
      bool isBetween = (joint.sides[0] == first && joint.sides[1] == second) ||
                       (joint.sides[0] == second && joint.sides[1] == first);
      if (isBetween) pairs.insert(pairs.end(), joint.pairs.begin(), joint.pairs.end());
    }
  return pairs;
}

const QORUnicodeString* Inputs::KeyOf(const Object& object) const {
  for (auto* operand : operands)
    if (auto* structure = dynamic_cast<const QORReportNamingStructure*>(operand))
      if (auto* key = structure->FindKey(object)) return key;
  return nullptr;
}
}  // namespace qor::naming
