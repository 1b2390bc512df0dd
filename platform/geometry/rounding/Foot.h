#pragma once
// The foot of a wall, to which something is added: as far as the plate below and the wall reach.
#include "geometry/rounding/DressedEdge.h"

namespace qor::kernel {
class Foot : public DressedEdge {
 public:
  using DressedEdge::DressedEdge;

  std::optional<Wedge> Find(const Shapes& others, bool fadesOut) const;
  bool FadesOutAt(const Shapes& others) const;

 private:
  bool LeansAway() const;
  double LengthBeyond(const TopoDS_Shape& corner, const Shapes& others) const;
  TopoDS_Shape WithinBorders(const TopoDS_Shape& cutter, const Shapes& others) const;
  bool LiesAcross(const TopoDS_Shape& face, double part) const;
  bool MeetsSides() const;
  bool EndsAtOther(const Side&) const;
  bool IsAcross(const TopoDS_Shape& border) const;
  Shapes ExtensionsOf(const TopoDS_Shape& border, bool isPastEdge) const;
  TopoDS_Shape Extended(const TopoDS_Shape& wall, const TopoDS_Shape& border, const gp_Dir& upwards) const;
  TopoDS_Shape LimitAt(const TopoDS_Shape& border, const TopoDS_Face&, const Shapes& others) const;
  bool GoesRound(const TopoDS_Shape& border, const TopoDS_Shape& face, const Shapes& others) const;
  bool GoesRoundTo(const TopoDS_Shape& other, const TopoDS_Shape& border, const TopoDS_Shape& face) const;
};
}  // namespace qor::kernel
