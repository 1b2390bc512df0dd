#pragma once
// Figures of a drawing: elements that share corners, as all sides of an outline do.
#include <vector>

#include "NumKit/plane/QORMathBox2D.h"
#include "neighbours/sketch/settling/Picture.h"

namespace neighbours {
class Figures {
 public:
  explicit Figures(const Picture& picture);
  Figures(const Picture& picture, const std::vector<int>& elements);  // of these alone

  const std::vector<std::vector<int>>& All() const { return figures; }

  int Of(int element) const { return numbers[std::size_t(element)]; }  // its place among them

  const std::vector<int>& Around(int element) const { return figures[std::size_t(Of(element))]; }

  const QORMathBox2D& ExtentOf(int figure) const { return extents[std::size_t(figure)]; }

  bool LiesAround(int outer, int inner) const;

  bool LiesAroundAny(int outer) const;

  // Whether the distance of this element from an edge of the solid is a size of its figure: that stands on the edge
  // with another element, or the edge runs through it.
  bool IsSizedFrom(const Picture& picture, int edge, int element) const;

 private:
  bool StandsOn(const Picture& picture, int figure, int edge) const;

  std::vector<std::vector<int>> figures;
  std::vector<int> numbers;  // by element
  std::vector<QORMathBox2D> extents;
};

// Where elements go on from each other smoothly, but for a trace by which they were drawn askew.
std::vector<Picture::Condition> FindJoints(const Picture& picture, double trace);
}  // namespace neighbours
