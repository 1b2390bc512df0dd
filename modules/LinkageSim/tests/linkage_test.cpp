// What the joint commands decide by numbers alone. Scenarios show them at work.
#include <gtest/gtest.h>

#include "LinkageSim/checks/QORSiKinFilter.h"

TEST(JointFilter, ALineLiesInAPlane) {
  const QORMathPlane plane(QORMathPoint(5, 5, 10), QORMathVector(1, 0, 0), QORMathVector(0, 1, 0));

  const struct {
    double height, slope;
    int lies;
  } cases[] = {{10, 0, 1}, {10 + 5e-7, 5e-7, 1}, {10 + 2e-6, 0, 0}, {10, 2e-6, 0}};

  for (auto& [height, slope, lies] : cases)
    EXPECT_EQ(QORSiKinFilter::LineInPlane(QORMathLine(QORMathPoint(0, 0, height), QORMathVector(1, 1, slope)), plane),
              lies)
        << height << " " << slope;
}
