#include "naming/QORBrpObject.h"

#include <algorithm>
#include <unordered_set>

#include "naming/QORBrpGraph.h"
#include "naming/index.h"
#include "naming/label_reference.h"

QOR_REGISTER(QORBrpObject, Implementation, "QORGngGraph")

QORBrpObject::QORBrpObject(QORBrpGraph* graph, unsigned long element, QORBrpScope* creator, int tag)
    : QORBrpRoot(graph, element), creator(creator), tag(tag) {}

int QORBrpObject::GetNbChildren() const {
  auto& children = Known().children;
  return int(std::count_if(children.begin(), children.end(), [](auto* child) { return !child->IsDeleted(); }));
}

QORBrpObject* QORBrpObject::GetChild(int position) const {
  for (auto* child : Known().children)
    if (!child->IsDeleted() && !--position) return child;
  return nullptr;
}

int QORBrpObject::IsDescendantOf(const QORBrpObject* ancestor) const {
  // A face of many dress-ups is reached over very many ways: look at each node once. Parents are older than children.
  std::unordered_set<const QORBrpObject*> seen;
  std::vector<const QORBrpObject*> open{this};
  while (!open.empty()) {
    auto* node = open.back();
    open.pop_back();
    for (auto* parent : node->Known().parents) {
      if (parent == ancestor) return 1;
      if (parent->element > ancestor->element && seen.insert(parent).second) open.push_back(parent);
    }
  }
  return 0;
}

void QORBrpObject::SetFather(const QORListPtrQORBrpObject& nodes) {
  SetParents({nodes.begin(), nodes.end()});
  Changed();
}

void QORBrpObject::SetParents(std::vector<QORBrpObject*> nodes) {
  auto& parents = Known().parents;
  for (auto* parent : parents) {
    std::erase(parent->Known().children, this);
    if (uses) parent->Use(-1);
  }
  parents = std::move(nodes);
  for (auto* parent : parents) {
    parent->Known().children.push_back(this);
    if (uses) parent->Use(1);
  }
}

void QORBrpObject::SetModificationNode(int modification) {
  kind = modification ? Modification : Generation;
  Changed();
}

void QORBrpObject::SetAssociatedObjects(const QORListValQORBaseUnknown_var& cells) {
  objects.clear();
  for (auto& object : cells) graph->Associate(this, object);
  Changed();
}

const QORString* QORBrpObject::GetLabel() const { return named && kind != Modification ? &Known().shortName : nullptr; }

const QORString* QORBrpObject::GetEtiquette() const { return IsDeleted() ? nullptr : &Text(Name()); }

void QORBrpInfo::SetLabel(const QORString& name) {
  node.Known().shortName = name;
  node.named = true;
  node.Changed();
}

QORNamingReference* QORBrpLocation::GetNamingReference(const QORINamingContext_var& context) const {
  return qor::naming::NewReference(node.Name(), context);
}

const qor::naming::Label* QORBrpObject::Name() const {
  auto& name = Known().name;
  auto& parents = Known().parents;
  if (name) return name;
  if (kind == Modification && !parents.empty()) {
    name = parents.front()->Name();
    for (auto* parent : parents) name = std::min(name, parent->Name(), qor::naming::ComesBefore);
  } else {
    qor::naming::Label label{qor::naming::Label::Node, tag, Known().shortName.Characters()};
    for (auto* parent : parents) label.parts.push_back(parent->Name());
    name = Intern(std::move(label));
  }
  return name;
}

const std::vector<QORBrpObject*>& QORBrpObject::Origins() const {
  auto& origins = Known().origins;
  if (origins.empty()) {
    if (kind == Modification)
      for (auto* parent : Known().parents)
        origins.insert(origins.end(), parent->Origins().begin(), parent->Origins().end());
    if (origins.empty()) origins.push_back(const_cast<QORBrpObject*>(this));
    std::sort(origins.begin(), origins.end(), [](auto* a, auto* b) { return a->element < b->element; });
    origins.erase(std::unique(origins.begin(), origins.end()), origins.end());
  }
  return origins;
}

void QORBrpObject::Use(int change) {
  bool before = uses;
  uses += change;
  if (before != bool(uses))
    for (auto* parent : Known().parents) parent->Use(change);
}

// Forgets what was derived from the node; nodes are edited right after their creation, when they have no children.
void QORBrpObject::Changed() {
  Known().name = nullptr;
  Known().origins.clear();
  if (creator) creator->index.reset();
  for (auto* child : Known().children) child->Changed();
}
