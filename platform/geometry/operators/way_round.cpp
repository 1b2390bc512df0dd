#include "geometry/way_round.h"

#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <TopoDS.hxx>

#include "geometry/QORIZRKObject.h"
#include "geometry/kernel/cells.h"
#include "geometry/kernel/kernel.h"

using namespace qor::kernel;

// In the parameters of the surface the material lies to the left of the border.
QORSurParam qor::WayRound(const QORCell_var& cell, const QORCell_var& edge) {
  auto* face = Behind<QORZRKFace>(cell);
  if (!face || !face->carrier->isA(RunsRoundAxis)) return {0, 0};
  auto& borders = face->Borders();
  auto border = std::ranges::find_if(borders, [&](auto& one) { return one.cell == Behind<QORZRKCell>(edge); });
  if (border == borders.end()) return {0, 0};
  return Run([&] {
    double first, last;
    Handle(Geom2d_Curve) image =
        BRep_Tool::CurveOnSurface(TopoDS::Edge(border->cell->shape), face->Shape(), first, last);
    if (image.IsNull()) return QORSurParam(0, 0);
    gp_Vec2d way = gp_Vec2d(image->Value(first), image->Value(last)) * border->side;
    return QORSurParam(way.X(), face->carrier->surface->IsVPeriodic() ? way.Y() : 0);
  });
}
