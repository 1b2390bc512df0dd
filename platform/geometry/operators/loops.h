#pragma once
// Closed wires in one plane and the faces that they bound.
#include <BRepTools_History.hxx>
#include <Bnd_Box.hxx>
#include <Geom_Surface.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Vertex.hxx>
#include <TopoDS_Wire.hxx>
#include <gp_Pnt.hxx>
#include <span>
#include <vector>

namespace qor::kernel {
// An edge as it is run.
struct Way {
  explicit Way(const TopoDS_Shape& edge);
  void Turn();

  TopoDS_Edge drawn, edge;  // before it was turned, and now
  TopoDS_Vertex from, to;
};

using Ways = std::vector<Way>;

// What became of edges and corners, step by step. Figures that stay apart keep those that only the last steps replace.
using Changes = std::vector<Handle(BRepTools_History)>;

TopoDS_Wire WireOf(std::span<const Way>);

bool IsFlat(const Ways& round);  // it runs back where it came from

// Takes out the figures whose lines were drawn one after the other.
std::vector<Ways> TakeRows(Ways& drawn);

// The ways round that lead back to where they began, without passing any other place twice: rectangles that touch in a
// corner are two. None when some end is open. Where several meet, each goes on with what comes first, or, in a given
// plane, with the next one to the left of where it came from: then none crosses another there.
std::vector<Ways> RoundsOf(Ways, const Handle(Geom_Surface) & plane = {});

// What the closed wire bounds alone; raises QOROperatorError when that is no face.
TopoDS_Face FaceWithin(const TopoDS_Wire&, const Handle(Geom_Surface) & plane);

class Loops {
 public:
  void Add(const TopoDS_Face& within);

  // Loops that touch along a line become one: what they have in common bounds nothing. Writes what became of their
  // edges, and raises QOROperatorError when some cross. False when none touch.
  bool Join(Changes&);

  // Raises QOROperatorError when a loop crosses lines that were drawn there and back. These bound nothing, but are
  // sides that some figures have in common.
  void NeedClear(const Ways& flat) const;

  // A loop within another is a hole in it, a loop within a hole bounds a face again.
  void AddFaces(std::vector<TopoDS_Shape>&);

 private:
  struct Loop {
    explicit Loop(const TopoDS_Face& face);

    TopoDS_Wire Wire() const;
    bool MayMeet(const Loop&) const;

    struct Sides {
      std::vector<gp_Pnt> inside, outside;
    };

    Sides SidesOf(const std::vector<TopoDS_Shape>& pieces) const;
    bool IsAtBorder(const std::vector<gp_Pnt>&) const;
    bool Contains(const Loop&) const;
    bool Holds(const Loop&) const;

    TopoDS_Face face;
    Bnd_Box bounds;
    std::vector<TopoDS_Shape> edges;  // cut where others touch them
    int depth = 0;
    const Loop* around = nullptr;  // the next loop outside of it
  };

  void Cut(Changes&);

  std::vector<Loop> loops;
};
}  // namespace qor::kernel
