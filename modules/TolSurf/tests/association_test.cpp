// The class of two surfaces taken as one agrees with the motions that leave both in place, whatever their position.
#include <gtest/gtest.h>

#include <array>
#include <memory>

#include "TolSurf/association/QORMathComputeRGE.h"

namespace {
using Math = std::unique_ptr<QORMathRGE>;
using Motion = std::array<double, 6>;  // of a rigid body: its rotation w, and the velocity v of the origin

// Conditions on motions, each of which has to be 0.
struct Conditions {
  std::vector<Motion> rows;

  // The velocity of a point, v + w × p, along a direction.
  void PointStays(const QORMathPoint& p, const QORMathVector& along) {
    QORMathVector turn = (p - QORMathO) ^ along;
    rows.push_back({turn.GetX(), turn.GetY(), turn.GetZ(), along.GetX(), along.GetY(), along.GetZ()});
  }

  void NoTurn(const QORMathVector& about) { rows.push_back({about.GetX(), about.GetY(), about.GetZ(), 0, 0, 0}); }

  int Rank() const {
    auto left = rows;
    int rank = 0;
    for (int column = 0; column < 6; ++column) {
      auto largest = std::max_element(left.begin() + rank, left.end(), [&](const Motion& a, const Motion& b) {
        return std::abs(a[column]) < std::abs(b[column]);
      });
      if (largest == left.end() || std::abs((*largest)[column]) < 1e-7) continue;
      std::swap(*largest, left[rank]);
      for (size_t row = rank + 1; row < left.size(); ++row) {
        double factor = left[row][column] / left[rank][column];
        for (int i = 0; i < 6; ++i) left[row][i] -= factor * left[rank][i];
      }
      ++rank;
    }
    return rank;
  }
};

// What each class leaves free.
void Add(Conditions& conditions, const QORMathRGE& surface) {
  QORMathPoint point;
  QORMathLine line;
  QORMathPlane plane;
  surface.GetMathPoint(point);
  surface.GetMathLine(line);
  surface.GetMathPlane(plane);
  QORMathPlane across(line.GetOrigin(), line.GetDirection());
  const QORMathVector all[] = {QORMathI, QORMathJ, QORMathK},
                      sides[] = {across.GetFirstDirection(), across.GetSecondDirection()};
  auto type = surface.GetTTRSclass();
  if (type == QORMmrTTRSClass_Spherical)
    for (auto& direction : all) conditions.PointStays(point, direction);
  if (type == QORMmrTTRSClass_Planar) {
    conditions.PointStays(plane.GetOrigin(), plane.GetNormal());
    conditions.NoTurn(plane.GetFirstDirection());
    conditions.NoTurn(plane.GetSecondDirection());
  }
  if (type == QORMmrTTRSClass_Cylindrical || type == QORMmrTTRSClass_Revolute)
    for (auto& side : sides) {
      conditions.NoTurn(side);
      conditions.PointStays(line.GetOrigin(), side);
    }
  if (type == QORMmrTTRSClass_Revolute) conditions.PointStays(line.GetOrigin(), line.GetDirection());
  if (type == QORMmrTTRSClass_Prismatic || type == QORMmrTTRSClass_Complex)
    for (auto& direction : all) conditions.NoTurn(direction);
  if (type == QORMmrTTRSClass_Prismatic)
    for (auto& side : sides) conditions.PointStays(line.GetOrigin(), side);
  if (type == QORMmrTTRSClass_Complex)
    for (auto& direction : all) conditions.PointStays(QORMathO, direction);
}

QORMmrTTRSClass ClassByMotions(const QORMathRGE& a, const QORMathRGE& b) {
  Conditions conditions;
  Add(conditions, a);
  Add(conditions, b);
  int motions = 6 - conditions.Rank();
  for (auto& direction : {QORMathI, QORMathJ, QORMathK}) conditions.NoTurn(direction);
  int shifts = 6 - conditions.Rank();
  if (motions == 3) return shifts ? QORMmrTTRSClass_Planar : QORMmrTTRSClass_Spherical;
  if (motions == 2) return QORMmrTTRSClass_Cylindrical;
  if (motions == 1) return shifts ? QORMmrTTRSClass_Prismatic : QORMmrTTRSClass_Revolute;
  return QORMmrTTRSClass_Complex;
}

// One of each class on a frame; lines and normals run along a direction.
std::vector<Math> SurfacesAt(const QORMathPoint& origin, const QORMathDirection& along) {
  QORMathLine line(origin, along);
  QORMathPlane holding(origin, along, QORMathPlane(origin, along).GetFirstDirection());
  std::vector<Math> surfaces;
  for (int type = 0; type < 6; ++type)
    surfaces.emplace_back(
        NewMathRGE(QORMmrTTRSClass(type), origin, line, type == 2 ? QORMathPlane(origin, along) : holding));
  return surfaces;
}

Math Together(const Math& a, const Math& b) { return Math(QORMathComputeRGE::ComputeRGE(a.get(), b.get())); }
}  // namespace

