#include "PartKernel/solving/ordering/QORMfMixedGraph.h"

#include <algorithm>
#include <map>

#include "PartKernel/solving/ordering/order_trace.h"

int QORMfMixedGraph::AddVertex(const QORBaseUnknown_var& object) {
  vertices.push_back({object});
  return NumberOfVertices();
}

const QORBaseUnknown_var& QORMfMixedGraph::GetVertex(int vertex) const { return At(vertex).object; }

int QORMfMixedGraph::NumberOfVertices() const { return int(vertices.size()); }

int QORMfMixedGraph::NumberOfOrientedArcs() const { return int(oriented.size()); }

int QORMfMixedGraph::NumberOfNonOrientedArcs() const { return int(plain.size()); }

int QORMfMixedGraph::GetVertexNumber(int vertex) const { return At(vertex).level; }

int QORMfMixedGraph::AddOrientedArc(int start, int end) {
  auto isSame = [&](int arc) { return oriented[arc].start == start && oriented[arc].end == end; };
  if (std::ranges::any_of(At(start).oriented, isSame)) return NumberOfOrientedArcs();
  int arc = NumberOfOrientedArcs();
  oriented.push_back({start, end});
  At(start).oriented.push_back(arc);
  if (end != start) At(end).oriented.push_back(arc);
  return arc + 1;
}

int QORMfMixedGraph::AddNonOrientedArc(int end1, int end2) {
  int arc = NumberOfNonOrientedArcs();
  plain.push_back({end1, end2});
  for (int end : {end1, end2}) At(end).plain.push_back(arc);
  return arc + 1;
}

void QORMfMixedGraph::LinkGraph() {
  for (Vertex& vertex : vertices) vertex = {vertex.object};
  auto link = [this](const std::vector<Arc>& arcs, std::vector<int> Vertex::*links) {
    for (int i = 0; i < int(arcs.size()); ++i) {
      (At(arcs[i].start).*links).push_back(i);
      if (arcs[i].end != arcs[i].start) (At(arcs[i].end).*links).push_back(i);
    }
  };
  link(oriented, &Vertex::oriented);
  link(plain, &Vertex::plain);
}

std::vector<int> QORMfMixedGraph::GetOutVertices(int vertex) const {
  std::vector<int> ends;
  for (int arc : At(vertex).oriented)
    if (oriented[arc].start == vertex) ends.push_back(oriented[arc].end);
  return ends;
}

std::vector<int> QORMfMixedGraph::CountArcsInto() const {
  std::vector<int> counts(vertices.size() + 1);
  for (const Arc& arc : oriented) ++counts[arc.end];
  return counts;
}

// --- Cycles ---

namespace {
enum Mark : char { Unseen, OnPath, Finished, InCycle };
}

// Depth first. Where the path meets itself the cycle begins; on the way back it is marked until it closes there.
QORMfMixedGraph::Search QORMfMixedGraph::FindCycle(int vertex, std::vector<char>& marks) const {
  char& mark = marks[vertex];
  if (mark == OnPath) {
    mark = InCycle;
    return Search::OnCycle;
  }
  if (mark != Unseen) return Search::NoCycle;
  mark = OnPath;
  for (int next : GetOutVertices(vertex)) {
    Search below = FindCycle(next, marks);
    if (below == Search::NoCycle) continue;
    if (below == Search::BehindCycle || mark == InCycle) return Search::BehindCycle;
    mark = InCycle;
    return Search::OnCycle;
  }
  mark = Finished;
  return Search::NoCycle;
}

int QORMfMixedGraph::AnyCycle(QORRawCollint& found) const {
  if (oriented.empty()) return 0;
  std::vector<char> marks(vertices.size() + 1, Unseen);
  std::vector<int> into = CountArcsInto();
  for (int v = 1; v <= NumberOfVertices(); ++v)
    if (!into[v] && FindCycle(v, marks) != Search::NoCycle) break;
  int before = found.Size();
  for (int v = 1; v <= NumberOfVertices(); ++v)
    if (marks[v] == InCycle || marks[v] == Unseen) found.Append(v);
  return found.Size() > before;
}

// --- Levels and reduction ---

void QORMfMixedGraph::NumberAndEvtReduceGraph(int reduce) {
  NumberVertices();
  int orientedGroups = 0;
  std::map<int, std::vector<int>> plainGroups;
  for (int v = 1; v <= NumberOfVertices(); ++v) {
    if (!At(v).orientedGroup) Spread(v, &Vertex::orientedGroup, ++orientedGroups);
    if (!At(v).plainGroup) Spread(v, &Vertex::plainGroup, int(plainGroups.size()) + 1);
    plainGroups[At(v).plainGroup].push_back(v);
  }
  if (!reduce) return NumberVerticesOfNOG();
  for (auto& [number, members] : plainGroups) ReduceNOG(members);
}

// One more than the arcs on the longest way from a vertex that nothing precedes. Each vertex is looked at once, after
// all that precede it. There must be no cycle.
void QORMfMixedGraph::NumberVertices() {
  std::vector<int> into = CountArcsInto(), ready;
  for (int v = 1; v <= NumberOfVertices(); ++v) {
    if (into[v] || GetOutVertices(v).empty()) continue;
    At(v).level = std::max(At(v).level, 1);
    ready.push_back(v);
  }
  while (!ready.empty()) {
    int v = ready.back();
    ready.pop_back();
    for (int next : GetOutVertices(v)) {
      At(next).level = std::max(At(next).level, At(v).level + 1);
      if (!--into[next]) ready.push_back(next);
    }
  }
}

