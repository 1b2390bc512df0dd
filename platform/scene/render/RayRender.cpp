#include "scene/render/RayRender.h"

#include <algorithm>

#include "features/QORISpecObject.h"
#include "scene/QORViewpoint.h"
#include "scene/displays/QORVisManager.h"
#include "scene/viewers/QORViewer.h"

namespace qor {
bool RayRender::Take(const QORMathPointf& at, float distance, float depth) {
  if (met && (distance > besides || (distance == besides && depth >= along))) return false;
  met = true;
  point = at;
  besides = distance;
  along = depth;
  normal = -direction;
  reps = GetReps();
  subElement = GetSubElement();
  return true;
}

// The place on the segment that is nearest to the ray.
void RayRender::PutSegments(std::span<const QORMathPointf> ends) {
  for (std::size_t i = 0; i + 1 < ends.size(); i += 2) {
    QORMathVectorf side = ends[i + 1] - ends[i], to = origin - ends[i];
    float length = side * side, slant = side * direction, denominator = length - slant * slant;
    float share = denominator > 1e-9f * length ? (side * to - slant * (direction * to)) / denominator : 0;
    QORMathPointf at = ends[i] + std::clamp(share, 0.f, 1.f) * side;
    QORMathVectorf reach = at - origin;
    float depth = reach * direction;
    Take(at, (reach - depth * direction).Norm(), depth);
  }
}

void RayRender::PutTriangles(std::span<const QORMathPointf> points, std::span<const QORMathVectorf> normals,
                             std::span<const int> corners) {
  for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
    const std::size_t a = std::size_t(corners[i]), b = std::size_t(corners[i + 1]), c = std::size_t(corners[i + 2]);
    QORMathVectorf u = points[b] - points[a], v = points[c] - points[a], h = direction ^ v;
    float volume = u * h;
    if (std::abs(volume) < 1e-12f) continue;
    QORMathVectorf to = origin - points[a], q = to ^ u;
    float first = to * h / volume, second = direction * q / volume, depth = v * q / volume;
    constexpr float slack = 1e-4f;  // rays along a common side meet one of its triangles
    if (first < -slack || second < -slack || first + second > 1 + slack || (facesOnly && depth < 0)) continue;
    if (!Take(origin + depth * direction, 0, depth)) continue;
    if (normals.size() == points.size())
      normal = (1 - first - second) * normals[a] + first * normals[b] + second * normals[c];
    else
      normal = normals.empty() ? u ^ v : normals[0];
    normal.Normalize();
    fromBehind = normal * direction > 0;
    if (fromBehind) normal = -normal;
  }
}

// What was met, as representations, then as objects.
static void Tell(Picked& picked, const RayRender& ray, const std::vector<QORRep*>& all, int subElement) {
  auto* reps = new QORRepPath(picked.viewpoint);
  picked.reps = Take(reps);
  for (QORRep* rep : all) reps->AddRep(rep);
  reps->SetSubElement(subElement);
  ray.point.GetValue(picked.point);
  reps->SetPoint(picked.point);
  picked.normal = QORMathVector(ray.normal.x, ray.normal.y, ray.normal.z);
  QORCommand* father = nullptr;
  if (auto path = Take(QORVisManager::GetVisManager()->Decode(*reps, &father)))
    picked.path = Take<QORPathElement>(
        new QORGraphicPathElement(*path.operator->(), picked.point, picked.normal, picked.pixelSize));
  picked.father = father;
}

Picked Meet(QORViewer& viewer, float x, float y, QORViewpoint* viewpoint, const ItemRender::Item* item) {
  Picked picked;
  picked.x = x;
  picked.y = y;
  picked.viewpoint = viewpoint;
  if (!viewpoint) return picked;
  float width, height;
  viewer.GetGraphicSize(&width, &height);
  RayRender ray(*viewpoint, width, height, x, y);
  ray.origin.GetValue(picked.eye);
  picked.sight = QORMathVector(ray.direction.x, ray.direction.y, ray.direction.z);
  if (!item) return picked;
  QORRepPath reps(viewpoint);
  for (QORRep* rep : item->reps) reps.AddRep(rep);
  reps.SetSubElement(item->subElement);
  ray.DrawPath(reps);
  picked.pixelSize = viewpoint->GetView(width, height).GetPixelSize(ray.point);
  Tell(picked, ray, item->reps, item->subElement);
  picked.isBorder = item->isBorder;
  return picked;
}

Picked MeetRay(QORViewpoint& viewpoint, const QORMathPoint& from, const QORMathVector& along) {
  Picked picked;
  picked.viewpoint = &viewpoint;
  picked.eye = from;
  picked.sight = along;
  RayRender ray(viewpoint, QORMathPointf(from), QORMathVectorf(picked.sight));
  ray.facesOnly = true;
  ray.DrawRep(viewpoint.GetRoot());
  if (ray.met) Tell(picked, ray, ray.reps, ray.subElement);
  return picked;
}
}  // namespace qor
