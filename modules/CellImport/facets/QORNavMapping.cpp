#include "CellImport/facets/QORNavMapping.h"

#include <bit>
#include <cmath>
#include <cstdio>
#include <utility>

#include "CellImport/facets/FacetGroup.h"
#include "features/QORISpecObject.h"
#include "scene/QOR3DLodRep.h"

QORNavMapping::QORNavMapping() = default;

QORNavMapping::~QORNavMapping() {
  std::printf(" --- Number of Triangles : %ld\n", total);
  std::fflush(stdout);
  if (current == this) current = nullptr;
}

// ---- bags

void QORNavMapping::SetBagRepRoot(QOR3DBagRep* bag) {
  root = bag;
  stack[0].rep = static_cast<QOR3DRep*>(bag);
}

static bool IsIdentity(const QOR4x4Matrix& matrix) {
  constexpr float tolerance = 1e-6f;
  const QORMathVectorf own[] = {QORMathVectorIf, QORMathVectorJf, QORMathVectorKf};
  for (int axis = 0; axis < 3; ++axis) {
    QORMathVectorf gap = matrix.GetAxis(axis) - own[axis];
    if (std::abs(gap.x) > tolerance || std::abs(gap.y) > tolerance || std::abs(gap.z) > tolerance) return false;
  }
  QORMathVectorf shift = matrix.GetOrigin() - QORMathOf;
  return shift * shift <= tolerance;
}

int QORNavMapping::IsMatrixIdentity(int depth) const {
  const QOR4x4Matrix* matrix = GetMatrix(depth);
  return !matrix || IsIdentity(*matrix);
}

void QORNavMapping::FollowOrientation() {
  const QOR4x4Matrix& matrix = stack.back().matrix;
  float volume = (matrix.GetAxis(0) ^ matrix.GetAxis(1)) * matrix.GetAxis(2);
  int around = stack.size() > 1 ? stack[stack.size() - 2].orientation : 1;
  stack.back().orientation = volume > 0 ? around : -around;
}

QOR3DRep* QORNavMapping::Push(QOR3DRep* bag, bool hasLevels) {
  Bag& around = stack.back();
  auto* placed = dynamic_cast<QOR3DBagRep*>(around.rep.Get());
  if (placed && !around.hasLevels && !IsIdentity(around.matrix)) placed->SetMatrix(around.matrix);
  stack.push_back({qor::Take(bag), QOR4x4Matrix(), 1, hasLevels, 0});
  FollowOrientation();
  return bag;
}

QOR3DRep* QORNavMapping::PushBag() { return Push(new QOR3DBagRep, false); }

QOR3DRep* QORNavMapping::PushLoDBag() { return Push(new QOR3DLodRep, true); }

QOR3DRep* QORNavMapping::PopBag() {
  if (stack.size() < 2) return GetCurrentBag();
  QOR3DRep_var popped = stack.back().rep;
  stack.pop_back();
  AddChildToCurrentBag(popped);
  return GetCurrentBag();
}

void QORNavMapping::SetCurrentMatrix(const QOR4x4Matrix& matrix) {
  stack.back().matrix = matrix;
  FollowOrientation();
}

QOR3DRep* QORNavMapping::GetBag(int depth) const {
  return depth >= 0 && depth <= GetDepthOfBag() ? stack[std::size_t(depth)].rep.Get() : nullptr;
}

const QOR4x4Matrix* QORNavMapping::GetMatrix(int depth) const {
  return depth >= 0 && depth <= GetDepthOfBag() ? &stack[std::size_t(depth)].matrix : nullptr;
}

void QORNavMapping::AddChildToCurrentBag(QOR3DRep* child) {
  QOR3DRep* bag = GetCurrentBag();
  if (auto* levels = dynamic_cast<QOR3DLodRep*>(bag))
    levels->AddLod(child, stack.back().sag);
  else if (bag)
    bag->AddChild(child);
}

// ---- points and normals

int QORNavMapping::AddPoint(const double coordinates[3], int transform) {
  QORMathPointf at(float(coordinates[0] * unit), float(coordinates[1] * unit), float(coordinates[2] * unit));
  points.push_back({transform ? stack.back().matrix * at : at, {}});
  return int(points.size()) - 1;
}