TEST(Association, HasTheClassThatTheMotionsSay) {
  QORMathPoint somewhere(3, -7, 12);
  QORMathDirection up(0, 0, 1), side(1, 0, 0), slanted(0.3, -0.5, 0.8);
  for (auto& first : SurfacesAt(somewhere, up))
    for (auto& origin : {somewhere, somewhere + 5 * up, somewhere + 4 * side, somewhere + 9 * slanted})
      for (auto& along : {up, -up, side, slanted})
        for (auto& second : SurfacesAt(origin, along))
          for (bool swapped : {false, true}) {
            Math both = swapped ? Together(second, first) : Together(first, second);
            ASSERT_TRUE(both);
            EXPECT_EQ(both->GetTTRSclass(), ClassByMotions(*first, *second))
                << first->GetTTRSclass() << " and " << second->GetTTRSclass() << ", swapped " << swapped;
            if (both->GetTTRSclass() == first->GetTTRSclass() || swapped) continue;
            // What was found stays in place with both: taken together with them, it changes nothing any more.
            EXPECT_EQ(Together(both, first)->GetTTRSclass(), both->GetTTRSclass());
          }
}

TEST(Association, FindsPointLineAndPlane) {
  Math axis(new QORMathCylindricalRGE({QORMathPoint(2, 0, -1), QORMathDirection(1, 0, 1)}));
  Math ground(new QORMathPlanarRGE(QORMathPlane(QORMathO, QORMathK)));
  // The axis is at a distance of 1 below the plane and meets it where its direction ends.
  Math crossing(new QORMathCylindricalRGE({QORMathPoint(0, 0, -std::sqrt(0.5)), QORMathDirection(1, 0, 1)}));
  for (auto& cylinder : {&axis, &crossing}) {
    QORMathPlane plane;
    Together(ground, *cylinder)->GetMathPlane(plane);
    EXPECT_TRUE(plane.GetNormal().IsOrthogonal(QORMathK));  // it holds the axis and the normal
    EXPECT_TRUE(plane.GetNormal().IsOrthogonal(QORMathDirection(1, 0, 1)));
  }

  Math near(new QORMathSphericalRGE({0, 0, 0.00009})), origin(new QORMathSphericalRGE(QORMathO)),
      apart(new QORMathSphericalRGE({0, 0, 0.0001}));
  EXPECT_EQ(Together(origin, near)->GetTTRSclass(), QORMmrTTRSClass_Spherical);
  EXPECT_EQ(Together(origin, apart)->GetTTRSclass(), QORMmrTTRSClass_Revolute);
}

TEST(Association, OfManyAndOfOne) {
  Math sides[] = {Math(new QORMathPlanarRGE(QORMathPlane(QORMathO, QORMathK))),
                  Math(new QORMathPlanarRGE(QORMathPlane(QORMathO, QORMathI))),
                  Math(new QORMathPlanarRGE(QORMathPlane(QORMathO, QORMathJ)))};
  QORRawCollPV all, same{sides[0].get(), sides[0].get()}, none;
  for (auto& side : sides) all.Append(side.get());
  EXPECT_EQ(Math(QORMathComputeRGE::ComputeRGE(all))->GetTTRSclass(), QORMmrTTRSClass_Complex);
  EXPECT_EQ(QORMathComputeRGE::ComputeRGE(same), sides[0].get());
  EXPECT_EQ(same.Size(), 1);
  EXPECT_EQ(QORMathComputeRGE::ComputeRGE(none), nullptr);
  QORMathRGE unclassified;
  EXPECT_EQ(QORMathComputeRGE::ComputeRGE(&unclassified, sides[0].get()), nullptr);
}
