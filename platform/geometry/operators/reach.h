#pragma once
// What a tool can reach of a solid. Bores, pockets and bosses stand in holes of flat faces. Those far from the tool are
// left out while the kernel combines both, as it would look at all of them, and are put back afterwards.
//
// Within the box of the tool, nothing differs without them: each one fills or empties only what its own box holds.
#include <BRepTools_History.hxx>
#include <Bnd_Box.hxx>
#include <TopTools_DataMapOfShapeShape.hxx>
#include <TopoDS_Face.hxx>
#include <vector>

#include "geometry/kernel/bodies.h"

namespace qor::kernel {
class Reach {
 public:
  explicit Reach(const QORZRKBody& body) : shape(body.shape), reached(body.shape) {}  // without any tool

  Reach(const QORZRKBody&, const TopoDS_Shape& tool);
  Reach(const QORZRKBody&, const Bnd_Box& room);  // in which the tool stays

  bool IsAll() const { return rest.empty(); }

  const TopoDS_Shape& Shape() const { return shape; }

  const TopoDS_Shape& Faces() const { return reached; }  // those of the shape, with all their holes

  // Completes what became of the shape, and how. Raises QOROperatorError where something has lost its place.
  void PutBack(TopoDS_Shape& result, Handle(BRepTools_History) & history) const;

  // The same without a history. Answers what the faces are now whose holes were closed.
  TopTools_DataMapOfShapeShape PutBack(TopoDS_Shape& result) const;

 private:
  // A flat face whose holes are closed.
  struct Host {
    TopoDS_Face face, closed;
    std::vector<TopoDS_Shape> holes;
  };

  TopTools_DataMapOfShapeShape OpenHoles(Handle(BRepTools_History) &, bool isDressed) const;
  void Complete(TopoDS_Shape& result, const TopTools_DataMapOfShapeShape& opened, bool isDressed) const;
  TopoDS_Shape Completed(const TopoDS_Shape& shell, const TopTools_DataMapOfShapeShape& opened, bool isDressed) const;

  TopoDS_Shape shape, reached;
  std::vector<Host> hosts;
  std::vector<TopoDS_Shape> rest;  // the faces that were left out
  bool beginsWithRest = false;     // the body does
};
}  // namespace qor::kernel
