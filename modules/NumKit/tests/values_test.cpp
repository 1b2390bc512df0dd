// Points, vectors and directions, in both precisions.
#include <gtest/gtest.h>

#include <sstream>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathDirectionf.h"
#include "NumKit/QORMathLists.h"
#include "NumKit/QORMathPlane.h"
#include "NumKit/QORMathQuaternion.h"
#include "NumKit/QORMathTransformation1D.h"
#include "NumKit/plane/QORMathDirection2Df.h"
#include "NumKit/services/QORZRKOutput.h"
#include "NumKit/tests/eigen.h"

// Arrays of values are arrays of numbers: they are handed to other libraries as such.
template <class Value, class Number, int count>
constexpr bool IsPlain =
    sizeof(Value) == count * sizeof(Number) && std::is_standard_layout_v<Value>&& std::is_trivially_copyable_v<Value>;
static_assert(IsPlain<QORMathPoint, double, 3> && IsPlain<QORMathVector, double, 3>);
static_assert(IsPlain<QORMathDirection, double, 3> && IsPlain<QORMathQuaternion, double, 4>);
static_assert(IsPlain<QORMathPlane, double, 9> && IsPlain<QORMathAxis, double, 12>);
static_assert(IsPlain<QORMathTransformation1D, double, 2>);
static_assert(std::is_trivially_copyable_v<QORMathTransformation>);
static_assert(IsPlain<QORMathPoint2D, double, 2> && IsPlain<QORMathVector2D, double, 2>);
static_assert(IsPlain<QORMathPointf, float, 3> && IsPlain<QORMathVectorf, float, 3>);
static_assert(IsPlain<QORMathPoint2Df, float, 2> && IsPlain<QORMathVector2Df, float, 2>);
static_assert(sizeof(QORMathDirectionf) == 3 * sizeof(float) && sizeof(QORMathDirection2Df) == 2 * sizeof(float));

static std::vector<double> Coords(const QORMathVector& v) { return {v.GetX(), v.GetY(), v.GetZ()}; }

static std::vector<double> Coords(const QORMathVectorf& v) { return {v.x, v.y, v.z}; }

using Numbers = std::vector<double>;

TEST(Direction, StaysAtUnitLength) {
  QORMathDirection d(3, 4, 0), zero(0, 0, 0), fromZero{QORMathVector()}, x(1, 0, 0);
  EXPECT_EQ(Coords(d), Numbers({3 * (1 / 5.), 4 * (1 / 5.), 0}));
  x.SetX(0);
  for (auto& first : {zero, fromZero, x}) EXPECT_EQ(Coords(first), Numbers({1, 0, 0}));
  d.SetZ(1);
  EXPECT_NEAR(d * QORMathDirection(0.6, 0.8, 1), 1, 1e-15);
  d.SetSphericalCoord(5, 1, 0.5);
  EXPECT_NEAR(d * d, 1, 1e-15);
  d.SetCylindricalCoord(3, 0, 4);
  EXPECT_NEAR(d.GetZ(), 0.8, 1e-15);
  d.SetCylindricalCoord(0, QORPIBY2, 0);
  EXPECT_EQ(d.GetY(), 1);
  EXPECT_EQ(Coords(-QORMathI), Numbers({-1, 0, 0}));
}

TEST(Vector, AnglesAndComponents) {
  const QORMathVector x(1, 0, 0), y(0, 1, 0), z(0, 0, 1), null;
  EXPECT_EQ(x.GetAngleTo(y), QORPIBY2);
  EXPECT_EQ(x.GetAngleTo(y, z), QORPIBY2);
  EXPECT_EQ(x.GetAngleTo(y, -z), 3 * QORPIBY2);
  EXPECT_EQ(x.AngleTo(y), 90);
  EXPECT_EQ(x.AngleTo(y, -z), 270);
  EXPECT_EQ(x.GetAngleTo(null) + null.GetAngleTo(x, z), 0);

  struct {
    QORMathVector u, v;
    bool parallel, orthogonal;
  } cases[] = {
      {null, x, true, true},
      {x, -2 * x, true, false},
      {x, {1, 1e-9, 0}, true, false},
      {x, {1, 1e-7, 0}, false, false},
      {x, {1e-9, 1, 0}, false, true},
      {x, {1e-7, 1, 0}, false, false},
      {x, {1e-16, 1e-16, 0}, true, true},
  };

  for (auto& c : cases) {
    SCOPED_TRACE(&c - cases);
    EXPECT_EQ(c.u.IsParallel(c.v), c.parallel);
    EXPECT_EQ(c.u.IsOrthogonal(c.v), c.orthogonal);
  }
  QORMathVector v(1, 2, 3), along;
  v.OrthoComponents(5 * y, along, v);
  EXPECT_EQ(Coords(along), Numbers({0, 2, 0}));
  EXPECT_EQ(Coords(v), Numbers({1, 0, 3}));
  QORMathVector nothing, unit(0.6, 0.8, 0), copy = unit;
  nothing.Normalize();
  unit.Normalize();
  EXPECT_EQ(nothing.Norm(), 0);
  EXPECT_EQ(Coords(unit), Coords(copy));
}