int QORNavMapping::AddPoint(const float coordinates[3], int transform) {
  const double wide[] = {coordinates[0], coordinates[1], coordinates[2]};
  return AddPoint(wide, transform);
}

void QORNavMapping::SetPointList(int count, const float* coordinates, int transform) {
  points.clear();
  for (int i = 0; i < count; ++i) AddPoint(coordinates + 3 * i, transform);
}

int QORNavMapping::AddNormal(const float coordinates[3], int transform) {
  QORMathVectorf normal(coordinates);
  if (transform) normal = stack.back().matrix * normal;
  normal.Normalize();
  normals.push_back(normal);
  return int(normals.size()) - 1;
}

int QORNavMapping::AddNormal(const double coordinates[3], int transform) {
  const float narrow[] = {float(coordinates[0]), float(coordinates[1]), float(coordinates[2])};
  return AddNormal(narrow, transform);
}

// Those that are not transformed stay as long as they are.
void QORNavMapping::SetNormalList(int count, const float* coordinates, int transform) {
  normals.clear();
  for (int i = 0; i < count; ++i)
    if (transform)
      AddNormal(coordinates + 3 * i, transform);
    else
      normals.push_back(QORMathVectorf(coordinates + 3 * i));
}

// ---- facets

void QORNavMapping::StartFacetList(VertexOrder given) {
  order = given;
  triangles.clear();
  normals.clear();
  points.clear();
}

int QORNavMapping::AddFacet(RGBAColor color, int value, int count, const int* corners, const int* cornerNormals,
                            const QORMathDirectionf& normal) {
  if (count < 0) return 0;
  for (int i = 0; i < count; ++i) {
    const int* at = corners + 3 * i;
    if (at[0] == at[1] || at[1] == at[2] || at[0] == at[2]) continue;
    Triangle added{{at[0], at[1], at[2]}, {-1, -1, -1}, color, value, -1, QORMathVectorf(normal)};
    if (cornerNormals) std::copy_n(cornerNormals + 3 * i, 3, added.normals);
    if (order == Reversed) {
      std::swap(added.points[1], added.points[2]);
      std::swap(added.normals[1], added.normals[2]);
      added.normal = -added.normal;
    }
    triangles.push_back(added);
  }
  return int(triangles.size());
}

QORMathDirectionf QORNavMapping::NormalOf(int a, int b, int c) const {
  auto at = [&](int i) { return points[std::size_t(i)].position; };
  return QORMathDirectionf((at(b) - at(a)) ^ (at(c) - at(b)));
}

int QORNavMapping::AddTriangle(RGBAColor color, const int* corners) {
  return AddFacet(color, 1, 1, corners, nullptr, NormalOf(corners[0], corners[1], corners[2]));
}

const QORNavMapping::Triangle* QORNavMapping::GetFacetList(int& count) const {
  count = int(triangles.size());
  return triangles.data();
}

// ---- angles

static constexpr double Flat = 1e-6;

double QORNavMapping::AngleBetween(const QORMathVectorf& first, const QORMathVectorf& second,
                                   const QORMathVectorf& axis) {
  QORMathVectorf cross = first ^ second;
  double sine = cross.Norm(), cosine = first * second;
  if (sine <= Flat && cosine < -Flat) return M_PI;
  double angle = std::atan2(sine, cosine);
  if (axis * cross < 0) angle = -angle;
  return angle < 0 ? angle + 2 * M_PI : angle;
}

double QORNavMapping::GetAngle(const QORMathVectorf& first, const QORMathVectorf& second) {
  double sine = (first ^ second).Norm(), cosine = first * second;
  if (sine > Flat) return std::abs(std::atan2(sine, cosine));
  return cosine < -Flat ? M_PI : 0;
}

// ---- what the triangles share

// Points are one when no coordinate differs by more than the tolerance. Each lies in a cell of a grid, which is so
// small that few others fit in; those near its border are looked for in the cells beside it too. Cells whose numbers
// end alike share a chain: what lies in it is compared anyway.
namespace {
class MergedPoints {
 public:
  explicit MergedPoints(const std::vector<QORNavMapping::Point>& points)
      : points(points), chains(std::bit_ceil(points.size() + 1), -1), next(points.size(), -1) {}

