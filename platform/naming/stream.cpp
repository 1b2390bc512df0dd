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
      for (auto& joint : scope->joints)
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
    to.Put(int(scope->joints.size()));
    for (auto& joint : scope->joints) {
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

void QORBrpGraph::Read(const char* block, int length) {
  Empty();
  // Nodes outlive a deleted scope that made them. It is not saved, so they get another one that is as empty.
  std::map<int, QORBrpScope*> deleted;
  auto keepDeleted = [&] {
    for (auto& [feature, scope] : deleted) content->scopes.push_back(scope);
  };
  try {
    BlockReader from(block, length);
    if (from.Take() != Magic || from.Take() != Version) BlockReader::Refuse();
    int next = from.TakeNumber(), current = from.Take();

    auto& scopes = content->scopes;
    auto& nodes = content->nodes;
    std::vector<QORBrpScope::State> states;
    auto search = [](auto& all, int element) {
      auto found = std::lower_bound(all.begin(), all.end(), element,
                                    [](auto* object, int number) { return int(object->element) < number; });
      return found == all.end() || int((*found)->element) != element ? nullptr : *found;
    };
    auto find = [&](auto& all, int element) {
      auto* found = search(all, element);
      if (!found) BlockReader::Refuse();
      return found;
    };
    // Numbers grow, so none comes twice and parents are always there already.
    auto takeElement = [&](auto& all) {
      int element = from.TakeNumber();
      if (element >= next || search(scopes, element)) BlockReader::Refuse();
      if (!all.empty() && element <= int(all.back()->element)) BlockReader::Refuse();
      content->next = unsigned(element);
    };
    auto takeObjects = [&](QORBrpRoot* root) {
      for (int i = from.TakeCount(4); i--;) {
        int tag = from.Take();
        root->objects.push_back({tag, {}});
        content->standsFor[tag].push_back(root);
      }
    };
    for (int i = from.TakeCount(16); i--;) {
      takeElement(scopes);
      auto* scope = NewScope(from.Take());
      int state = from.Take();
      if (state != QORBrpScope::Active && state != QORBrpScope::Passive) BlockReader::Refuse();
      states.push_back(QORBrpScope::State(state));
      takeObjects(scope);
    }
    auto findDeleted = [&](int feature) {
      auto*& scope = deleted[feature];
      if (!scope) scope = new QORBrpScope(this, 0, feature);
      scope->state = QORBrpScope::Deleted;
      return scope;
    };
    for (int i = from.TakeCount(32); i--;) {
      takeElement(nodes);
      int creator = from.Take(), tag = from.Take(), kind = from.Take();
      if (kind < QORBrpObject::Modification || kind > QORBrpObject::Covering) BlockReader::Refuse();
      bool isNamed = from.Take() != 0;
      auto name = from.TakeText();
      std::vector<QORBrpObject*> parents;
      for (int j = from.TakeCount(4); j--;) parents.push_back(find(nodes, from.Take()));

      auto* node = new QORBrpObject(this, content->next, creator ? find(scopes, creator) : findDeleted(tag), tag);
      nodes.push_back(node);
      node->kind = QORBrpObject::Kind(kind);
      node->named = isNamed;
      node->Known().shortName = name;
      node->SetParents(std::move(parents));
      takeObjects(node);
    }
    for (auto* scope : scopes) {
      for (int i = from.TakeCount(4); i--;) scope->AddToScope(find(nodes, from.Take()), 0);
      for (int i = from.TakeCount(16); i--;) {
        auto& joint = scope->joints.emplace_back();
        joint.edge.tag = from.Take();
        for (auto*& side : joint.sides) side = find(nodes, from.Take());
        joint.pairs.resize(std::size_t(from.TakeCount(8)));
        for (auto& pair : joint.pairs)
          for (auto*& node : pair) node = find(nodes, from.Take());
      }
    }
    if (!from.IsAtEnd()) BlockReader::Refuse();
    for (std::size_t i = 0; i < states.size(); ++i) SetState(scopes[i], states[i]);
    content->current = current ? find(scopes, current) : nullptr;
    content->next = unsigned(next);
    keepDeleted();
  } catch (...) {
    keepDeleted();
    Empty();
    throw;
  }
}
