// Matrices, their eigenvectors and cubic equations, against Eigen and closed forms.
#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "NumKit/tests/eigen.h"

namespace {
struct EigenSystem {
  explicit EigenSystem(const QORMath3x3Matrix& m) {
    unsigned char done;
    m.EigenVectors(count, values, independent, vectors, done);
    EXPECT_TRUE(done);
  }

  int count;
  double values[3];
  unsigned char independent[3];
  QORMathVector vectors[3];
};

const QORMathVector x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
}  // namespace

TEST(Matrix, AgreesWithEigen) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    QORMath3x3Matrix m = random.Matrix(), n = random.Matrix(), rotation = random.Rotation();
    QORMathVector v = random.Vector();
    EXPECT_TRUE(E(m * n).isApprox(E(m) * E(n), 1e-12));
    EXPECT_TRUE(E(m * v).isApprox(E(m) * E(v), 1e-12));
    EXPECT_NEAR(m.Determinant(), E(m).determinant(), 1e-13);
    EXPECT_LT((E(m.Inverse()) - E(m).inverse()).norm(), 1e-9 * E(m).inverse().squaredNorm());
    EXPECT_LT((E(rotation.Inverse()) - E(rotation).inverse()).norm(), 1e-14);
    double angle = random.Number(3);
    EXPECT_LT((E(QORMath3x3Matrix(v, angle)) - Eigen::AngleAxisd(angle, E(v).normalized()).matrix()).norm(), 1e-14);
  }
}

// The remembered kind shows in the tests and in the exact determinant.
TEST(Matrix, Kinds) {
  const QORMath3x3Matrix general(1, 2, 3, 4, 5, 6, 7, 8, 10), turn(z, 0.3), mirror(z);

  struct {
    QORMath3x3Matrix matrix;
    bool scaling, isometry;
    double determinant;
  } cases[] = {
      {QORMath3x3Matrix(), true, true, 1},
      {QORMath3x3Matrix(2), true, false, 8},
      {QORMath3x3Matrix(-1), true, true, -1},
      {QORMath3x3Matrix(0), false, false, 0},
      {QORMath3x3Matrix(1, 1, 2), false, false, 2},
      {QORMath3x3Matrix(2 * x, 2 * y, -2 * z), true, false, -8},
      {QORMath3x3Matrix(x, QORMathVector(2e-12, 1, 0), z), false, false, 1},
      {turn, true, true, 1},
      {turn * turn, true, true, 1},
      {turn * mirror, true, true, -1},
      {mirror * (2 * mirror), true, false, 8},
      {-3 * turn, true, false, -27},
      {-1 * mirror, true, true, 1},
      {turn / 2, true, false, 0.125},
      {3 * general, false, false, -81},
      {general - general, false, false, 0},
      {turn.Transpose(), true, true, 1},
  };

  for (auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    EXPECT_EQ(c.matrix.IsScaling(), c.scaling);
    EXPECT_EQ(c.matrix.IsIsometry(), c.isometry);
    EXPECT_NEAR(c.matrix.Determinant(), c.determinant, c.isometry ? 0 : 1e-12);
    EXPECT_NEAR(E(c.matrix).determinant(), c.determinant, 1e-12);
    QORMath3x3Matrix inverse;
    bool regular = c.matrix.Inverse(inverse);
    EXPECT_EQ(regular, c.determinant != 0);
    EXPECT_TRUE(!regular || E(c.matrix * inverse).isIdentity(1e-12));
  }
  QORMath3x3Matrix flat(1, 1, 1e-16), kept(5);
  EXPECT_FALSE(flat.Inverse(kept));
  EXPECT_EQ(kept.Trace(), 15);
  EXPECT_EQ(ErrorOf([&] { flat.Inverse(); }), std::pair(std::string("QORMathInputError"), 0x20001u));
}

TEST(Matrix, EigenVectorsOfRandomMatrices) {
  Random random;
  for (int i = 0; i < 3000; ++i) {
    QORMath3x3Matrix m = random.Matrix();
    if (i % 3 == 1) m = m + m.Transpose();
    if (i % 3 == 2) m = QORMath3x3Matrix(5) + 1e-5 * (m + m.Transpose());  // nearly the same in all directions
    EigenSystem found(m);
    std::vector<double> expected;
    const Eigen::Vector3cd all = Eigen::EigenSolver<Eigen::Matrix3d>(E(m)).eigenvalues();
    for (auto value : all)
      if (value.imag() == 0) expected.push_back(value.real());
    std::sort(expected.begin(), expected.end());
    ASSERT_EQ(found.count, int(expected.size()));
    for (int k = 0; k < found.count; ++k) {
      EXPECT_NEAR(found.values[k], expected[k], 1e-10);
      EXPECT_NEAR(found.vectors[k].Norm(), 1, 1e-12);
      EXPECT_LT((m * found.vectors[k] - found.values[k] * found.vectors[k]).Norm(), 1e-10);
      EXPECT_TRUE(found.independent[k]);
    }
  }
}

