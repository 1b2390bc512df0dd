#include "naming/QORBrpScope.h"

#include <algorithm>
#include <unordered_map>

#include "naming/QORBrpGraph.h"
#include "naming/QORReportErrors.h"
#include "naming/index.h"

QOR_REGISTER(QORBrpScope, Implementation, "QORGngGraph")

QORBrpScope::QORBrpScope(QORBrpGraph* graph, unsigned long element, int feature)
    : QORBrpRoot(graph, element), feature(feature) {}

QORBrpScope::~QORBrpScope() = default;

void QORBrpScope::Lists::Swap(QORBrpScope& scope) {
  std::swap(nodes, scope.nodes);
  std::swap(joints, scope.joints);
  std::swap(objects, scope.objects);
  scope.index.reset();
}

int QORBrpScope::Has(const QORBrpObject* node) const {
  return !IsDeleted() && std::find(nodes.begin(), nodes.end(), node) != nodes.end();
}

// Everything that is added goes through here.
QORBrpGraph& QORBrpScope::Edit() {
  if (IsDeleted()) qor::Raise(new QORReportGNGraphError);
  graph->Save(this);
  index.reset();
  return *graph;
}

QORBrpObject* QORBrpScope::CreateNode() {
  auto* node = Edit().NewNode(this);
  AddToScope(node, 0);
  return node;
}

void QORBrpScope::AddToScope(QORBrpObject* node, int checkDuplicates) {
  if (checkDuplicates && Has(node)) return;
  Edit();
  nodes.push_back(node);
  node->Use(1);
  node->active += state == Active;
}

void QORBrpScope::AddAssociatedObject(const QORBaseUnknown_var& object) { Edit().Associate(this, object); }

void QORBrpScope::FindNodesAssociatedToObject(const QORBaseUnknown_var& object, QORListPtrQORBrpObject& found) const {
  if (!IsDeleted()) found.Append(graph->FindNodeAssociatedTo({object}, this));
}

const qor::naming::ScopeIndex& QORBrpScope::Index() const {
  if (IsDeleted()) qor::Raise(new QORReportGNGraphError);
  if (!index) index = std::make_unique<qor::naming::ScopeIndex>(*this);
  return *index;
}

void QORBrpTraceInScope(const QORBrpScope* from, const QORBrpScope* to, QORListPtrQORBrpObject& nodes) {
  std::unordered_map<const QORBrpObject*, bool> comesFrom;
  for (int i = 1; i <= from->Size(); ++i) comesFrom[from->GetNode(i)] = true;
  auto trace = [&](auto& self, const QORBrpObject* node) -> bool {
    auto [known, isNew] = comesFrom.emplace(node, false);
    if (!isNew) return known->second;
    for (int i = 1; i <= node->GetNbParents(); ++i)
      if (self(self, node->GetParent(i))) return comesFrom[node] = true;
    return false;
  };
  for (int i = 1; i <= to->Size(); ++i)
    if (trace(trace, to->GetNode(i))) nodes.Append(to->GetNode(i));
}
