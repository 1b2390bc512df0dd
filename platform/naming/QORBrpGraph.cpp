#include "naming/QORBrpGraph.h"

#include <algorithm>
#include <ranges>
#include <unordered_set>

#include "geometry/QORIZRKObject.h"
#include "naming/QORReportErrors.h"
#include "naming/check.h"
#include "naming/graph_content.h"
#include "naming/identifiers.h"
#include "naming/index.h"

QOR_REGISTER(QORBrpGraph, Implementation, "QORGngGraph")

static unsigned long graphs = 0;

QORBrpGraph::QORBrpGraph(const QORINamingContext_var& context, QORINamingContext*)
    : number(++graphs), content(new Content) {
  content->context = context;
}

QORBrpGraph::~QORBrpGraph() { Empty(); }

// Somebody may still hold a handle on a node: it stays behind, deleted and without graph.
void QORBrpGraph::Empty() {
  auto context = content->context;
  auto old = std::exchange(content, std::make_unique<Content>());
  content->context = context;
  for (auto* scope : old->scopes) {
    scope->state = QORBrpScope::Deleted;
    QORBrpScope::Lists().Swap(*scope);
  }
  for (auto* node : old->nodes) {
    node->uses = 0;
    node->creator = nullptr;
    node->known.reset();
  }
  auto free = [](QORBrpRoot* object) {
    object->graph = nullptr;
    object->objects.clear();
    object->Release();
  };
  std::for_each(old->nodes.begin(), old->nodes.end(), free);
  std::for_each(old->scopes.begin(), old->scopes.end(), free);
}

QORINamingContext_var QORBrpGraph::GetNamingContext() const { return content->context; }

// Active scopes lead to what they list and come from, and so do those that undo can bring back. All else is emptied.
// The search costs as much as the graph is large, so it waits until that has doubled.
void QORBrpGraph::ForgetUnreachable() {
  constexpr std::size_t Least = 1000;
  if (content->full < std::max(content->fullAtMost, Least)) return;
  std::unordered_set<const QORBrpRoot*> reached;
  std::vector<QORBrpScope*> scopes;
  std::vector<QORBrpObject*> nodes;
  auto reach = [&](auto& all, auto* object) {
    if (object && reached.insert(object).second) all.push_back(object);
  };
  auto reachLists = [&](auto& lists) {
    for (auto* node : lists.nodes) reach(nodes, node);
    for (auto& joint : lists.joints.Copy())
      for (auto& pair : joint.pairs)
        for (auto* node : pair) reach(nodes, node);
  };
  reach(scopes, content->current);
  for (auto& [feature, scope] : content->active) reach(scopes, scope);
  for (auto* scope : content->scopes)
    if (scope->state == QORBrpScope::Active) reach(scopes, scope);
  for (auto& transaction : content->transactions | std::views::values)
    for (auto& record : transaction.records) {
      reach(scopes, record.scope);
      if (record.lists) reachLists(*record.lists);
    }
  while (!scopes.empty() || !nodes.empty()) {
    if (!scopes.empty()) {
      auto* scope = scopes.back();
      scopes.pop_back();
      reachLists(*scope);
    } else {
      auto* node = nodes.back();
      nodes.pop_back();
      reach(scopes, node->creator);
      for (auto* parent : node->Known().parents) reach(nodes, parent);
    }
  }

  for (auto* scope : content->scopes) {
    if (reached.count(scope)) continue;
    if (!scope->IsDeleted()) SetState(scope, QORBrpScope::Deleted);
    QORBrpScope::Lists().Swap(*scope);
  }
  content->full = 0;
  for (auto* node : content->nodes | std::views::reverse) {  // children before their parents
    if (reached.count(node)) {
      ++content->full;
    } else if (node->known) {
      node->SetParents({});
      node->known.reset();
      std::vector<qor::naming::Associated>().swap(node->objects);
    }
  }
  for (auto entry = content->standsFor.begin(); entry != content->standsFor.end();) {
    std::erase_if(entry->second, [&](auto* root) { return !reached.count(root); });
    entry = entry->second.empty() ? content->standsFor.erase(entry) : std::next(entry);
  }
  content->fullAtMost = 2 * content->full;
}

QORBrpScope* QORBrpGraph::CreateScope(int feature, int) {
  auto* scope = NewScope(feature);
  if (auto* old = FindScope(feature)) Change(old, QORBrpScope::Passive);
  Change(scope, QORBrpScope::Active);
  return scope;
}

QORBrpScope* QORBrpGraph::NewScope(int feature) {
  auto* scope = new QORBrpScope(this, content->next++, feature);
  scope->savedIn = content->open;
  content->scopes.push_back(scope);
  content->listed.clear();
  return scope;
}

