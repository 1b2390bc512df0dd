#pragma once
// Puts constraints into levels. Each constraint is a vertex. An oriented arc leads from one that must be solved before
// the other, a plain arc joins two that belong to the same level. Vertices and arcs are numbered from 1.
//
// Fill the graph, then call LinkGraph and AnyCycle. Reduce it, which makes one vertex of all that belong together, and
// call both again: that is where a cycle between levels shows. The second numbering gives the levels.
#include <vector>

#include "system/component.h"
#include "system/lists.h"

class QORMfMixedGraph {
 public:
  int AddVertex(const QORBaseUnknown_var& object);
  const QORBaseUnknown_var& GetVertex(int vertex) const;
  int NumberOfVertices() const;
  int AddOrientedArc(int start, int end);  // once for the same ends; answers how many there are
  int NumberOfOrientedArcs() const;
  int AddNonOrientedArc(int end1, int end2);
  int NumberOfNonOrientedArcs() const;

  void LinkGraph();                             // forgets the levels
  int AnyCycle(QORRawCollint& vertices) const;  // adds those on the cycle, and those that the search never reached
  void NumberAndEvtReduceGraph(int reduce);
  int GetVertexNumber(int vertex) const;  // its level from 1; 0: nothing orders it

  void Trace(int kind) const;  // into a file for developers; 1: before the reduction, 2: after it

 private:
  struct Arc {
    int start, end;
  };

  struct Vertex {
    QORBaseUnknown_var object;
    int level = 0, orientedGroup = 0, plainGroup = 0;
    std::vector<int> oriented{}, plain{};  // arcs that touched it when the graph was linked
  };

  enum class Search { NoCycle, OnCycle, BehindCycle };

  Vertex& At(int vertex) { return vertices[std::size_t(vertex) - 1]; }

  const Vertex& At(int vertex) const { return vertices[std::size_t(vertex) - 1]; }

  std::vector<int> GetOutVertices(int vertex) const;
  std::vector<int> CountArcsInto() const;
  Search FindCycle(int vertex, std::vector<char>& marks) const;
  void NumberVertices();
  void Spread(int vertex, int Vertex::*group, int number);
  void ReduceNOG(const std::vector<int>& members);
  std::vector<int> SearchInfluencedVertices(const std::vector<int>& members) const;
  void MergeVertices(const std::vector<int>& members);
  void NumberVerticesOfNOG();

  std::vector<Vertex> vertices;
  std::vector<Arc> oriented, plain;
};
