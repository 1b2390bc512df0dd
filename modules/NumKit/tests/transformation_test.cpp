// Transformations and quaternions, against Eigen and against what they leave in place.
#include <gtest/gtest.h>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathLine.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathQuaternion.h"
#include "NumKit/QORMathTransformation1D.h"
#include "NumKit/tests/eigen.h"

using T = QORMathTransformation;

static Eigen::Affine3d E(const T& t) {
  return Eigen::Translation3d(E(t.GetVector())) * Eigen::Affine3d(E(t.GetMatrix()));
}

static void ExpectNear(const T& t, const T& expected, double tolerance = 1e-12) {
  EXPECT_TRUE((E(t).matrix() - E(expected).matrix()).norm() < tolerance) << E(t).matrix() << "\ninstead of\n"
                                                                         << E(expected).matrix();
}

TEST(Transformation, AgreesWithEigen) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    T a(random.Matrix(), random.Vector()), b = random.Motion();
    QORMathPoint p = random.Point();
    EXPECT_TRUE(E(a * p).isApprox(E(a) * E(p), 1e-12));
    EXPECT_TRUE(E(a * (b * p)).isApprox(E((a * b) * p), 1e-11));
    EXPECT_TRUE((b.Inverse() * b).IsIdentity());
    double coefs[16], radians = random.Number(3);
    a.GetCoef(coefs, 16);
    EXPECT_EQ(Eigen::Matrix4d(coefs), E(a).matrix());
    ExpectNear(T(coefs, 16), a, 1e-300);
    a.GetCoef(coefs, 12);
    ExpectNear(T(coefs, 12), a, 1e-300);

    QORMathLine axis(p, random.Vector());
    Eigen::Affine3d turn =
        Eigen::Translation3d(E(p)) * Eigen::AngleAxisd(radians, E(axis.GetDirection())) * Eigen::Translation3d(-E(p));
    EXPECT_TRUE(E(T(radians, axis)).isApprox(turn, 1e-12));
    ExpectNear(T(axis, radians * 180 / QORPI), T(radians, axis));
  }
}

// Each elementary map is recognised again, with what defines it.
TEST(Transformation, Recognition) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    QORMathPoint p = random.Point(10), centre;
    QORMathVector v = random.Vector();
    QORMathPlane mirror;
    QORMathLine axis;
    double ratio = i % 2 ? random.Number(5) : random.Number(1e6), found, angle = random.Number(3.1);
    if (i % 4 == 0) angle = QORPI;
    if (i % 4 == 1) angle = 1e-5;  // the axis is still found where the points hardly move

    T homothety(p, ratio), reflection(p, v), rotation(angle, QORMathLine(p, v));
    ASSERT_TRUE(homothety.IsScaling(centre, found)) << ratio;
    EXPECT_NEAR(found, ratio, 1e-9);
    EXPECT_NEAR(centre.DistanceTo(p), 0, 1e-9);
    EXPECT_FALSE(homothety.IsRotation(axis, found) || homothety.IsReflection(mirror));

    ASSERT_TRUE(reflection.IsReflection(mirror));
    EXPECT_NEAR(mirror.DistanceTo(p), 0, 1e-10);
    EXPECT_TRUE(QORMathVector(mirror.GetNormal()).IsParallel(v));
    EXPECT_TRUE((reflection * reflection).IsIdentity());
    EXPECT_FALSE(reflection.IsRotation(axis, found) || reflection.IsScaling(centre, found));
    ExpectNear(T(mirror), reflection, 1e-10);

    ASSERT_TRUE(rotation.IsRotation(found, axis, 0));
    EXPECT_NEAR(std::abs(found), std::abs(angle), 1e-9);
    EXPECT_NEAR(axis.DistanceTo(p), 0, 1e-6);
    ExpectNear(T(found, axis), rotation, 1e-9);
    EXPECT_FALSE(rotation.IsReflection(mirror) || rotation.IsScaling(centre, found));
    EXPECT_TRUE(rotation.IsSimilitude(found) && found == 1);
  }
  double degrees, ratio;
  QORMathLine axis;
  QORMathPoint centre;
  ASSERT_TRUE(T(0.3, QORMathLine({1, 0, 0}, QORMathK)).IsRotation(axis, degrees));
  EXPECT_NEAR(std::abs(degrees), 17.188733853924695, 1e-12);
  EXPECT_TRUE(T().IsIdentity() && T(QORMathVector(1e-13, 0, 0)).IsIdentity());
  EXPECT_FALSE(T(1e-9, QORMathLine()).IsIdentity() || T(QORMathI).IsScaling(centre, ratio));
  EXPECT_TRUE(T().IsScaling(centre, ratio) && ratio == 1);
  EXPECT_FALSE(T().IsRotation(axis, degrees));
}

