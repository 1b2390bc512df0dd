#pragma once
// How the kernel rebuilds shapes when they are copied: moved, or bent.
#include <Geom_Surface.hxx>
#include <TopoDS_Shape.hxx>
#include <gp_Pnt.hxx>
#include <gp_Trsf.hxx>

#include "geometry/QORGeoFactory.h"

namespace qor::kernel {
class Copying {
 public:
  virtual ~Copying() = default;

  virtual const gp_Trsf* Move() const { return nullptr; }  // none when shapes are bent

  virtual gp_Pnt ImageOf(const gp_Pnt&) const = 0;

  virtual Handle(Geom_Surface) ImageOf(const Handle(Geom_Surface) &) { return {}; }  // of surfaces without faces

  // Faces on one surface share its image. A given one is used as it is.
  virtual void SetImage(const Handle(Geom_Surface) &, const Handle(Geom_Surface) & image) = 0;

  // What the images stand on belongs to the container.
  virtual void Run(const TopoDS_Shape& all, const QORGeoFactory_var&) = 0;
  virtual TopoDS_Shape ImageOf(const TopoDS_Shape&) const = 0;
};
}  // namespace qor::kernel
