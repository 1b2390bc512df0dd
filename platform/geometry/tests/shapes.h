#pragma once
// Small bodies that the tests share.
#include <gtest/gtest.h>

#include "NumKit/QORMathAxis.h"
#include "NumKit/QORMathBox.h"
#include "NumKit/QORMathLine.h"
#include "geometry/QORCartesianPoint.h"
#include "geometry/QORDomain.h"
#include "geometry/QOREdge.h"
#include "geometry/QORLine.h"
#include "geometry/QORPrimitives.h"
#include "geometry/QORVertex.h"
#include "geometry/errors.h"

struct Geometry : testing::Test {
  QORGeoFactory_var factory = qor::CreateGeoFactory();
  QORBody_var box = qor::CreateBox(factory, {0, 0, 0}, {2, 4, 6});

  QORLine_var Segment(const QORMathPoint& from, const QORMathPoint& to) { return factory->createLine(from, to); }

  // A wire of one edge.
  QORBody_var Wire(const QORCurve_var& curve) {
    QORDomain_var wire = factory->createDomain(1);
    wire->addCell(factory->createEdge(curve), 1);
    QORBody_var body = factory->createBody();
    body->addDomain(wire);
    body->freeze();
    return body;
  }

  QORBody_var Cylinder(double radius = 3, double height = 10) {
    return qor::CreateCylinder(factory, QORMathOIJK, radius, height);
  }
};

inline void ExpectNear(const QORMathPoint& a, const QORMathPoint& b, double tolerance = 1e-9) {
  EXPECT_LE(a.DistanceTo(b), tolerance) << a << " is not" << b;
}

inline void ExpectNear(const QORMathVector& a, const QORMathVector& b, double tolerance = 1e-9) {
  EXPECT_LE((a - b).Norm(), tolerance) << a << " is not" << b;
}

template <class Error, class Work>
void ExpectError(Work&& work) {
  QORError* error = qor::Guard(work);
  ASSERT_TRUE(error) << "no " << Error::ClassName();
  EXPECT_TRUE(error->IsAKindOf(Error::ClassName())) << error->IsA();
  Flush(error);
}
