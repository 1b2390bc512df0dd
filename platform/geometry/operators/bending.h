#pragma once
// Rebuilds shapes under a map that bends space: each cell becomes one cell, on geometry that follows the map.
#include <Geom2d_Curve.hxx>
#include <NCollection_DataMap.hxx>
#include <TopTools_DataMapOfShapeShape.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>
#include <array>
#include <map>
#include <optional>
#include <vector>

#include "NumKit/QORMathTransformation1D.h"
#include "geometry/QORCrvParam.h"
#include "geometry/QORMathNonLinearTransformation.h"
#include "geometry/kernel/following.h"
#include "geometry/operators/copying.h"

namespace qor::kernel {
// The most that an edge may lie off the border of its face: both follow the map closely, each on its own.
inline constexpr double BorderGap = 10 * FollowingGap;

class Bending : public Copying {
 public:
  explicit Bending(const QORMathNonLinearTransformation& map) : map(map) {}

  const QORMathNonLinearTransformation& Map() const { return map; }

  gp_Pnt ImageOf(const gp_Pnt&) const override;
  void SetImage(const Handle(Geom_Surface) &, const Handle(Geom_Surface) & image) override;
  // Turns parameters of the surface into those of its given image.
  void SetParameters(const Handle(Geom_Surface) &, const QORMathTransformation2D&);

  // A given image of the border that the edge is of the face. Along turns parameters of the border into those of the
  // image.
  struct Border {
    Handle(Geom2d_Curve) image;
    QORMathTransformation1D along;
  };

  void SetImage(const TopoDS_Face&, const TopoDS_Edge&, const Border&);

  void Run(const TopoDS_Shape& all, const QORGeoFactory_var&) override;
  TopoDS_Shape ImageOf(const TopoDS_Shape&) const override;

 private:
  struct Given {
    Handle(Geom_Surface) image;
    std::optional<QORMathTransformation2D> parameters;  // from those of the surface
  };

  struct Target {  // what the image of one face stands on
    Handle(Geom_Surface) surface;
    const QORMathTransformation2D* parameters;
    bool isGiven;
  };

  struct Ranges {
    QORCrvLimits before, after;
  };

  struct Sides {  // of one edge on one surface
    TopoDS_Edge edge;
    Handle(Geom_Surface) surface;
    QORCrvLimits range;
    std::array<Handle(Geom2d_Curve), 2> borders;  // where it is run forward and where it is run back
  };

  TopoDS_Shape Make(const TopoDS_Shape&);
  TopoDS_Shape Build(const TopoDS_Shape&);
  TopoDS_Shape BuildEdge(const TopoDS_Edge&);
  TopoDS_Shape BuildFace(const TopoDS_Face&);
  Target TargetOf(const TopoDS_Face&);
  bool LiesOn(const TopoDS_Face&, const Handle(Geom_Surface) & image);
  void FindBorders(const TopoDS_Face&, const Target&, bool runsBack);
  void JoinBorders();
  Handle(Geom2d_Curve) BorderOn(const TopoDS_Edge&, const TopoDS_Face&, const Target&) const;
  bool TurnsOver(const TopoDS_Face&, const Target&) const;

  QORMathNonLinearTransformation map;
  std::map<Handle(Geom_Surface), Given> surfaces;
  std::map<std::pair<const TopoDS_TShape*, const TopoDS_TShape*>, Border> borders;  // by face and edge
  std::vector<Sides> joined;
  std::map<std::pair<const TopoDS_TShape*, const Geom_Surface*>, std::size_t> places;  // in joined
  std::map<const TopoDS_TShape*, Ranges> ranges;                                       // by edge
  TopTools_DataMapOfShapeShape images;
  std::vector<std::pair<Handle(Geom_Surface), Handle(Geom_Surface)>> bentSurfaces;  // with what they were made of
};
}  // namespace qor::kernel
