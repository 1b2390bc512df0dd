#include "tree/QORNavigController.h"

#include <unordered_set>

#include "commands/history/turn.h"
#include "features/QORIDocEvents.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/notices/QORExtIModelEvents.h"
#include "features/notices/notices.h"
#include "features/records/Session.h"
#include "products/QORIProduct.h"
#include "products/model.h"
#include "tree/QORINavigModify.h"
#include "tree/QORNavigBox.h"
#include "tree/redraw.h"

QOR_REGISTER(QORNavigController, Implementation, "Tree")
QOR_ANSWERS(QORNavigController, QORINavigContainer)

static std::vector<QORNavigController*>& Controllers() {
  static std::vector<QORNavigController*> all;
  return all;
}

const std::vector<QORNavigController*>& QORNavigController::ControllerList() { return Controllers(); }

QORNavigController::QORNavigController(const QORString& navigationIdentifier, QORNavigBox* box)
    : identifier(navigationIdentifier), box(box) {
  qor::AnswerRedraws();
  Controllers().push_back(this);
}

QORNavigController::~QORNavigController() {
  box = nullptr;
  RemoveAll();
  std::erase(Controllers(), this);
}

// ---- nodes

// The types of nodes mirror those of the objects.
static QORMetaClass* NodeTypeOf(QORMetaClass* type) {
  if (!type || type == QORBaseUnknown::MetaObject()) return QORGraphNode::MetaObject();
  static std::unordered_map<QORMetaClass*, QORMetaClass*> known;
  if (auto found = known.find(type); found != known.end()) return found->second;
  QORMetaClass* above = NodeTypeOf(type->base);
  return known[type] = fct_RetrieveMetaObject((type->name + "_node").c_str(), Implementation, above, {}, "Tree");
}

QORNavigController::Node QORNavigController::FindOrMake(QORBaseUnknown* object, int open) {
  if (!duplicates)
    if (auto known = shown.find(object); known != shown.end()) return known->second;
  QORMetaClass* type = NodeTypeOf(object->GetMetaObject());
  if (!identifier.IsNull())
    type = fct_RetrieveMetaObject(identifier + "_node", Implementation, QORGraphNode::MetaObject(), {}, "Tree");
  Node node = features::Own(new QORGraphNode(*this, object, type, open));
  shown.emplace(object, node);
  grown = true;
  Follow(*node);
  return node;
}

void QORNavigController::Unlink(QORGraphNode& father, QORGraphNode& child) {
  std::erase(child.fathers, &father);
  DropIfLost(&child);
}

// A node to which nothing leads any more leaves the tree, with all that only it led to.
void QORNavigController::DropIfLost(const Node& node) {
  for (std::vector<Node> next{node}; !next.empty();) {
    Node lost = next.back();
    next.pop_back();
    if (lost->root || !lost->fathers.empty() || !lost->controller) continue;
    auto [first, last] = shown.equal_range(lost->object);
    shown.erase(std::find_if(first, last, [&](auto& one) { return one.second == lost; }));
    lost->controller = nullptr;
    for (const Node& child : std::exchange(lost->children, {})) {
      std::erase(child->fathers, lost);
      next.push_back(child);
    }
  }
}

void QORNavigController::Remove(QORGraphNode& node) {
  Node kept = &node;
  if (std::exchange(node.root, false)) std::erase(roots, kept);
  for (QORNavigInstance* father : std::exchange(node.fathers, {}))
    std::erase(static_cast<QORGraphNode*>(father)->children, kept);
  DropIfLost(kept);
  LayOut();
}

void QORNavigController::ForgetChildren(QORGraphNode& node) {
  node.depth = 0;
  for (const Node& child : std::exchange(node.children, {})) Unlink(node, *child);
}

void QORNavigController::Open(QORGraphNode& node, int levels) {
  std::unordered_set<QORGraphNode*> opened;
  for (std::vector<std::pair<QORGraphNode*, int>> next{{&node, levels}}; !next.empty();) {
    auto [one, depth] = next.back();
    next.pop_back();
    if (!opened.insert(one).second) continue;
    if (!one->depth || depth != 1) one->depth = depth;
    one->open = true;
    Mark(*one);
    if (depth != 1)
      for (QORGraphNode* child : one->children) next.emplace_back(child, depth - (depth > 0));
  }
  LayOut();
  Read();
}

// ---- container

void QORNavigController::Refresh() {
  for (auto& [object, node] : shown) Mark(*node);
  Read();
  LayOut();
}

void QORNavigController::AddRoot(const QORBaseUnknown_var& object) {
  if (!object || object->IsNull()) return;
  Node node = FindOrMake(object->GetImpl(), depth);
  if (std::exchange(node->root, true)) return;
  roots.push_back(node);
  Mark(*node);
  LayOut();
}

