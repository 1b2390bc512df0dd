#include "PartDesk/dimensions/providing/view_projection.h"

#include <algorithm>

#include "PartDesk/dimensions/placing/element_geometry.h"
#include "PartDesk/services/QORMMUIServices.h"
#include "PartFacets/interfaces/QORIDimCst.h"
#include "features/QORISpecObject.h"
#include "features/paths/QORPathElement.h"
#include "products/QORIConnector.h"
#include "scene/QOR3DViewpoint.h"
#include "scene/QORI3DGeoVisu.h"
#include "scene/render/RayRender.h"
#include "scene/viewers/QORViewer.h"
#include "system/errors.h"

namespace {
// Of a flat element only faces in its plane count: the solid behind it is drawn with it.
class SightRay : public qor::RayRender {
 public:
  SightRay(const QOR3DViewpoint& viewpoint, const QORMathPoint& through, const QORMathVector& sight,
           const qor::ElementGeometry& element)
      : RayRender(viewpoint, QORMathPointf(through), QORMathVectorf(sight)), element(element) {}

 protected:
  void PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                    std::span<const int> corners) override {
    std::vector<int> counting;
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
      if (std::all_of(&corners[i], &corners[i] + 3, [&](int corner) { return Counts(points[std::size_t(corner)]); }))
        counting.insert(counting.end(), &corners[i], &corners[i] + 3);
    RayRender::PutTriangles(points, normals, counting);
  }

 private:
  // Drawn points have single precision.
  bool Counts(const QORMathPointf& corner) const {
    if (element.kind != qor::ElementGeometry::Plane) return true;
    QORMathPoint place;
    corner.GetValue(place);
    double slack = 1e-6 * std::max(1., place.DistanceTo(QORMathO));
    return std::abs((place - element.plane.GetOrigin()) * element.normal) < slack;
  }

  const qor::ElementGeometry& element;
};

// Without what places it in a product.
void KeepLeaf(QORRepPath& reps) {
  while (reps.GetSize() > 1) {
    reps.InitToTopRep();
    reps.RemoveRep(reps.NextChildRep());
  }
}
}  // namespace

// A display shows what lies below its object, so any of those around the element may be the one. Elements of a part
// are looked at where it is drawn by itself, as people see them in the product.
std::optional<QORMathPoint> qor::ProjectOnDisplay(const QORBaseUnknown_var& element, const QORMathPoint& point) {
  QORViewer* viewer = QORViewer::GetCurrentViewer();
  QOR3DViewpoint* viewpoint = viewer ? viewer->GetMain3DViewpoint() : nullptr;
  if (!viewpoint || !element) return std::nullopt;
  std::optional<QORMathPoint> found;
  Flush(Guard([&] {
    QORIConnector_var connector = element;
    const ElementGeometry geometry = ReadElement(element);
    QORMathDirectionf seen = viewpoint->GetSight();
    QORMathVector sight(seen.x, seen.y, seen.z);
    bool inPart = !element->GetImpl()->IsAKindOf("CONNECTOR");
    if (inPart) sight = QORMMUIServices::UIActivePlace().Inverse() * sight;
    QORPathElement path;
    for (QORISpecObject_var around = connector ? QORBaseUnknown_var(connector->GiveReferenceObject()) : element;
         around && !found; around = around->GetFather()) {
      if (QORIDimCst_var(around)) continue;
      path.AddFatherElement(around);
      QORI3DGeoVisu_var display = around;
      if (!display || !display->GiveRep()) continue;
      QORRepPath reps(viewpoint);
      path.FindElement(around);
      display->BuildRepPath(path, reps);
      inPart ? KeepLeaf(reps) : reps.CompleteToRoot();
      SightRay ray(*viewpoint, point, sight, geometry);
      ray.DrawPath(reps);
      if (ray.met) ray.point.GetValue(found.emplace());
    }
  }));
  return found;
}