// Repeated values leave a choice of vectors, but they must span the space of that value.
TEST(Matrix, EigenVectorsOfRepeatedValues) {
  Random random;
  for (int i = 0; i < 1000; ++i) {
    QORMath3x3Matrix turn = random.Rotation();
    double twice = random.Number(), once = random.Number();
    EigenSystem found(turn * QORMath3x3Matrix(twice, once, twice) * turn.Transpose());
    ASSERT_EQ(found.count, 3);
    Eigen::Matrix3d vectors;
    vectors << E(found.vectors[0]), E(found.vectors[1]), E(found.vectors[2]);
    EXPECT_NEAR(std::abs(vectors.determinant()), 1, 1e-5);
    EXPECT_NEAR(found.values[1], twice, 1e-6);
    EXPECT_NEAR(std::abs(found.vectors[twice < once ? 2 : 0] * turn.GetSecondColumn()), 1, 1e-5);
  }
  EigenSystem shear(QORMath3x3Matrix(2, 1, 0, 0, 2, 0, 0, 0, 3));  // one direction only for its double value
  EXPECT_NEAR(std::abs(shear.vectors[0] * x), 1, 1e-9);
  EXPECT_NEAR(std::abs(shear.vectors[2] * z), 1, 1e-9);
  EXPECT_FALSE(shear.independent[1]);
}

TEST(Matrix, EigenVectorsOfSimpleMatrices) {
  struct {
    QORMath3x3Matrix matrix;
    std::vector<double> values;
    QORMathVector vectors[3];  // null: any
  } cases[] = {
      {QORMath3x3Matrix(0), {0, 0, 0}, {x, y, z}},
      {QORMath3x3Matrix(3, 1, 2), {1, 2, 3}, {y, z, x}},
      {QORMath3x3Matrix(z, QORPIBY2), {1}, {z}},
      {QORMath3x3Matrix(z, QORPI), {-1, -1, 1}, {{}, {}, z}},
      {QORMath3x3Matrix(z), {-1, 1, 1}, {z}},
      {QORMath3x3Matrix(x + y), {-1, 1, 1}, {(x + y) / QORSQRT2}},
      {QORMath3x3Matrix(z, 1e-8), {1, 1, 1}, {x, y, z}},
      {-1 * QORMath3x3Matrix(z, 0.5), {-1}, {z}},
  };

  for (auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    EigenSystem found(c.matrix);
    EXPECT_EQ(std::vector(found.values, found.values + found.count), c.values);
    for (int i = 0; i < 3; ++i) {
      EXPECT_EQ(found.independent[i], i < found.count);
      EXPECT_NEAR(std::abs(found.vectors[i] * c.vectors[i]), c.vectors[i].Norm(), 1e-12);
    }
  }
}

TEST(Solver, FindsTheRootsItWasBuiltFrom) {
  auto roots = [](double a, double b, double c, double d) {
    long count;
    double found[3];
    Solver(a, b, c, d, count, found);
    std::sort(found, found + count);
    return std::vector(found, found + count);
  };
  auto expect = [](const std::vector<double>& found, std::vector<double> expected, double tolerance) {
    std::sort(expected.begin(), expected.end());
    ASSERT_EQ(found.size(), expected.size());
    for (size_t i = 0; i < found.size(); ++i) EXPECT_NEAR(found[i], expected[i], tolerance);
  };
  Random random;
  for (int i = 0; i < 3000; ++i) {
    double a = random.Number() > 0 ? 2 : -0.5, p = random.Number(5), q = random.Number(5), r = random.Number(5);
    if (i % 5 == 1) r = 0;
    if (i % 5 == 2) r = 1e-9;  // a small root must not spoil the others
    expect(roots(a, -a * (p + q + r), a * (p * q + q * r + r * p), -a * p * q * r), {p, q, r}, 1e-5);
    double imaginary = 0.1 + std::abs(q);  // p, and r with this imaginary part
    expect(roots(a, -a * (p + 2 * r), a * (2 * p * r + r * r + imaginary * imaginary),
                 -a * p * (r * r + imaginary * imaginary)),
           {p}, 1e-9);
  }
  expect(roots(1, -3, 3, -1), {1, 1, 1}, 1e-12);
  expect(roots(1, -4, 5, -2), {1, 1, 2}, 1e-12);
  expect(roots(1, 0, -1, 0), {-1, 0, 1}, 1e-12);
  expect(roots(1, -6, 11, -6), {1, 2, 3}, 1e-12);
  expect(roots(1, 0, 0, -8), {2}, 1e-12);
  expect(roots(0, 1, -3, 2), {1, 2}, 1e-12);
  expect(roots(0, 1, -2, 1), {1, 1}, 1e-12);
  expect(roots(0, 1, 0, 1), {}, 0);
}

TEST(Matrix, TextForm) {
  std::ostringstream s;
  s.setf(std::ios::left, std::ios::adjustfield);
  QORMath3x3Matrix(1, 2, 3).Dump(&s);
  s.width(2);
  QORMathTransformation(QORMathVector(1, 2, 3)).Dump(&s);
  EXPECT_EQ(s.str(),
            "|        1         0         0 |\n"
            "|        0         2         0 |\n"
            "|        0         0         3 |\n"
            "Matrix    = \n"
            "|        1         0         0 |\n"
            "|        0         1         0 |\n"
            "|        0         0         1 |\n"
            "Vector    = (        1 ,        2 ,        3 )\n");
  EXPECT_TRUE(s.flags() & std::ios::left);
}
