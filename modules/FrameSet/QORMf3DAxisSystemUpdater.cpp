#include "FrameSet/QORMf3DAxisSystemUpdater.h"

#include <algorithm>
#include <vector>

#include "FrameSet/coordinates.h"
#include "FrameSet/trace.h"
#include "NumKit/QORMath3x3Matrix.h"
#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathTransformation.h"
#include "geometry/QORLine.h"
#include "geometry/QORPlane.h"
#include "geometry/QORPoint.h"

static QORMathVector Directed(const QORMathVector& vector, int type) {
  return type == QORAxisSystemOppositeDirection ? -vector : vector;
}

HRESULT QORMf3DAxisSystemUpdater::UpdateLiteralsFromGeometry(const QORBaseUnknown_var& element,
                                                             QORAxisSystemDirectionType type,
                                                             const QORICkeParm_var row[3], double originX,
                                                             double originY, double originZ) {
  if (type == QORAxisSystemCoordinatesDirection || !element) return S_OK;
  QORMathVector vector;
  if (QORPoint_var point = element)
    vector = point->GetPoint() - QORMathPoint(originX, originY, originZ);
  else if (QORPlane_var plane = element)
    vector = plane->GetMathPlane().GetNormal();
  else if (QORLine_var line = element)
    vector = line->GetDirection();
  frames::Write(row, Directed(vector, type));
  return S_OK;
}

// --- Origin ---

static QORMathLine Intersection(const QORMathPlane& a, const QORMathPlane& b) {
  QORMathLine line;  // the x axis stays when the planes are parallel
  a.Intersect(b, line);
  return line;
}

static QORMathPoint ImplicitOrigin(std::vector<QORMathPlane> planes, std::vector<QORMathLine> lines,
                                   const QORMathPoint& reference) {
  if (planes.size() == 3) {
    lines = {Intersection(planes[1], planes[2])};
    planes.resize(1);
  } else if (planes.size() == 2) {
    lines.push_back(Intersection(planes[0], planes[1]));
    planes.clear();
  }
  QORMathPoint origin = lines.size() + planes.size() > 1 ? lines[0].GetOrigin() : reference;
  if (lines.size() > 1)
    lines[1].Project(origin, origin);
  else if (!planes.empty())
    planes[0].Project(origin, origin);
  else if (!lines.empty())
    lines[0].Project(origin, origin);
  return origin;
}

HRESULT QORMf3DAxisSystemUpdater::BuildImplicitOrigin(const int types[4], const QORBaseUnknown_var elements[4],
                                                      const QORMathAxis& reference,
                                                      const QORICkeParm_var parameters[4][3]) {
  if (types[0] == QORAxisSystemCoordinatesPoint || elements[0]) return S_OK;
  std::vector<QORMathPlane> planes;
  std::vector<QORMathLine> lines;
  for (int axis = 1; axis <= 3; ++axis) {
    if (QORPoint_var(elements[axis])) return S_OK;  // the axis runs from the origin that is there
    if (QORPlane_var plane = elements[axis])
      planes.push_back(plane->GetMathPlane());
    else if (QORLine_var line = elements[axis])
      lines.emplace_back(line->GetOrigin(), QORMathVector(line->GetDirection()));
  }
  frames::Write(parameters[0], ImplicitOrigin(planes, lines, reference.GetOrigin()));
  return S_OK;
}

// --- Axes ---

static constexpr double NullVector = 1e-5;

static bool IsNull(const QORMathVector& vector) { return vector.Norm() < NullVector; }

static QORMathVector Normalized(QORMathVector vector) {
  vector.Normalize();
  return vector;
}

namespace {
// Positions count from 0 here: the next axis in the circle is (axis + 1) % 3.
struct Axis {
  QORMathVector vector;
  bool computed = false;
};
}  // namespace

// The second axis lies in the plane of the reference that is orthogonal to the given axis' own one.
static void CompleteOne(Axis axes[3], int given, const QORMathVector reference[3]) {
  const QORMathVector& first = axes[given].vector;
  if (IsNull(first)) return;
  Axis &second = axes[(given + 1) % 3], &third = axes[(given + 2) % 3];
  QORMathLine line;
  bool meet = QORMathPlane(QORMathO, first).Intersect(QORMathPlane(QORMathO, reference[given]), line) == 1;
  QORMathVector along = meet ? QORMathVector(line.GetDirection()) : reference[(given + 1) % 3];
  third.vector = Normalized(first ^ along);
  second.vector = Normalized(third.vector ^ first);  // "along", were it not for planes that are only almost parallel
}