  int Find(int added) {
    const QORMathPointf& at = points[std::size_t(added)].position;
    const float own[] = {at.x, at.y, at.z};
    std::size_t cell = CellOf(own, 0);
    for (int corner = 0; corner < 8; ++corner) {
      std::size_t beside = corner ? CellOf(own, corner) : cell;
      if (corner && beside == cell) continue;
      for (int i = chains[beside]; i >= 0; i = next[std::size_t(i)])
        if (IsSame(points[std::size_t(i)].position, at)) return i;
    }
    next[std::size_t(added)] = std::exchange(chains[cell], added);
    return added;
  }

 private:
  static constexpr double Tolerance = 1e-6, Size = 4 * Tolerance;

  static bool IsSame(const QORMathPointf& a, const QORMathPointf& b) {
    return std::abs(a.x - b.x) <= Tolerance && std::abs(a.y - b.y) <= Tolerance && std::abs(a.z - b.z) <= Tolerance;
  }

  // The corner tells on which sides of the point to look: 0 for its own cell, else a step towards the nearer border.
  std::size_t CellOf(const float (&at)[3], int corner) const {
    std::uint64_t cell = 0;
    for (int axis = 0; axis < 3; ++axis) {
      double place = at[axis] / Size, number = std::floor(place);
      if (corner >> axis & 1) {
        double within = place - number, margin = Tolerance / Size;
        if (within <= margin) number -= 1;
        if (within >= 1 - margin) number += 1;
      }
      cell = (cell ^ std::bit_cast<std::uint64_t>(number + 0.0)) * 0x9E3779B97F4A7C15ull;
      cell ^= cell >> 32;
    }
    return cell & (chains.size() - 1);
  }

  const std::vector<QORNavMapping::Point>& points;
  std::vector<int> chains, next;  // the newest of each chain, and behind each point the one before it
};
}  // namespace

// Triangles that lose a corner so have no area, and go.
void QORNavMapping::_condenseVertex() {
  for (const Triangle& triangle : triangles)
    for (int corner : triangle.points) points[std::size_t(corner)].isUsed = true;
  MergedPoints merged(points);
  std::vector<int> kept(points.size());
  for (std::size_t i = 0; i < points.size(); ++i) kept[i] = points[i].isUsed ? merged.Find(int(i)) : int(i);
  std::erase_if(triangles, [&](Triangle& triangle) {
    for (int& corner : triangle.points) corner = kept[std::size_t(corner)];
    const int* at = triangle.points;
    return at[0] == at[1] || at[1] == at[2] || at[0] == at[2];
  });
}

// Normals of corners tell which side of a triangle is outside.
void QORNavMapping::Orient() {
  static int invalid = 0;
  for (Triangle& triangle : triangles) {
    int against = 0;
    for (int normal : triangle.normals) against += normal >= 0 && normals[std::size_t(normal)] * triangle.normal < 0;
    if (!against) continue;
    std::swap(triangle.points[1], triangle.points[2]);
    std::swap(triangle.normals[1], triangle.normals[2]);
    if (against < 3) std::fprintf(stderr, " ++++ Invalid triangle order %d\n", ++invalid);
  }
}

