#pragma once
// The kernel's own way to round and to cut edges. It works on the faces beside them.
#include <BRepFilletAPI_LocalOperation.hxx>
#include <ShapeBuild_ReShape.hxx>
#include <vector>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"

namespace qor::kernel {
Shapes FacesAt(const TopoDS_Shape& solid, const TopoDS_Shape& edge);

class Dresser {
 public:
  Dresser(const QORZRKBody& operand, const Shapes& edges, double size, bool isRound)
      : operand(operand), solid(operand.shape), edges(edges), size(size), isRound(isRound) {}

  // Also those that go along with these, as they continue them without a bend.
  Shapes AllEdges();

  // All at once, as corners need it. Raises QOROperatorError where there is no sound result.
  void Dress(const Shapes& all);

  // What became of the solid.
  const TopoDS_Shape& Shape() const { return shape; }

  Shapes Generated(const TopoDS_Shape& source) { return Present(maker->Generated(source)); }

  Shapes Modified(const TopoDS_Shape& source);

 private:
  bool RunRoundTighter(const Shapes& all) const;
  double TimeFor(std::size_t count) const;
  void Begin(double width);
  bool Dresses(const TopoDS_Shape& edge) const;
  Shapes Dressed() const;
  bool Build(double width);
  void CloseStrips();
  void CloseTips();
  void RequireOthers();
  Shapes Present(const TopTools_ListOfShape& made) const;

  const QORZRKBody& operand;
  const TopoDS_Shape& solid;
  const Shapes edges;
  const double size;
  const bool isRound;
  Algorithm<BRepFilletAPI_LocalOperation> maker;
  TopoDS_Shape shape;
  Handle(ShapeBuild_ReShape) closing;  // null when there was nothing to close
};
}  // namespace qor::kernel
