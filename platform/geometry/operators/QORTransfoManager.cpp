#include "geometry/QORTransfoManager.h"
#include <TopoDS.hxx>

#include "geometry/kernel/bodies.h"
#include "geometry/kernel/kernel.h"
#include "geometry/operators/bending.h"

using namespace qor::kernel;

QORTransfoManager::QORTransfoManager(const QORMathNonLinearTransformation& transformation,
                                     const QORGeoFactory_var& factory)
    : QORTransfoManager(new Bending(transformation), factory) {}

QORTransfoManager::QORTransfoManager(Bending* bending, const QORGeoFactory_var& factory)
    : QORCloneManager(std::unique_ptr<Copying>(bending), factory), bending(bending) {}

const QORMathNonLinearTransformation* QORTransfoManager::GetMathNonLinearTransformation() const {
  return bending ? &bending->Map() : nullptr;
}

void QORTransfoManager::SetTransfoUV(const QORSurface_var& surface, const QORMathTransformation2D& map) {
  if (!surface || !bending) RaiseInput("No surface to bend");
  bending->SetParameters(qor::kernel::SurfaceOf(surface), map);
}

void QORTransfoManager::SetTransfoW(const QORPCurve_var& curve, const QORMathTransformation1D& map) {
  if (!curve || !bending) RaiseInput("No p-curve to bend");
  along[curve->GetImpl()] = map;
}

// Images are given for p-curves; the kernel asks for those of an edge on a face.
void QORTransfoManager::Prepare(const QORGeometry_var& object) {
  auto* body = Behind<QORZRKBody>(object);
  if (!bending || !body || along.empty()) return;
  for (auto& cell : body->Table()[2])
    for (auto& border : static_cast<QORZRKFace&>(*cell).borders()) {
      auto map = border.curve ? along.find(border.curve->GetImpl()) : along.end();
      QORPCurve_var image = ReadImage(border.curve);
      if (map == along.end() || !image) continue;
      bending->SetImage(static_cast<QORZRKFace&>(*cell).Shape(), TopoDS::Edge(ShapeOf(border.edge)),
                        {CurveOf(image), map->second});
    }
}