// Null or parallel axes tell nothing: what the user gave stays.
static void CompleteTwo(Axis axes[3], int missing) {
  int after = (missing + 1) % 3, before = (missing + 2) % 3;
  Axis &first = axes[std::min(after, before)], &second = axes[std::max(after, before)];
  if (IsNull(first.vector) || IsNull(second.vector)) return axisSystemTrace("One input vector is null");
  QORMathVector along, across;
  second.vector.OrthoComponents(first.vector, along, across);
  if (IsNull(across)) return;
  second.computed = !second.vector.IsOrthogonal(first.vector);
  second.vector = Normalized(across);
  axes[missing].vector = Normalized(axes[after].vector ^ axes[before].vector);
}

HRESULT QORMf3DAxisSystemUpdater::BuildOrthogonalAxisSystem(const int types[4], const QORBaseUnknown_var elements[4],
                                                            const QORMathAxis& reference,
                                                            const QORICkeParm_var parameters[4][3], int& isDirect) {
  isDirect = QORAxisSystemNotOrthogonal;
  const QORMathVector directions[3] = {reference.GetFirstDirection(), reference.GetSecondDirection(),
                                       reference.GetThirdDirection()};
  Axis axes[3];
  std::vector<int> given, missing;
  for (int i = 0; i < 3; ++i) {
    const QORBaseUnknown_var& element = elements[i + 1];
    QORPoint_var point = element;
    axes[i].vector = Normalized(point ? Directed(point->GetPoint() - frames::ReadPoint(parameters[0]), types[i + 1])
                                      : frames::Read(parameters[i + 1]));
    axes[i].computed = types[i + 1] != QORAxisSystemCoordinatesDirection && !element;
    (axes[i].computed ? missing : given).push_back(i);
  }

  if (given.empty())
    for (int i = 0; i < 3; ++i) axes[i].vector = directions[i];
  else if (given.size() == 1)
    CompleteOne(axes, given[0], directions);
  else if (given.size() == 2)
    CompleteTwo(axes, missing[0]);

  for (int i = 0; i < 3; ++i)
    if (axes[i].computed) frames::Write(parameters[i + 1], axes[i].vector);
  QORMath3x3Matrix matrix(axes[0].vector, axes[1].vector, axes[2].vector);
  if (!matrix.IsIsometry()) return E_INVALIDARG;
  isDirect = matrix.Determinant() > 0;
  return S_OK;
}

// By the shortest turn that takes one direction to another. The vector is orthogonal to the first, and then to the
// second.
static QORMathVector TurnedAlong(const QORMathVector& vector, const QORMathVector& from, const QORMathVector& to) {
  const QORMathVector axis = from ^ to;
  const QORMathVector turned =
      IsNull(axis) ? vector : QORMathTransformation(from.GetAngleTo(to), QORMathLine(QORMathO, axis)) * vector;
  QORMathVector along, across;
  turned.OrthoComponents(to, along, across);
  return Normalized(across);
}

HRESULT QORMf3DAxisSystemUpdater::TurnAlong(const QORBaseUnknown_var elements[4], const QORMathVector former[3],
                                            const QORICkeParm_var parameters[4][3], int& isDirect) {
  const QORMath3x3Matrix frame(Normalized(former[0]), Normalized(former[1]), Normalized(former[2]));
  std::vector<int> picked;
  for (int i = 0; i < 3; ++i)
    if (elements[i + 1]) picked.push_back(i);
  if (!frame.IsIsometry() || picked.empty() || picked.size() == 3) return E_INVALIDARG;

  const int first = picked[0], second = picked.size() == 2 ? picked[1] : (first + 1) % 3, third = 3 - first - second;
  Axis axes[3];
  for (int i : picked) axes[i].vector = Normalized(frames::Read(parameters[i + 1]));
  if (picked.size() == 1)
    axes[second].vector = TurnedAlong(Normalized(former[second]), Normalized(former[first]), axes[first].vector);
  CompleteTwo(axes, third);
  if (frame.Determinant() < 0) axes[third].vector = -axes[third].vector;
  const QORMath3x3Matrix turned(axes[0].vector, axes[1].vector, axes[2].vector);
  if (!turned.IsIsometry()) return E_INVALIDARG;
  isDirect = turned.Determinant() > 0;
  for (int i : {second, third}) frames::Write(parameters[i + 1], axes[i].vector);
  return S_OK;
}
