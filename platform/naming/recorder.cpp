#include "naming/recorder.h"

#include <algorithm>

#include "geometry/QORCell.h"
#include "naming/QORReportAccess.h"
#include "naming/QORReportNamingStructure.h"
#include "naming/check.h"
#include "naming/graph_content.h"

namespace qor::naming {
namespace {
constexpr const char* ExtrudedFrom = "ExtrudedFrom";  // the one role whose players are fathers

// The body that GetNumFromTopo speaks of, as long as it is being recorded.
const ScopeIndex* recorded = nullptr;

struct Recording {
  explicit Recording(const ScopeIndex& index) { recorded = &index; }

  ~Recording() { recorded = nullptr; }
};

bool Bounds(const QORCell_var& edge, const QORCell_var& face) { return face->boundary().Locate(edge) != 0; }

bool IsWithin(const QORBrpObject* node, const QORBrpObject* face) {
  if (!node) return false;
  auto &names = node->Origins(), &all = face->Origins();
  return std::all_of(names.begin(), names.end(),
                     [&](auto* name) { return std::find(all.begin(), all.end(), name) != all.end(); });
}
}  // namespace

Recorder::Recorder(QORBrpGraph& graph, QORReportAppliElt& result, const Inputs& inputs, const Journal& journal,
                   Naming naming)
    : graph(graph), result(result), inputs(inputs), journal(journal), naming(naming) {}

int Recorder::PositionOf(const Object& cell) {
  int at = recorded ? recorded->Find(cell) : -1;
  if (at < 0) return 0;
  auto isAlike = [&](auto& other) { return other.dimension == recorded->cells[std::size_t(at)].dimension; };
  return 1 + int(std::count_if(recorded->cells.begin(), recorded->cells.begin() + at, isAlike));
}

void Recorder::Record() {
  int feature = result.GetScope() ? result.GetScope()->GetAssociatedFeature() : result.GetNumber();
  auto scopes = graph.content->scopes.size(), nodes = graph.content->nodes.size();
  scope = graph.NewScope(feature);
  try {
    graph.Associate(scope, result.GetObject());
    index = std::make_unique<ScopeIndex>(*scope);
    Recording recording(*index);
    NameCells();
    index->Enter(*scope);
    NameJoints();
    if (!scope->joints.Get().empty()) index->Enter(*scope);
  } catch (...) {
    graph.Discard(scopes, nodes);
    throw;
  }
  scope->index = std::move(index);
  if (auto* old = graph.FindScope(feature)) graph.Change(old, QORBrpScope::Passive);
  graph.Change(scope, QORBrpScope::Active);
  graph.ForgetUnreachable();
}

// Nodes.

void Recorder::NameCells() {
  std::vector<std::pair<const QORCell_var*, Nodes>> sources;  // of the cells that need a node made
  std::map<const QORBrpObject*, int> uses;
  std::vector<QORBrpObject*> listed;
  for (auto& cell : index->cells) {
    if (!cell.HasName()) continue;
    // The journal goes first: the lower border of a sheet is the edge of the profile, which has a node of its own.
    auto* untouched = journal.Making(cell.cell).empty() ? inputs.NodeOf(cell.cell) : nullptr;
    if (naming == Naming::Abroad) untouched = nullptr;
    listed.push_back(untouched);
    if (untouched) continue;
    sources.emplace_back(&cell.cell, NodesOf(SourcesOf(cell.cell)));
    for (auto* node : sources.back().second) ++uses[node];
  }
  auto source = sources.begin();
  for (auto*& node : listed) {
    if (node) continue;
    auto& [cell, nodes] = *source++;
    if (nodes.empty()) {
      node = NewNode(QORBrpObject::Generation, {}, ExternalName(*cell));
    } else {
      // What was made here becomes the face's own node, unless several faces are parts of it.
      bool isOwn = nodes.size() == 1 && nodes[0]->creator == scope && uses[nodes[0]] == 1;
      node = isOwn ? nodes[0] : NewNode(QORBrpObject::Modification, nodes);
    }
    graph.Associate(node, *cell);
  }
  for (auto* node : listed) scope->AddToScope(node, 0);
}

QORBrpObject* Recorder::NewNode(QORBrpObject::Kind kind, Nodes parents, const std::optional<QORString>& name) {
  auto* node = graph.NewNode(scope);
  node->kind = kind;
  node->SetParents(std::move(parents));
  if (name) {
    node->named = true;
    node->Known().shortName = *name;
  }
  return node;
}

QORString Recorder::ExternalName(const Object& cell) const {
  std::unique_ptr<QORString> name(result.GetExternalName(cell));
  if (!inputs.AreKnown()) return *name;
  // The operation should have told where this comes from. The name must not be that of the start or end of a sweep.
  Tell("*** no source in the journal of #" + std::to_string(result.GetNumber()) + " for " + name->Characters() +
       " ***");
  return QORString("x") + *name;
}

// What a cell comes from.

Recorder::Strands Recorder::SourcesOf(const Object& object) const {
  std::vector<Object> way;
  return journal.Making(object).empty() ? Reach(object, way) : Trace(object, way);
}

Recorder::Strands Recorder::Trace(const Object& object, std::vector<Object>& way) const {
  auto& items = journal.Making(object);
  way.push_back(object);
  Strands strands;
  if (std::any_of(items.begin(), items.end(), [](auto* item) { return item->isCreation; })) {
    strands = MakeStrand(object, items, way);
  } else {
    for (auto* item : items)
      for (auto& before : item->before)
        for (auto& strand : Reach(before, way)) strands.push_back(strand);
  }
  way.pop_back();
  return strands;
}

// An operand's node ends the way. So does an operation that leaves an object the same and still makes it something new.
Recorder::Strands Recorder::Reach(const Object& object, std::vector<Object>& way) const {
  auto* key = inputs.KeyOf(object);
  if (auto* node = inputs.NodeOf(object)) return {{.node = node, .key = key}};
  Strands around;
  for (auto* node : inputs.NodesAround(object)) around.push_back({.node = node, .key = key});
  if (around.empty() && key) around.push_back({.key = key});
  if (!around.empty()) return around;
  bool isOnWay = std::find(way.begin(), way.end(), object) != way.end();
  return isOnWay ? Strands() : Trace(object, way);
}

// Its short name is the number in the journal, else what an earlier step gave, else that of the role of its source. No
// strand when it was made from things that nobody knows.
Recorder::Strands Recorder::MakeStrand(const Object& object, const std::vector<const JournalItem*>& items,
                                       std::vector<Object>& way) const {
  Strand strand{.made = object->GetImpl()};
  bool isKnown = false;
  std::optional<QORString> earlier, ofRole;
  for (auto* item : items) {
    if (item->info && !strand.name) strand.name = QORString(std::to_string(*item->info));
    isKnown |= item->before.empty();
    for (auto& before : item->before)
      for (auto& source : Reach(before, way)) {
        isKnown = true;
        if (source.name) earlier = source.name;
        if (source.key) ofRole = NameOfRole(*source.key);
        if (source.node && (!source.key || *source.key == ExtrudedFrom)) AddOnce(strand.fathers, source.node);
        for (auto* father : source.fathers) AddOnce(strand.fathers, father);
      }
  }
  if (!strand.name) strand.name = earlier ? earlier : ofRole;
  return isKnown ? Strands{strand} : Strands();
}

std::optional<QORString> Recorder::NameOfRole(const QORUnicodeString& key) const {
  auto* structure = dynamic_cast<QORReportNamingStructure*>(&result);
  return structure ? std::optional(structure->GetReportName(key)) : std::nullopt;
}

Recorder::Nodes Recorder::NodesOf(const Strands& strands) {
  Nodes nodes;
  for (auto& strand : strands)
    for (auto* node : NodesOf(strand)) AddOnce(nodes, node);
  return nodes;
}

// What the operation made has no cell yet: it may still be cut or merged on the way to the result.
Recorder::Nodes Recorder::NodesOf(const Strand& strand) {
  if (!strand.made && !strand.node) return {};
  if (!strand.made) return {naming == Naming::Abroad ? Carry(strand.node) : strand.node};
  auto known = made.find(strand.made);
  return known != made.end() ? known->second : made[strand.made] = MakeNodes(strand);
}

Recorder::Nodes Recorder::MakeNodes(const Strand& strand) {
  auto* source = strand.fathers.size() == 1 ? strand.fathers[0] : nullptr;
  if (source && naming == Naming::AsBefore) return {Renew(source)};
  std::vector<Nodes> sources{strand.fathers};
  if (source && source->Origins().size() > 1) {  // from one merged face comes a face for each of its names
    sources.clear();
    for (auto* name : source->Origins()) sources.push_back({name});
  }
  Nodes nodes;
  for (auto& fathers : sources) {
    nodes.push_back(MakeNode(fathers, strand.name));
    for (auto* father : fathers)
      for (auto* name : father->Origins()) AddOnce(images[name], nodes.back());
  }
  return nodes;
}

QORBrpObject* Recorder::MakeNode(Nodes fathers, const std::optional<QORString>& name) {
  if (naming == Naming::AsMade) return NewNode(QORBrpObject::Generation, fathers, name);
  bool isImage = fathers.size() == 1;
  if (naming == Naming::Abroad) {
    for (auto*& father : fathers) father = Carry(father);
    if (isImage) return fathers[0];
  }
  return NewNode(isImage ? QORBrpObject::Covering : QORBrpObject::Generation, fathers);
}

QORBrpObject* Recorder::Carry(QORBrpObject* source) {
  auto [known, isNew] = renewed.try_emplace(source);
  if (!isNew) return known->second;
  Nodes parents;
  for (auto* parent : source->Known().parents) parents.push_back(Carry(parent));
  bool isModification = source->kind == QORBrpObject::Modification && !parents.empty();
  auto name = QORString(NameAbroad(source->tag, source->Known().shortName.Characters()));
  auto* node =
      isModification ? NewNode(QORBrpObject::Modification, parents) : NewNode(QORBrpObject::Generation, parents, name);
  return renewed[source] = node;
}

// What the source's own result made is made again, so that the old result is not needed any more.
QORBrpObject* Recorder::Renew(QORBrpObject* source) {
  if (!inputs.Has(source->creator)) return source;
  auto [known, isNew] = renewed.try_emplace(source);
  if (!isNew) return known->second;
  Nodes parents;
  for (auto* parent : source->Known().parents) parents.push_back(Renew(parent));
  auto* node = NewNode(source->kind, parents, source->named ? std::optional(source->Known().shortName) : std::nullopt);
  images[source].push_back(node);
  return renewed[source] = node;
}

// Joints.

void Recorder::NameJoints() {
  auto& joints = scope->joints.Edit();
  auto isMerged = [](const QORBrpObject* node) { return node && node->Origins().size() > 1; };
  for (auto& edge : index->cells) {
    if (edge.type != CellType::InnerEdge || edge.bounded.size() != 2) continue;
    auto &first = index->cells[std::size_t(edge.bounded[0])], &second = index->cells[std::size_t(edge.bounded[1])];
    if (!isMerged(first.node) && !isMerged(second.node)) continue;
    Inputs::Pairs found, pairs;
    Meet(edge.cell, first.cell, second.cell, false, found);
    Nodes ofFirst, ofSecond;
    for (auto [a, b] : found) {
      if (IsWithin(b, first.node) || IsWithin(a, second.node)) std::swap(a, b);
      bool isFirst = IsWithin(a, first.node), isSecond = IsWithin(b, second.node);
      if (isFirst) AddOnce(ofFirst, a);
      if (isSecond) AddOnce(ofSecond, b);
      if (isFirst && isSecond) AddOnce(pairs, {a, b});
    }
    if (ofFirst.empty() && ofSecond.empty()) continue;
    // A face that came to the edge later has no past with the other one.
    if (ofFirst.empty()) ofFirst.push_back(first.node);
    if (ofSecond.empty()) ofSecond.push_back(second.node);
    if (pairs.empty())
      for (auto* a : ofFirst)
        for (auto* b : ofSecond) pairs.push_back({a, b});
    QORIZRKObject_var geometric = edge.cell;
    joints.push_back({{geometric->tag(), edge.cell}, {first.node, second.node}, std::move(pairs)});
  }
  joints.shrink_to_fit();
}

// Goes back with an edge to where it was made, or to an operand that knows what meets there.
void Recorder::Meet(const QORCell_var& edge, const QORCell_var& first, const QORCell_var& second, bool isImage,
                    Inputs::Pairs& pairs) {
  auto add = [&](QORBrpObject* a, QORBrpObject* b) {
    if (!isImage) return pairs.push_back({a, b});
    for (auto* imageOfA : ImagesOf(a))
      for (auto* imageOfB : ImagesOf(b)) pairs.push_back({imageOfA, imageOfB});
  };
  auto known = inputs.PairsOf(edge);
  for (auto& [a, b] : known) add(a, b);
  if (!known.empty()) return;

  // A face as it was when the edge, or what it comes from, bounded it: the earliest such state, before faces merged.
  std::function<QORCell_var(const QORCell_var&, const QORCell_var&)> earlier = [&](const QORCell_var& face,
                                                                                   const QORCell_var& of) {
    for (auto* item : face ? journal.Making(face) : std::vector<const JournalItem*>())
      for (QORCell_var before : item->before)
        if (before && !item->isCreation && !(before == face))
          if (auto found = earlier(before, of)) return found;
    return face && Bounds(of, face) ? face : QORCell_var();
  };
  bool isMade = false;
  for (auto* item : journal.Making(edge))
    for (QORCell_var before : item->before)
      if (before && before->GetDimension() == 1 && !(before == edge)) {
        isMade = true;
        Meet(before, earlier(first, before), earlier(second, before), isImage || item->isCreation, pairs);
      }
  QORCell_var faces[] = {earlier(first, edge), earlier(second, edge)};
  if (isMade) return;
  auto nodesOf = [&](auto& face) { return face ? NodesOf(SourcesOf(face)) : Nodes{nullptr}; };
  for (auto* a : nodesOf(faces[0]))
    for (auto* b : nodesOf(faces[1])) {
      auto shared = inputs.PairsBetween(a, b);
      if (shared.empty()) shared.push_back({a, b});
      for (auto& [x, y] : shared) add(x, y);
    }
}

// The nodes made here from those of an operand; itself when its names are kept.
Recorder::Nodes Recorder::ImagesOf(const QORBrpObject* node) const {
  if (!node) return {nullptr};
  Nodes found;
  for (auto* name : node->Origins()) {
    auto image = images.find(name);
    if (image == images.end())
      found.push_back(name);
    else
      for (auto* made : image->second) AddOnce(found, made);
  }
  return found;
}
}  // namespace qor::naming

int QORReportTopoAccess::GetNumFromTopo(const QORBaseUnknown_var& cell) {
  return qor::naming::Recorder::PositionOf(cell);
}