QORBrpObject* QORBrpGraph::NewNode(QORBrpScope* creator) {
  auto* node = new QORBrpObject(this, content->next++, creator, creator->feature);
  content->nodes.push_back(node);
  ++content->full;
  return node;
}

void QORBrpGraph::Discard(std::size_t scopesLeft, std::size_t nodesLeft) {
  auto forget = [&](auto& all, std::size_t left) {
    while (all.size() > left) {
      auto* object = all.back();
      for (auto& associated : object->objects) std::erase(content->standsFor[associated.tag], object);
      content->next = object->element;
      all.pop_back();
      object->graph = nullptr;
      object->Release();
    }
  };
  for (std::size_t i = scopesLeft; i < content->scopes.size(); ++i) SetState(content->scopes[i], QORBrpScope::Deleted);
  for (std::size_t i = nodesLeft; i < content->nodes.size(); ++i) content->nodes[i]->SetParents({});
  forget(content->nodes, nodesLeft);
  forget(content->scopes, scopesLeft);
}

QORBrpScope* QORBrpGraph::FindScope(int feature) const {
  auto found = content->active.find(feature);
  return found == content->active.end() ? nullptr : found->second;
}

void QORBrpGraph::DeleteScope(QORBrpScope* scope) {
  if (!scope || scope->IsDeleted()) return;
  Change(scope, QORBrpScope::Deleted);
  if (content->open) return;  // undo brings it back with all that it holds
  QORBrpScope::Lists lists;
  lists.Swap(*scope);
  for (auto* node : lists.nodes)
    if (node->IsDeleted()) {
      node->objects.clear();
      node->SetParents({});
    }
}

int QORBrpGraph::GetNbScopes() const {
  if (content->listed.empty())
    std::copy_if(content->scopes.begin(), content->scopes.end(), std::back_inserter(content->listed),
                 [](auto* scope) { return !scope->IsDeleted(); });
  return int(content->listed.size());
}

QORBrpScope* QORBrpGraph::GetScope(int position) const {
  return position >= 1 && position <= GetNbScopes() ? content->listed[std::size_t(position - 1)] : nullptr;
}

void QORBrpGraph::SetCurrentScope(QORBrpScope* scope) { content->current = scope; }

// States.

void QORBrpGraph::SetState(QORBrpScope* scope, QORBrpScope::State to) {
  auto from = std::exchange(scope->state, to);
  if (to != QORBrpScope::Active) scope->index.reset();  // hardly ever asked again
  if (scope->feature && (from == QORBrpScope::Active || to == QORBrpScope::Active)) {
    auto& active = content->active[scope->feature];
    if (to != QORBrpScope::Active) {
      if (active == scope) content->active.erase(scope->feature);
    } else if (auto* other = std::exchange(active, scope); other && other != scope) {
      SetState(other, QORBrpScope::Passive);
    }
  }
  int isUsed = (to != QORBrpScope::Deleted) - (from != QORBrpScope::Deleted);
  int isActive = (to == QORBrpScope::Active) - (from == QORBrpScope::Active);
  if (to != QORBrpScope::Active) {
    scope->LetGo();
    scope->joints.Pack();
  }
  for (auto* node : scope->nodes) {
    node->active += isActive;
    if (!node->active) node->LetGo();
    if (isUsed) node->Use(isUsed);
  }
  if (isUsed) content->listed.clear();
}

void QORBrpGraph::Change(QORBrpScope* scope, QORBrpScope::State to) {
  if (auto* transaction = content->Find(content->open))
    transaction->records.push_back({scope, scope->state, to, nullptr});
  SetState(scope, to);
}

// Before a scope is edited: one of an earlier transaction is saved once, as it was.
void QORBrpGraph::Save(QORBrpScope* scope) {
  auto* transaction = content->Find(content->open);
  if (!transaction || scope->savedIn == content->open) return;
  scope->savedIn = content->open;
  auto lists = std::make_unique<QORBrpScope::Lists>(scope->nodes, scope->joints, scope->objects);
  transaction->records.push_back({scope, scope->state, scope->state, std::move(lists)});
}

void QORBrpGraph::Exchange(QORBrpScope* scope, QORBrpScope::Lists& lists) {
  lists.Swap(*scope);
  int isUsed = !scope->IsDeleted(), isActive = scope->state == QORBrpScope::Active;
  for (auto [nodes, sign] : {std::pair{&scope->nodes, 1}, std::pair{&lists.nodes, -1}})
    for (auto* node : *nodes) {
      node->active += sign * isActive;
      if (isUsed) node->Use(sign);
    }
}

// Transactions.