TEST(Transformation, Stretching) {
  QORMathAxis axis({1, 2, 3}, {1, 1, 0}, {-1, 1, 0}, {0, 0, 1});
  double ratios[3] = {2, 3, -1};
  T stretch(axis, ratios);
  EXPECT_EQ(stretch * axis.GetOrigin(), axis.GetOrigin());
  EXPECT_NEAR((stretch * axis.GetFirstDirection() - 2 * axis.GetFirstDirection()).Norm(), 0, 1e-14);
  EXPECT_NEAR((stretch * axis.GetSecondDirection() - 3 * axis.GetSecondDirection()).Norm(), 0, 1e-14);
  EXPECT_NEAR((stretch * axis.GetThirdDirection() + axis.GetThirdDirection()).Norm(), 0, 1e-14);
  QORMathPlane plane({0, 0, 5}, QORMathK);
  EXPECT_EQ(T(plane, 3) * QORMathPoint(1, 1, 7), QORMathPoint(1, 1, 11));
}

TEST(Transformation, BetweenFrames) {
  Random random;
  QORMathAxis frame = random.Motion() * QORMathOIJK, other = random.Motion() * QORMathOIJK;
  T there(QORMathOIJK, frame), back(frame, QORMathOIJK);
  EXPECT_EQ(there * QORMathPoint(0, 0, 1), frame.GetOrigin() + frame.GetThirdDirection());
  ExpectNear(there * back, T());
  QORMathVector u, v, w;
  other.GetDirections(u, v, w);
  QORMath3x3Matrix m = T(frame, other).GetMatrix();
  EXPECT_NEAR(m.GetThirdColumn().GetY(), frame.GetSecondDirection() * w, 1e-14);
  EXPECT_EQ(T(frame, other) * frame.GetOrigin(), other.GetOrigin());
}

TEST(Transformation, Interpolation) {
  Random random;
  for (int i = 0; i < 300; ++i) {
    T first = random.Motion(), second = random.Motion();
    if (i % 3 == 1) {
      first = first * T(QORMathOIJ);
      second = second * T(QORMathOIJ);
    }
    if (i % 3 == 2) second = T(random.Vector()) * first;
    ExpectNear(T(0, first, second), first);
    ExpectNear(T(1, first, second), second, 1e-11);
    T half(0.5, first, second);
    EXPECT_TRUE(half.IsIsometry());
    // Both halves turn by the same angle.
    ExpectNear(T(half.GetMatrix() * first.GetMatrix().Transpose(), {}),
               T(second.GetMatrix() * half.GetMatrix().Transpose(), {}));
  }
  T turn(0.4, QORMathLine({1, 0, 0}, QORMathK)), half(0.5, T(), turn);
  ExpectNear(half, {QORMath3x3Matrix(QORMathK, 0.2), turn.GetVector() / 2});
  ExpectNear(T(0.5, T(), T(QORMathPoint(), -1)), T());  // no rotation leads there
}

TEST(Transformation, Images) {
  T turn(QORMathLine(), 90.), grow(QORMathPoint(1, 0, 0), 3);
  QORMathLine line = grow * QORMathLine({0, 0, 0}, QORMathVector(0, 5, 0));
  EXPECT_EQ(line.GetOrigin(), QORMathPoint(-2, 0, 0));
  EXPECT_EQ(line.GetScale(), 3);
  EXPECT_NEAR((turn * QORMathOIJ).GetNormal() * QORMathJ, -1, 1e-15);
  EXPECT_NEAR((turn * QORMathOIJK).GetSecondDirection() * QORMathK, 1, 1e-15);
}

