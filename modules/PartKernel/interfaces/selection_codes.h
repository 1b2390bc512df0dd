#pragma once
// Kinds of selected elements, naming nodes, connexity and sharpness.

using QORMfBRepAccessElementType = int;

namespace ElementType {  // an edge or a vertex of neither a border nor a wire is an inner one

enum : QORMfBRepAccessElementType {
  Face,
  Edge,
  Vertex,
  BorderEdge,
  BorderVertex,
  WireEdge,
  WireVertex,
  Axis,
  Extremity,
  PlanarSubElement,
  NoElement
};
}

using QORMfNodeReportType = int;  // 0 modification, 1 generation, 2 covering, 3 any other node
using QORMfConnexityType = int;   // 0 and 1 as the selector answers, 2 anything else or no scope
using QORMfSharpnessType = int;   // 0 smooth, 1 sharp, 2 mixed or undetermined