TEST(Point, OtherCoordinates) {
  Random random;
  for (int i = 0; i < 100; ++i) {
    QORMathPoint p = random.Point(), q;
    double a, b, c;
    p.GetSphericalCoord(a, b, c);
    q.SetSphericalCoord(a, b, c);
    EXPECT_EQ(p, q);
    p.GetCylindricalCoord(a, b, c);
    q.SetCylindricalCoord(a, b, c);
    EXPECT_EQ(p, q);
  }
  double rho, theta, phi;
  QORMathPoint(-0., 0, 0).GetSphericalCoord(rho, theta, phi);
  EXPECT_EQ(Numbers({rho, theta, phi}), Numbers({0, 0, 0}));
}

TEST(Point, NearestAndEqual) {
  const QORMathPoint points[] = {{3, 0, 0}, {0, 1, 0}, {-1, 0, 0}}, others[] = {{9, 9, 9}, {0, 3, 0}};
  int index;
  long i, j;
  EXPECT_EQ(QORMathO.DistanceTo(points, 3, index), 1);
  EXPECT_EQ(index, 1);  // the first of two
  EXPECT_EQ(QORMathDistancePtsPts(points, 3, others, 2, i, j), 2);
  EXPECT_TRUE(i == 1 && j == 1);
  EXPECT_EQ(QORMathPoint(1e15, 0, 0), QORMathPoint(1e15 + 0.5, 0, 0));
  EXPECT_EQ(QORMathO, QORMathPoint(1e-16, 0, 0));
  EXPECT_NE(QORMathO, QORMathPoint(1e-14, 0, 0));
  QORListValQORMathPoint list{{1, 2, 3}, QORMathO}, same{{1, 2, 3}, {0, 1e-16, 0}};
  EXPECT_TRUE(list == same);
  EXPECT_EQ((points[0] + others[1]) / 2, QORMathPoint(1.5, 1.5, 0));
}

TEST(SinglePrecision, DiffersFromDouble) {
  EXPECT_EQ(Coords(QORMathVectorf()), Numbers({1, 0, 0}));
  for (auto& [v, expected] :
       std::initializer_list<std::pair<QORMathVectorf, QORMathVectorf>>{{{0, 0, 0}, {1, 0, 0}},
                                                                        {{0, 1e-8f, 0}, {1, 0, 0}},
                                                                        {{0, 1e-6f, 0}, {0, 1, 0}},
                                                                        {{3, 4, 0}, {0.6f, 0.8f, 0}}}) {
    QORMathVectorf unit = v;
    unit.Normalize();
    EXPECT_EQ(Coords(unit), Coords(expected));
    EXPECT_EQ(Coords(QORMathDirectionf(v)), Coords(expected));
  }
  const QORMathVectorf x = QORMathVectorIf, y = QORMathVectorJf, z = QORMathVectorKf;
  EXPECT_EQ(x.AngleTo(y), QORPIBY2);
  EXPECT_EQ(x.AngleTo(y, -z), 3 * QORPIBY2);
  EXPECT_EQ(x.AngleTo(x, z), QOR2PI);
  EXPECT_EQ(x.AngleTo(QORMathNullVectorf), 0);
  EXPECT_EQ(QORMathVectorX.AngleTo(QORMathVectorY), QORPIBY2);
  EXPECT_EQ(QORMathVectorY.AngleTo(QORMathVectorX), -QORPIBY2);

  // Rounded coordinates need not have unit length; a copy does.
  QORMathDirectionf rounded(QORMathDirection(1, 2, 3)), copy = rounded;
  QORMathDirection wide(1, 2, 3), back;
  EXPECT_EQ(rounded.y, float(wide.GetY()));
  EXPECT_NEAR(copy.y, wide.GetY(), 1e-7);
  rounded.GetValue(back);
  EXPECT_NEAR(back * back, 1, 1e-15);
  EXPECT_EQ(Coords(QORMathDirectionf(y) ^ z), Numbers({1, 0, 0}));
  EXPECT_EQ(Coords(QORMathPointf(1, 2, 3) - QORMathPointf(0, 1, 5)), Numbers({1, 1, -2}));

  QORMathPointf p(1, 5, 0);
  EXPECT_EQ(QORMathOf.DistanceL1To({1, -2, 3}), 6);
  EXPECT_EQ(QORMathOf.DistanceTo({3, 0, -4}), 5);
  p.GetMinimum({3, 2, 1});
  EXPECT_EQ(Coords(p - QORMathOf), Numbers({1, 2, 0}));
  p.GetMaximum({0, 3, 4});
  EXPECT_EQ(Coords(p - QORMathOf), Numbers({1, 3, 4}));
  // The float nearest to a large sum, not the sum of rounded products.
  EXPECT_EQ(QORMathVectorf(4097, 1, 0) * QORMathVectorf(4097, -16785408, 0), 4097. * 4097 - 16785408);
}