void QORNavigController::RemoveRoot(const QORBaseUnknown_var& object) {
  auto found = std::ranges::find_if(roots, [&](auto& one) { return one->object->IsEqual(object); });
  if (found == roots.end()) return;
  Node node = *found;
  roots.erase(found);
  node->root = false;
  DropIfLost(node);
  LayOut();
}

void QORNavigController::RemoveAll() {
  std::vector<Node> all;
  for (auto& [object, node] : shown) all.emplace_back(node);
  for (const Node& node : all) {  // also those that lead to each other
    node->controller = nullptr;
    node->fathers.clear();
    node->children.clear();
  }
  roots.clear();
  shown.clear();
  outdated.clear();
  LayOut();
}

void QORNavigController::LayOut() {
  if (box) box->Repaint();
}

void QORNavigController::ClearSelection() {
  for (auto& [object, node] : shown) {
    node->SetSelected(0);
    node->SetMarked(0);
  }
}

std::vector<QORNavigController::Row> QORNavigController::GetRows() {
  Read();
  std::vector<Row> rows, next;
  std::unordered_set<QORGraphNode*> passed;
  auto add = [&](const std::vector<Node>& nodes, int level) {
    for (auto node = nodes.rbegin(); node != nodes.rend(); ++node) next.push_back({*node, level});
  };
  std::vector<Node> tops = roots;  // a root below another one comes last, in case that one is below it too
  std::ranges::stable_partition(tops, [](const Node& root) { return root->fathers.empty(); });
  add(tops, 0);
  while (!next.empty()) {
    Row row = next.back();
    next.pop_back();
    if (!passed.insert(row.node).second) continue;
    if (row.node->container && !row.node->HasChildren()) continue;
    rows.push_back(row);
    if (row.node->open) add(row.node->children, row.level + 1);
  }
  return rows;
}

QORListValQORBaseUnknown_var QORNavigController::GetAssociatedElements(const QORBaseUnknown_var& object) {
  QORListValQORBaseUnknown_var nodes;
  if (!object) return nodes;
  Read();
  auto [first, last] = shown.equal_range(object->GetImpl());
  for (; first != last; ++first) nodes.Append(first->second);
  return nodes;
}

// ---- reading

void QORNavigController::Mark(QORGraphNode& node) {
  // In a tree, what a father lists as it is to be asked holds only until he is read again. It is read right after him,
  // and where he is shown once more, he hears of his changes there too.
  QORGraphNode* first = &node;
  while (duplicates && first->standing && first->GetFather()) {
    auto* father = static_cast<QORGraphNode*>(first->GetFather());
    if (reading && father->object->GetImpl() == reading->object->GetImpl()) return;
    first = father;
  }
  if (!std::exchange(first->outdated, true)) outdated.emplace(first->level, first);
}

namespace {
// Sets a value until the end of the block.
template <class T>
struct Restore {
  Restore(T& place, T during) : place(place), before(std::exchange(place, during)) {}

  ~Restore() { place = before; }

  T &place, before;
};
}  // namespace

// A product is shown as an occurrence; what changes is its component or its reference.
static bool Concerns(QORBaseUnknown* changed, QORBaseUnknown* shown) {
  products::Feature* product = products::RecordOf(shown);
  return product && (&products::Behind(*product) == changed || &products::ReferenceOf(*product) == changed);
}

void QORNavigController::Redraw(QORBaseUnknown* object) {
  if (!object) return;
  object = object->GetImpl();
  auto [first, last] = shown.equal_range(object);
  for (; first != last; ++first) Mark(*first->second);
  products::Feature* product = products::RecordOf(object);
  if (!product || &products::Behind(*product) != product) return;
  for (auto& [other, node] : shown)
    if (Concerns(object, node->object)) Mark(*node);
}

// Deleted objects go first: nobody is asked who may still know them. What gets marked meanwhile is read in the same go.
void QORNavigController::Read() {
  std::uint64_t changes = features::Session::Get().changes;
  if (busy || (outdated.empty() && seen == changes)) return;
  Restore whenDone(busy, true);
  seen = changes;
  RemoveDead();
  while (!outdated.empty()) {
    Node node = outdated.begin()->second;
    outdated.erase(outdated.begin());
    if (!std::exchange(node->outdated, false) || !node->controller) continue;
    Restore afterNode(reading, (QORGraphNode*)node);
    Restore afterLook(depth, node->depth);
    qor::Guarded([&] { ReadNode(*node); });
  }
  LayOut();
}

// Fathers may list others now, such as a sketch that was seen below its shape.
void QORNavigController::RemoveDead() {
  std::vector<Node> dead;
  for (auto& [object, node] : shown)
    if (node->object->IsNull()) dead.push_back(node);
  for (const Node& node : dead) {
    if (!node->controller) continue;
    for (QORNavigInstance* father : node->fathers) Mark(static_cast<QORGraphNode&>(*father));
    Remove(*node);
  }
}