int QORBrpGraph::NewTransaction() {
  content->open = ++content->newest;
  content->transactions[content->open];
  return content->open;
}

void QORBrpGraph::CommitTransaction(int number) {
  if (content->open == number) content->open = 0;
}

int QORBrpGraph::IsEmptyTransaction(int number) const {
  auto* transaction = content->Find(number);
  return !transaction || transaction->records.empty();
}

void QORBrpGraph::ForgetTransaction(int number) {
  auto* transaction = content->Find(number);
  if (!transaction) return;
  for (auto& record : transaction->records)  // what they held may be looked for the sooner
    content->fullAtMost -= std::min(content->fullAtMost, 2 * record.scope->nodes.size());
  content->transactions.erase(number);
}

// What was changed outside of any transaction since stays as it is: a scope only follows from where it was left.
void QORBrpGraph::AbortTransaction(int number) {
  auto* transaction = content->Find(number);
  CommitTransaction(number);
  if (!transaction || std::exchange(transaction->isUndone, true)) return;
  for (auto record = transaction->records.rbegin(); record != transaction->records.rend(); ++record) {
    if (record->lists)
      Exchange(record->scope, *record->lists);
    else if (record->scope->state == record->to)
      SetState(record->scope, record->from);
  }
}

// When older work has gone from below it, the feature has another scope than the one that was replaced then, or none.
// That is what undo comes back to.
void QORBrpGraph::Content::FitToPresent(Record& record) {
  if (record.lists || record.from != QORBrpScope::Active || !record.scope->feature) return;
  auto present = active.find(record.scope->feature);
  if (present != active.end())
    record.scope = present->second;
  else
    record.from = record.to;
}

void QORBrpGraph::RedoTransaction(int number) {
  auto* transaction = content->Find(number);
  if (!transaction || !std::exchange(transaction->isUndone, false)) return;
  for (auto& record : transaction->records) {
    content->FitToPresent(record);
    if (record.lists)
      Exchange(record.scope, *record.lists);
    else if (record.scope->state == record.from)
      SetState(record.scope, record.to);
  }
}

// Cells, bodies and geometry.

QORBaseUnknown_var QORBrpGraph::FindObject(int tag) const { return qor::naming::FindGeometry(tag, content->context); }

void QORBrpGraph::Associate(QORBrpRoot* root, const QORBaseUnknown_var& object) {
  if (!object) return;
  QORIZRKObject_var geometric = object;
  int tag = geometric ? geometric->tag() : 0;
  root->objects.push_back({tag, object});
  content->standsFor[tag].push_back(root);
}

std::vector<QORBrpRoot*> QORBrpGraph::FindAssociatedTo(const QORBaseUnknown_var& object) const {
  std::vector<QORBrpRoot*> found;
  if (!object) return found;
  QORIZRKObject_var geometric = object;
  auto roots = content->standsFor.find(geometric ? geometric->tag() : 0);
  if (roots == content->standsFor.end()) return found;
  for (auto* root : roots->second)
    for (int i = 1; i <= root->GetNbAssociatedObjects(); ++i)
      if (root->GetAssociatedObject(i) == object) {
        found.push_back(root);
        break;
      }
  return found;
}

QORBrpScope* QORBrpGraph::FindScopeAssociatedTo(const QORBaseUnknown_var& body) const {
  for (auto* root : FindAssociatedTo(body))
    if (auto* scope = dynamic_cast<QORBrpScope*>(root); scope && scope->state == QORBrpScope::Active) return scope;
  return nullptr;
}

QORListPtrQORBrpObject QORBrpGraph::FindNodeAssociatedTo(const QORListValQORBaseUnknown_var& objects,
                                                         const QORBrpScope* scope) const {
  std::vector<QORBrpObject*> found;
  for (auto& object : objects)
    for (auto* root : FindAssociatedTo(object)) {
      auto* node = dynamic_cast<QORBrpObject*>(root);
      if (node && (scope ? scope->Has(node) : node->active > 0)) found.push_back(node);
    }
  std::sort(found.begin(), found.end(), [](auto* a, auto* b) { return a->element < b->element; });
  QORListPtrQORBrpObject list;
  for (auto end = std::unique(found.begin(), found.end()); auto* node : std::vector(found.begin(), end))
    list.Append(node);
  return list;
}

int QORBrpGraph::CheckItAll() const {
  int faults = 0;
  for (auto* scope : content->scopes)
    if (auto fault = scope->state == QORBrpScope::Active ? qor::naming::FaultOf(*scope) : ""; !fault.empty()) {
      qor::naming::Tell("*** " + fault + " ***");
      ++faults;
    }
  return faults;
}
