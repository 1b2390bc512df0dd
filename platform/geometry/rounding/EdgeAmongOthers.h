#pragma once
// An edge that is cut or rounded together with others. Its cutter ends at a face, at what is cut along them, or
// nowhere, as it goes all round.
#include "geometry/rounding/DressedEdge.h"
#include "geometry/rounding/inner_corners.h"

namespace qor::kernel {
class EdgeAmongOthers : public DressedEdge {
 public:
  using DressedEdge::DressedEdge;

  // At corners where others go on, each takes its half. At inner corners this one ends at what is cut along later ones.
  std::optional<Wedge> Find(const Shapes& others, const Shapes& later, bool needsRoom) const;

  bool TurnsIntoOther(const Shapes& dressed) const;
  bool ReachesBeyond(const Shapes& others) const;

 private:
  struct InnerCorner {
    Border own, next;
    gp_Dir down;  // from the face of which they are borders
    TopoDS_Shape other;
    gp_Pnt place;
  };

  struct Turn {
    TopoDS_Shape taken;  // by what is cut along the other border later; null when nothing is
    Wedge::Cut cut;
    double way;          // into the room
    bool isJustReached;  // by this cut
  };

  // An arc is in parts where the wall below it begins, or something touches it. What ends one part may reach into the
  // cut of another.
  struct Whole {
    struct End {
      TopoDS_Shape part, corner;
      double way = 0;  // to there, from that end of the edge itself
    };

    std::array<End, 2> ends;
    Shapes rest;  // the other parts
    double length;
    gp_Pnt middle;
  };

  using Corners = std::array<std::optional<InnerCorner>, 2>;
  using Turns = std::array<std::optional<Turn>, 2>;

  bool IsTurnedBy(const Shapes& others) const;
  std::optional<gp_Pln> EndAt(const TopoDS_Shape& corner, const Shapes& others) const;
  bool IsNarrowSlope(const TopoDS_Face&, const TopoDS_Shape& corner) const;
  gp_Pln WayOut(const TopoDS_Shape& corner) const;
  TopoDS_Shape RoomBehind(const gp_Pln& end) const;
  TopoDS_Shape RoomBehind(const InnerCorner&, bool isWhole = false) const;
  Slope SlopeBelow(const TopoDS_Shape& border, const gp_Dir& down) const;
  std::optional<InnerCorner> InnerCornerAt(const TopoDS_Shape& corner) const;
  bool LiesIn(const TopoDS_Shape& solid) const;
  Whole WholeAmong(const Shapes& others) const;
  std::optional<Wedge> FindBetweenEnds(const Shapes& others, const Shapes& later) const;
  std::optional<Wedge> FindUpTo(const Whole&, const Turns&, Shapes ends, const Shapes& others, bool touches) const;
  std::optional<Turn> TurnAt(const InnerCorner&, const Shapes& others, const Shapes& cutLater) const;
  std::optional<TopoDS_Shape> PartAfter(const Whole::End&, const Shapes& others) const;
  bool ComesOut(const Whole&, const InnerCorner&, double beyond) const;
  Shapes RoomsAt(const Whole&, const Corners&, const Turns&) const;
  bool CutAt(const TopoDS_Shape& end, Wedge&, Shapes& pieces) const;
  std::optional<Wedge> MakeBetween(const Shapes& ends, const std::array<double, 2>& beyond, bool touches) const;
  bool BendsAtEnds(const Shapes& others) const;
  bool CanGoRound(const Shapes& others) const;
  Shapes RingWith(const Shapes& others) const;
  bool TakesOthersAllRound() const;
  bool IsFrontBehind() const;
};
}  // namespace qor::kernel