bool QORNavigController::IsPartOfComponent(const QORGraphNode& node) {
  const QORIProduct_var component = QORBaseUnknown_var(node.GetFather() ? node.GetFather()->GetReference() : nullptr);
  return component && component->FatherOf() && QORBaseUnknown_var(component->ContentOf(0)) == node.object;
}

void QORNavigController::ReadNode(QORGraphNode& node) {
  if (node.object->IsNull()) return Remove(node);
  QORINavigateObject_var content = node.standing ? node.standing : QORINavigateObject_var(node.object);
  std::unique_ptr<QORListValQORUnicodeString> lines(content ? content->GetIdentificators() : nullptr);
  std::unique_ptr<QORListValQORBaseUnknown_var> objects(content ? content->GetChildren() : nullptr);
  node.SetIdentificators(lines ? *lines : QORListValQORUnicodeString());
  node.expects = objects && objects->Size();

  if (QORINavigModify_var look = QORBaseUnknown_var(&node)) look->UpdateElem(&node);
  if (!std::exchange(node.known, true)) {
    node.depth = depth;
    node.open |= depth != 0 && !IsPartOfComponent(node);
  }
  if (node.controller && (node.open || !node.children.empty()))
    Match(node, objects ? *objects : QORListValQORBaseUnknown_var());
}

// Children that were there keep their nodes, and with them what the user opened and closed below.
void QORNavigController::Match(QORGraphNode& father, const QORListValQORBaseUnknown_var& objects) {
  std::unordered_map<const QORBaseUnknown*, Node> former;
  for (const Node& child : std::exchange(father.children, {})) former.emplace(child->object, child);
  std::unordered_set<const QORBaseUnknown*> listed;  // what comes again is left out
  if (duplicates)  // a ring would have no end: objects of a damaged document can hold each other
    for (QORNavigInstance* above = &father; above; above = above->GetFather()) listed.insert(above->GetReference());
  for (const auto& object : objects) {
    if (!object || !listed.insert(object->GetImpl()).second) continue;
    auto known = former.find(object->GetImpl());
    Node child =
        known != former.end() ? known->second : FindOrMake(object->GetImpl(), father.depth - (father.depth > 0));
    if (known != former.end()) {
      former.erase(known);
    } else {
      if (child->fathers.empty() && !child->root) child->level = father.level + 1;
      child->fathers.push_back(&father);
    }
    father.children.push_back(child);
    auto* standing = dynamic_cast<QORINavigateObject*>((QORBaseUnknown*)object);
    child->standing = standing;
    bool again = !child->known || (duplicates && standing);
    if (again && !std::exchange(child->outdated, true)) outdated.emplace(child->level, child);
  }
  for (auto& [object, child] : former) Unlink(father, *child);
}

// ---- the model

// Notices climb from child to father; a node minds those about its own object.
void QORNavigController::Follow(QORGraphNode& node) {
  QORIModelEvents_var events(node.object);
  if (QORNotificationDispatcher* dispatcher = events ? events->GetDispatcher() : nullptr) {
    auto hear = [&node](const char*, void*, QORNotification* notification, void*, long) {
      auto* about = dynamic_cast<QORModelEntityNotification*>(notification);
      auto* creation = dynamic_cast<QORCreate*>(notification);
      QORBaseUnknown* changed = creation ? creation->GetFather() : about ? about->GetObject() : nullptr;
      if (changed && changed->GetImpl() == node.object && node.controller) node.controller->Mark(node);
    };
    qor::Subscribe(qor::Unknown(&node), dispatcher, QORNotificationDispatcher::GetConnexion(), hear, nullptr);
  }
  FollowDocument(QORDocument::Of(node.object));
  // Components are listed in the document of the product that a component stands for.
  if (products::Feature* product = products::RecordOf(node.object))
    FollowDocument(QORDocument::Of(&products::ReferenceOf(*product)));
}

void QORNavigController::FollowDocument(const QORBaseUnknown_var& document) {
  QORIDocEvents_var events = document;
  if (!events || IsSubscribed(qor::Unknown(this), document, events->GetAfterUndoRedoEvent())) return;
  for (const char* event : {events->GetAfterUndoRedoEvent(), events->GetPasteEvent()})
    AddCallback(this, document, event, &QORNavigController::OnTouched);
}

void QORNavigController::OnTouched(const char*, void*, QORNotification* notification, void*, long) {
  if (auto* told = dynamic_cast<QORSpecNotification*>(notification))
    for (const auto& touched : told->GivePath()) {
      QORISpecObject_var feature = touched;
      Redraw(touched);
      if (feature) Redraw(feature->GetFeatContainer());  // of those that list their content
      // What is not shown itself, such as whether a constraint is active, may change the look of what it belongs to.
      while (feature && !shown.contains(feature->GetImpl())) feature = feature->GetFather();
      if (feature) Redraw(feature);
    }
}
