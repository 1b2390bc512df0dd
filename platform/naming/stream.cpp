// Saving a naming graph and reading it back. Everything goes in the order of element numbers, so that what was read is
// written again byte by byte. Numbers have 32 bits, low octets first; lists and texts begin with their length.
#include <algorithm>
#include <cstring>
#include <map>
#include <unordered_set>

#include "naming/QORReportErrors.h"
#include "naming/graph_content.h"
#include "naming/index.h"

namespace {
constexpr int Magic = 0x474e5147, Version = 1;

class BlockWriter {
 public:
  std::string out;

  void Put(int number) {
    auto bits = unsigned(number);
    out.append({char(bits), char(bits >> 8), char(bits >> 16), char(bits >> 24)});
  }

  void Put(const std::string& text) {
    Put(int(text.size()));
    out += text;
  }

  void Put(const QORBrpRoot* object) { Put(object ? int(object->GetBrpEle()) : 0); }

  void Put(const qor::naming::Associated& associated) { Put(associated.tag); }

  template <class T>
  void Put(const std::vector<T>& list) {
    Put(int(list.size()));
    for (auto& item : list) Put(item);
  }
};

// A block may come from a damaged document: nothing in it is believed.
class BlockReader {
 public:
  BlockReader(const char* block, int length) : at(block), end(block + std::max(length, 0)) {}

  [[noreturn]] static void Refuse() { qor::Raise(new QORReportInternalError("damaged naming graph")); }

  bool IsAtEnd() const { return at == end; }

  int Take() {
    if (end - at < 4) Refuse();
    unsigned number = 0;
    for (int i = 4; i--;) number = number << 8 | static_cast<unsigned char>(at[i]);
    at += 4;
    return int(number);
  }

  int TakeNumber() {  // above 0
    int number = Take();
    if (number < 1) Refuse();
    return number;
  }

  int TakeCount(int size) {  // of things that take at least so many bytes each
    int count = Take();
    if (count < 0 || count > (end - at) / size) Refuse();
    return count;
  }

  std::string TakeText() {
    int length = TakeCount(1);
    at += length;
    return {at - length, at};
  }

 private:
  const char *at, *end;
};

bool ComesFirst(const QORBrpRoot* a, const QORBrpRoot* b) { return a->GetBrpEle() < b->GetBrpEle(); }
}  // namespace

// Active scopes, and those that they need: nodes keep their ancestors, and these the scopes that made them.
void QORBrpGraph::Write(char*& block, int& length) const {
  std::unordered_set<const QORBrpRoot*> known;
  std::vector<QORBrpScope*> scopes;
  std::vector<QORBrpObject*> nodes;
  auto add = [&](auto& list, auto* object) {
    if (object && !object->IsDeleted() && known.insert(object).second) list.push_back(object);
  };
  for (auto* scope : content->scopes)
    if (scope->state == QORBrpScope::Active) add(scopes, scope);
  for (std::size_t nextScope = 0, nextNode = 0; nextScope < scopes.size() || nextNode < nodes.size();) {
    if (nextScope < scopes.size()) {
      auto* scope = scopes[nextScope++];
      for (auto* node : scope->nodes) add(nodes, node);
      for (auto& joint : scope->joints.Copy())
        for (auto& pair : joint.pairs)
          for (auto* node : pair) add(nodes, node);
    } else {
      auto* node = nodes[nextNode++];
      for (auto* parent : node->Known().parents) add(nodes, parent);
      add(scopes, node->creator);
    }
  }
  std::sort(scopes.begin(), scopes.end(), ComesFirst);
  std::sort(nodes.begin(), nodes.end(), ComesFirst);

  BlockWriter to;
  to.Put(Magic);
  to.Put(Version);
  to.Put(int(content->next));
  to.Put(known.count(content->current) ? content->current : nullptr);
  to.Put(int(scopes.size()));
  for (auto* scope : scopes) {
    to.Put(scope);
    to.Put(scope->feature);
    to.Put(scope->state);
    to.Put(scope->objects);
  }
  to.Put(int(nodes.size()));
  for (auto* node : nodes) {
    to.Put(node);
    to.Put(known.count(node->creator) ? node->creator : nullptr);
    to.Put(node->tag);
    to.Put(node->kind);
    to.Put(node->named);
    to.Put(node->Known().shortName.Characters());
    to.Put(node->Known().parents);
    to.Put(node->objects);
  }
  for (auto* scope : scopes) {
    to.Put(scope->nodes);
    auto joints = scope->joints.Copy();
    to.Put(int(joints.size()));
    for (auto& joint : joints) {
      to.Put(joint.edge);
      for (auto* side : joint.sides) to.Put(side);
      to.Put(int(joint.pairs.size()));
      for (auto& pair : joint.pairs)
        for (auto* node : pair) to.Put(node);
    }
  }
  length = int(to.out.size());
  block = new char[to.out.size()];
  std::memcpy(block, to.out.data(), to.out.size());
}

