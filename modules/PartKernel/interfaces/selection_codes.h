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

using QORMfNodeReportType = int;

namespace ReportType {  // how a node of the naming graph came from its parents
inline constexpr QORMfNodeReportType Modification = 0, Generation = 1, Covering = 2, Other = 3;
inline constexpr QORMfNodeReportType AnyDescent = Covering;  // to whoever asks for descendants or ancestors
}  // namespace ReportType

using QORMfConnexityType = int;  // 0 and 1 as the selector answers

inline constexpr QORMfConnexityType UnknownConnexity = 2;  // anything else, or no scope

using QORMfSharpnessType = int;

namespace Sharpness {
inline constexpr QORMfSharpnessType Smooth = 0, Sharp = 1, Undetermined = 2;  // mixed edges are undetermined, too
}

// The selector that an operation of a selection works with: its argument "mode".
namespace SelectorMode {
inline constexpr int Functional = 0, Relimited = 1, Usual = 5;  // the usual one is that of GetSelector()
}

inline constexpr int PlainReference = 1;  // the form of a naming reference that does not tell kind and scope