TEST(Transformation, Errors) {
  const std::string input = "QORMathInputError";
  const T flat(QORMathPoint(), 0.);
  T kept(QORMathI);
  double coefs[16];
  EXPECT_EQ(ErrorOf([&] { flat.Inverse(); }), std::pair(input, 0x20001u));
  EXPECT_FALSE(flat.Inverse(kept));
  EXPECT_EQ(kept.GetVector().GetX(), 1);
  EXPECT_EQ(ErrorOf([&] { T(0.5, kept, flat); }), std::pair(input, 0x20002u));
  EXPECT_EQ(ErrorOf([&] { flat* QORMathOIJK; }), std::pair(input, 0x20003u));
  EXPECT_EQ(ErrorOf([&] { kept.SetCoef(coefs, 9); }), std::pair(input, 0x20006u));
  QORError* error = qor::Guard([&] { kept.GetCoef(coefs, 9); });
  ASSERT_TRUE(error);
  EXPECT_EQ(error->GetMessageText(),
            "The dimension of the double array should be 12 or 16 in the method "
            "QORMathTransformation::QORMathTransformation.");
  Flush(error);
}

TEST(Transformation, OfTheLine) {
  QORMathTransformation1D map(0, 10, 1, 20), other(1, 3, 3, 9);
  EXPECT_EQ(map.Apply(0), 10);
  EXPECT_EQ(map.Apply(1), 20);
  EXPECT_EQ(other.GetVector1D(), 0);
  EXPECT_EQ(QORMathTransformation1D(0.1, 0.3, 0.3, 0.9).GetVector1D(), 0);  // not the rounding of a difference
  EXPECT_EQ((map * other).Apply(2), map.Apply(other.Apply(2)));
}

TEST(Quaternion, AgreesWithEigen) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    double a[4] = {random.Number(), random.Number(), random.Number(), random.Number()}, b[4], found[4];
    for (double& number : b) number = random.Number();
    QORMathQuaternion p(a), q(b), quotient = p / q;
    Eigen::Quaterniond ep(a[0], a[1], a[2], a[3]), eq(b[0], b[1], b[2], b[3]);
    auto expect = [&](const QORMathQuaternion& value, const Eigen::Quaterniond& expected) {
      value.GetCoord(found);
      EXPECT_LT((Eigen::Quaterniond(found[0], found[1], found[2], found[3]).coeffs() - expected.coeffs()).norm(),
                1e-12 * (1 + expected.norm()));
    };
    expect(p * q, ep * eq);
    expect(quotient, ep * eq.inverse());
    expect((p += q) -= q, ep);
    expect(2 * p, Eigen::Quaterniond(2 * ep.coeffs()));

    QORMath3x3Matrix matrix;
    QORMathPoint point = random.Point(), image;
    p.QuaternionToRotMatrix(matrix);
    p.Rotate(point, image);
    EXPECT_LT((E(matrix) - ep.normalized().matrix()).norm(), 1e-14);
    EXPECT_TRUE(matrix.IsIsometry());
    EXPECT_LT((E(image) - ep.normalized() * E(point)).norm(), 1e-14);
  }
}

TEST(Quaternion, OutOfNothing) {
  double coords[4];
  QORMathQuaternion q(nullptr);
  EXPECT_EQ(q.Norm(), 1);
  q.SetCoord(nullptr);
  EXPECT_EQ(q.Norm(), 0);
  q.Normalize();
  q.GetCoord(coords);
  EXPECT_EQ(coords[0], 1);
  testing::internal::CaptureStdout();
  q.Print();
  EXPECT_EQ(testing::internal::GetCapturedStdout(), "Quaternion: \n[ 1, (0,  0,  0) ];\n");
}
