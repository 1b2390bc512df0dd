#include "geometry/rounding/arcs.h"

#include <BRepBuilderAPI_MakeEdge.hxx>
#include <ElCLib.hxx>
#include <Precision.hxx>
#include <gce_MakeCirc.hxx>
#include <gce_MakeLin.hxx>
#include <gp_Circ.hxx>
#include <gp_Lin.hxx>

TopoDS_Edge qor::kernel::ArcToSweep(const gp_Pnt& first, const gp_Pnt& between, const gp_Pnt& last,
                                    const gp_Ax1& axis) {
  if (gp_Lin(gce_MakeLin(first, last)).Distance(between) < Precision::Confusion())
    return BRepBuilderAPI_MakeEdge(first, last);
  gp_Circ circle = gce_MakeCirc(first, between, last).Value();
  const gp_Pnt middle = circle.Location();
  const gp_Vec away(ElCLib::Value(ElCLib::LineParameter(axis, middle), gp_Lin(axis)), middle);
  if (away.Magnitude() > Precision::Confusion()) circle.SetPosition(gp_Ax2(middle, circle.Axis().Direction(), away));
  return BRepBuilderAPI_MakeEdge(circle, first, last);
}