// Takes up a block in the order of Write. Numbers grow within scopes and nodes, so none comes twice, and parents are
// always there before their children. Scopes stay passive until all that they hold is read.
class QORBrpGraph::Content::Reader {
 public:
  Reader(QORBrpGraph& graph, const char* block, int length)
      : graph(graph), content(*graph.content), from(block, length) {}

  Reader(const Reader&) = delete;
  Reader& operator=(const Reader&) = delete;

  // The graph frees them like the others, but their numbers are in no order: none is looked for any more.
  ~Reader() {
    for (auto& [feature, scope] : deleted) content.scopes.push_back(scope);
  }

  void Read() {
    if (from.Take() != Magic || from.Take() != Version) BlockReader::Refuse();
    next = from.TakeNumber();
    int current = from.Take();
    for (int i = from.TakeCount(16); i--;) ReadScope();
    for (int i = from.TakeCount(32); i--;) ReadNode();
    for (auto* scope : content.scopes) ReadMembers(*scope);
    if (!from.IsAtEnd()) BlockReader::Refuse();
    for (std::size_t i = 0; i < states.size(); ++i) graph.SetState(content.scopes[i], states[i]);
    content.current = current ? Find(content.scopes, current) : nullptr;
    content.next = unsigned(next);
  }

 private:
  template <class T>
  static T* Search(const std::vector<T*>& all, int element) {
    auto found = std::lower_bound(all.begin(), all.end(), element,
                                  [](auto* object, int number) { return int(object->element) < number; });
    return found == all.end() || int((*found)->element) != element ? nullptr : *found;
  }

  template <class T>
  static T* Find(const std::vector<T*>& all, int element) {
    auto* found = Search(all, element);
    if (!found) BlockReader::Refuse();
    return found;
  }

  // The next scope or node that is made gets this number.
  template <class T>
  void TakeElement(const std::vector<T*>& all) {
    int element = from.TakeNumber();
    if (element >= next || Search(content.scopes, element)) BlockReader::Refuse();
    if (!all.empty() && element <= int(all.back()->element)) BlockReader::Refuse();
    content.next = unsigned(element);
  }

  void ReadObjects(QORBrpRoot* root) {
    for (int i = from.TakeCount(4); i--;) {
      int tag = from.Take();
      root->objects.push_back({tag, {}});
      content.standsFor[tag].push_back(root);
    }
  }

  void ReadScope() {
    TakeElement(content.scopes);
    auto* scope = graph.NewScope(from.Take());
    int state = from.Take();
    if (state != QORBrpScope::Active && state != QORBrpScope::Passive) BlockReader::Refuse();
    states.push_back(QORBrpScope::State(state));
    ReadObjects(scope);
  }

  // Nodes outlive a deleted scope that made them. It is not saved, so they get another one that is as empty.
  QORBrpScope* FindDeleted(int feature) {
    auto*& scope = deleted[feature];
    if (!scope) scope = new QORBrpScope(&graph, 0, feature);
    scope->state = QORBrpScope::Deleted;
    return scope;
  }

  void ReadNode() {
    TakeElement(content.nodes);
    int creator = from.Take(), tag = from.Take(), kind = from.Take();
    if (kind < QORBrpObject::Modification || kind > QORBrpObject::Covering) BlockReader::Refuse();
    bool isNamed = from.Take() != 0;
    auto name = from.TakeText();
    std::vector<QORBrpObject*> parents;
    for (int i = from.TakeCount(4); i--;) parents.push_back(Find(content.nodes, from.Take()));

    auto* scope = creator ? Find(content.scopes, creator) : FindDeleted(tag);
    auto* node = new QORBrpObject(&graph, content.next, scope, tag);
    content.nodes.push_back(node);
    node->kind = QORBrpObject::Kind(kind);
    node->named = isNamed;
    node->Known().shortName = name;
    node->SetParents(std::move(parents));
    ReadObjects(node);
  }

  void ReadMembers(QORBrpScope& scope) {
    for (int i = from.TakeCount(4); i--;) scope.AddToScope(Find(content.nodes, from.Take()), 0);
    for (int i = from.TakeCount(16); i--;) {
      auto& joint = scope.joints.Edit().emplace_back();
      joint.edge.tag = from.Take();
      for (auto*& side : joint.sides) side = Find(content.nodes, from.Take());
      joint.pairs.resize(std::size_t(from.TakeCount(8)));
      for (auto& pair : joint.pairs)
        for (auto*& node : pair) node = Find(content.nodes, from.Take());
    }
  }

  QORBrpGraph& graph;
  Content& content;
  BlockReader from;
  int next = 0;                            // above all numbers
  std::vector<QORBrpScope::State> states;  // of the scopes, once all is read
  std::map<int, QORBrpScope*> deleted;     // by the number of their feature
};

void QORBrpGraph::Read(const char* block, int length) {
  Empty();
  try {
    Content::Reader(*this, block, length).Read();
  } catch (...) {
    Empty();
    throw;
  }
}
