// What is laid onto what, on elements at random places.
#include <gtest/gtest.h>

#include <random>

#include "NumKit/QORMathDirection.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "PartKernel/testing/models.h"
#include "ShiftDesk/placing/picked_elements.h"
#include "geometry/QORGeoFactory.h"

namespace {
struct Snapping : testing::Test {
  double Random() { return std::uniform_real_distribution<>(-100, 100)(numbers); }

  QORMathPoint Point() { return {Random(), Random(), Random()}; }

  QORMathVector Vector() { return {Random(), Random(), Random()}; }

  // A point, a line or a plane.
  PickedElement Make(int kind) {
    QORMathPoint at = Point();
    if (kind == 0) return PickedElement(factory->createPoint(at));
    if (kind == 1) return PickedElement(factory->createLine(at, QORMathDirection(Vector())));
    return PickedElement(factory->createPlane(QORMathPlane(at, QORMathDirection(Vector()))));
  }

  std::mt19937 numbers{7};
  PartModel model;
  QORGeoFactory_var factory = model.Geometry();
};

// How far the moved element is from lying in the target, or the target from lying in it.
double Gap(const QORMathTransformation& motion, const PickedElement& moved, const PickedElement& target) {
  if (moved.point) {
    QORMathPoint at = motion * moved.point->GetPoint();
    if (target.point) return (at - target.point->GetPoint()).Norm();
    if (target.line)
      return (Projection(at, QORMathLine(target.line->GetOrigin(), QORMathVector(target.line->GetDirection()))) - at)
          .Norm();
    return (Projection(at, target.plane->GetMathPlane()) - at).Norm();
  }
  if (target.point || (moved.plane && target.line)) return Gap(motion.Inverse(), target, moved);
  // Two points far apart tell the line, three the plane.
  QORMathPoint origin = moved.line ? moved.line->GetOrigin() : moved.plane->GetMathPlane().GetOrigin();
  std::vector<QORMathVector> along;
  if (moved.line) along = {QORMathVector(moved.line->GetDirection())};
  if (moved.plane)
    along = {QORMathVector(moved.plane->GetMathPlane().GetFirstDirection()),
             QORMathVector(moved.plane->GetMathPlane().GetSecondDirection())};
  along.push_back(QORMathVector(0, 0, 0));
  double gap = 0;
  for (const QORMathVector& step : along) {
    QORMathPoint at = motion * (origin + 10 * step);
    QORMathPoint on =
        target.line ? Projection(at, QORMathLine(target.line->GetOrigin(), QORMathVector(target.line->GetDirection())))
                    : Projection(at, target.plane->GetMathPlane());
    gap = std::max(gap, (on - at).Norm());
  }
  return gap;
}
}  // namespace

// However little it leans to one side or the other.
TEST_F(Snapping, AnUprightLineFallsOneWay) {
  PickedElement floor(factory->createPlane(QORMathOIJ));
  for (double slant : {-1e-9, 0., 1e-9}) {
    PickedElement line(factory->createLine(Point(), QORMathDirection(slant, 0, 1)));
    EXPECT_NEAR((MotionOnto(line, floor) * QORMathVector(0, 0, 1)).GetX(), 1, 1e-8) << slant;
  }
}

TEST_F(Snapping, LaysEachKindOntoEach) {
  for (int i = 0; i < 90; ++i) {
    PickedElement moved = Make(i % 3), target = Make(i / 3 % 3);
    EXPECT_LT(Gap(MotionOnto(moved, target), moved, target), 1e-9) << moved.Kind() << " onto " << target.Kind();
  }
}