// The triangles around a point share its normal as far as they are smooth there. The others get a point of their own,
// which is looked at later.
void QORNavMapping::SplitCorners(int point, std::vector<std::vector<int>>& users) {
  constexpr double smooth = 0.1;
  auto cornerOf = [&](int triangle) {
    return int(std::ranges::find(triangles[std::size_t(triangle)].points, point) -
               triangles[std::size_t(triangle)].points);
  };
  auto areaOf = [&](const Triangle& triangle) {
    const int* at = triangle.points;
    auto place = [&](int i) { return points[std::size_t(at[i])].position; };
    return ((place(1) - place(0)) ^ (place(2) - place(0))).Norm() / 2;
  };
  std::vector<int> around = std::move(users[std::size_t(point)]);
  Triangle& first = triangles[std::size_t(around.back())];  // the youngest tells what the others are compared with
  int shared = first.normals[cornerOf(around.back())], made = int(normals.size());
  float area = areaOf(first);
  QORMathVectorf sum = area * first.normal;
  std::vector<int> split;
  for (std::size_t i = around.size(); i-- > 0;) {
    Triangle& triangle = triangles[std::size_t(around[i])];
    int corner = cornerOf(around[i]), own = triangle.normals[corner];
    bool isFirst = i + 1 == around.size();
    bool isSmooth = isFirst;
    if (!isFirst && shared >= 0 && own >= 0)
      isSmooth = GetAngle(normals[std::size_t(shared)], normals[std::size_t(own)]) <= smooth;
    if (!isFirst && shared < 0 && own < 0) isSmooth = GetAngle(first.normal, triangle.normal) <= creaseAngle;
    if (!isSmooth) {
      split.push_back(around[i]);
      continue;
    }
    triangle.normals[corner] = shared >= 0 ? shared : made;
    if (isFirst || shared >= 0) continue;
    float more = areaOf(triangle);
    sum = sum + more * triangle.normal;
    area += more;
  }
  if (shared < 0) {
    if (area > 0) sum = sum / area;
    sum.Normalize();
    normals.push_back(sum);
  }
  points[std::size_t(point)].normal = normals[std::size_t(shared >= 0 ? shared : made)];
  if (split.empty()) return;
  int other = int(points.size());
  points.push_back({points[std::size_t(point)].position, {}});
  for (int triangle : split) triangles[std::size_t(triangle)].points[cornerOf(triangle)] = other;
  users.push_back(std::move(split));
}

bool QORNavMapping::_computeVertexDefinition() {
  if (points.empty()) return false;
  std::vector<std::vector<int>> users(points.size());
  for (std::size_t i = 0; i < triangles.size(); ++i)
    for (int corner : triangles[i].points) users[std::size_t(corner)].push_back(int(i));
  QORMathPointf low = points[0].position, high = low;
  for (std::size_t i = 0; i < points.size(); ++i) {
    points[i].number = -1;
    if (users[i].empty()) continue;
    const QORMathPointf at = points[i].position;
    low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
    high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
    SplitCorners(int(i), users);
  }
  QORMathVectorf diagonal = high - low;
  bounds = QOR3DBoundingSphere(low + diagonal / 2, diagonal.Norm() / 2);
  return true;
}

// ---- the representation

QORSurfacicRep* QORNavMapping::EndFacetList(int type) {
  total += long(triangles.size());
  if (condenses) _condenseVertex();
  if (triangles.empty()) return nullptr;
  if (order == ByNormals) Orient();
  if (!_computeVertexDefinition()) return nullptr;
  FacetGroups groups(triangles, points, normals);
  auto rep = qor::Take(new QORSurfacicRep);
  while (groups.Next()) {
    QORGraphicAttributeSet set = groups.GetAttributes(type);
    if (!rep->GetGPNumber()) rep->SetGraphicAttributeSet(set);
    QORGraphicPrimitive* face = groups.MakePrimitive();
    rep->AddGeomFace(face, set);
    face->Release();
  }
  rep->SetGeomSag(0);
  rep->SetBoundingElement(bounds);
  if (makesLevels) _generateLevelOfDetail(rep);
  rep->AddRef();
  return rep;
}

void QORNavMapping::_generateLevelOfDetail(QORSurfacicRep* rep) {
  constexpr float ratios[] = {0.5f, 0.75f, 0.875f, 0.937f, 0.968f, 0.984f, 0.992f}, shareOfSize = 0.2f;
  bool hasSag = rep->GetGeomSag() > 1e-6f;
  int count = int(std::size(ratios));
  float* sags = nullptr;
  QORLodGeometry* levels = nullptr;
  MakeLods(rep->GroupFaces(), &count, ratios, hasSag ? rep->GetGeomSag() : shareOfSize, !hasSag, sags, levels);
  for (int i = 0; i < count; ++i) {
    auto face = qor::Take(FaceOf(levels[i], false));
    rep->AddLOD(face, rep->DominantAttribute(), sags[i]);
  }
  ClearLods(count, sags, levels);
}