// Numbers all that arcs of the kind join, in whichever direction.
void QORMfMixedGraph::Spread(int vertex, int Vertex::*group, int number) {
  bool isOriented = group == &Vertex::orientedGroup;
  const std::vector<Arc>& arcs = isOriented ? oriented : plain;
  At(vertex).*group = number;
  for (std::vector<int> open{vertex}; !open.empty();) {
    const Vertex& at = At(open.back());
    open.pop_back();
    for (int arc : isOriented ? at.oriented : at.plain)
      for (int end : {arcs[arc].start, arcs[arc].end}) {
        if (At(end).*group) continue;
        At(end).*group = number;
        open.push_back(end);
      }
  }
}

// Those that must come after others of the group leave it; the rest becomes one vertex.
void QORMfMixedGraph::ReduceNOG(const std::vector<int>& members) {
  std::map<int, std::vector<int>> together;
  for (int v : members) together[At(v).orientedGroup].push_back(v);
  std::vector<char> leaves(vertices.size() + 1);
  for (auto& [number, related] : together)
    for (int v : SearchInfluencedVertices(related)) leaves[v] = 1;
  std::erase_if(plain, [&](const Arc& arc) { return leaves[arc.start] || leaves[arc.end]; });
  std::vector<int> left;
  std::ranges::copy_if(members, std::back_inserter(left), [&](int v) { return !leaves[v]; });
  MergeVertices(left);
}

std::vector<int> QORMfMixedGraph::SearchInfluencedVertices(const std::vector<int>& members) const {
  std::vector<char> influenced(vertices.size() + 1);
  for (int member : members.size() > 1 ? members : std::vector<int>()) {
    std::vector<char> seen(vertices.size() + 1);
    seen[member] = 1;
    for (std::vector<int> open{member}; !open.empty();) {
      int v = open.back();
      open.pop_back();
      for (int next : GetOutVertices(v)) {
        if (seen[next]) continue;
        seen[next] = 1;
        influenced[next] = 1;
        open.push_back(next);
      }
    }
  }
  std::vector<int> found;
  std::ranges::copy_if(members, std::back_inserter(found), [&](int v) { return influenced[v]; });
  return found;
}

// The first one takes over the oriented arcs of the others.
void QORMfMixedGraph::MergeVertices(const std::vector<int>& members) {
  for (int member : members)
    for (int arc : At(member).oriented)
      for (int* end : {&oriented[arc].start, &oriented[arc].end})
        if (*end == member) *end = members.front();
}

// What nothing orders belongs to the level of those that it is joined to.
void QORMfMixedGraph::NumberVerticesOfNOG() {
  std::map<int, int> highest;
  for (const Vertex& vertex : vertices) {
    int& level = highest[vertex.plainGroup];
    level = std::max({level, vertex.level, 1});
  }
  std::map<int, bool> raised;
  for (const Vertex& vertex : vertices)
    if (!vertex.level) raised[vertex.plainGroup] = true;
  for (Vertex& vertex : vertices)
    if (raised[vertex.plainGroup]) vertex.level = highest[vertex.plainGroup];
}

// --- Trace ---

void QORMfMixedGraph::Trace(int kind) const {
  if (!OrderTrace::IsOn()) return;
  OrderTrace out("graphe_mixte", "_gph");
  out.Write("\nGRAPHE MIXTE DU SOLVE COURANT :\n-----------------------------  \n");
  out.Write("\n Rappel des options possibles : \n");
  out.Write("\n   export GRAPHE_OUT_CONC=yes   : concatenation des sorties\n");
  out.Write("   export GRAPHE_TRACE_FILE=NOMFIC2  : fichier de sortie pour graphe\n");
  out.Write(std::string(37, ' ') + "(par defaut $HOME/graphe_mixte)\n\n");
  if (kind == 1) out.Write(" Avant reduction du graphe\n\n");
  if (kind == 2) out.Write(" Apres reduction du graphe\n\n");

  auto writeCount = [&](const char* what, std::size_t count) { out.Write(what + std::to_string(count) + "\n\n"); };
  writeCount("Nombre de noeuds : ", vertices.size());
  for (int v = 1; v <= NumberOfVertices(); ++v)
    out.Write(" - noeud " + std::to_string(v) + " : " + OrderTrace::NameOf(GetVertex(v)) + "\n");

  auto writeArcs = [&](const std::vector<Arc>& arcs, const char* between) {
    for (const Arc& arc : arcs)
      out.Write("   + " + std::to_string(arc.start) + between + std::to_string(arc.end) + "\n");
    out.Write("\n");
  };
  writeCount("Nombre d'arcs orienties : ", oriented.size());
  writeArcs(oriented, " --> ");
  writeCount("Nombre d'arcs non orienties : ", plain.size());
  writeArcs(plain, " --- ");

  std::vector<std::string> levels;
  for (;;) {
    std::string members;
    for (int v = 1; v <= NumberOfVertices(); ++v)
      if (At(v).level == int(levels.size()) + 1) members += std::to_string(v) + " - ";
    if (members.empty()) break;
    levels.push_back(members);
  }
  out.Write("Nombre de niveaux : " + std::to_string(levels.size()) + "\n");
  for (std::size_t i = 0; i < levels.size(); ++i)
    out.Write("  + Niveau " + std::to_string(i + 1) + " : " + levels[i] + "\n");
}