TEST(Values, TextForms) {
  QORZRKOutput s(QORZRKOutput::Memory);
  std::ostream* stream = s;
  s << QORMathPoint(1, 2, 3) << QORMathVector(1, 2, 3) << "\n";
  QORMathPoint(1, 2, 3).Dump(stream);
  stream->width(2);
  QORMathVector(1, 2, 3).Dump(stream);
  QORMathPointf(1, 2, 3).Dump(stream);
  QORMathPoint2D(1, 2).Dump(stream);
  QORMathVector2Df(1, 2).Dump(stream);
  s << QORMathVector2D(1, 2);
  EXPECT_STREQ(s.str(),
               "( x=1, y=2, z=3 )( dx=1, dy=2, dz=3 )\n"
               "(        1 ,        2 ,        3 )\n"
               "(          1 ,          2 ,          3 )\n"
               "(              1 ,              2 ,              3 )\n"
               "(              1 ,              2 ) \n"
               "(              1 ,              2 ) \n"
               "( X=1, Y=2 )");
}

TEST(Errors, Descriptors) {
  struct {
    QORError* error;
    unsigned count;
    const char *name, *base, *message;
  } cases[] = {
      {new QORMathInputError(QORMathInputError::NulValue), 14, "QORMathInputError", "QORInputError",
       "A nul value cannot be used there, since some functions may divide by this value."},
      {new QORMathInternalError(QORMathInternalError::EigenVectors), 3, "QORMathInternalError", "QORInternalError",
       " First eigen value = 1, Second eigen value = 2, Third eigen value = 3 . "},
      {new QORMathInError(1), 0, "QORMathInError", "QORInputError", "QORMathInError"},
      {new QORMathIntError("Key", "NumKit"), 0, "QORMathIntError", "QORInternalError", "QORMathIntError"},
  };

  for (auto& c : cases) {
    c.error->SetParameters(3, "1", "2", "3");
    QORError* clone = c.error->CloneSelf();
    unsigned count;
    const QORErrDsc* table;
    clone->GetErrorTable(&count, &table);
    EXPECT_EQ(count, c.count);
    EXPECT_STREQ(clone->IsA(), c.name);
    EXPECT_TRUE(clone->IsAKindOf(c.base) && clone != c.error && clone->GetId() == c.error->GetId());
    EXPECT_EQ(clone->GetMessageText(), c.message);
    Flush(clone);
    Flush(c.error);
  }
  unsigned char pieces[] = {0x91, 0x31, 0x8b, 0x32, 0x8f, 0x33, 0x81};
  auto& message = QORMathInputError::errorTable[5].message;
  EXPECT_STREQ(message.literal, "The dimension of  should be  in the method .");
  EXPECT_TRUE(message.pieceCount == 7 && std::equal(pieces, pieces + 7, message.pieces));
}
