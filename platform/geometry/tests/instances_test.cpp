#include "NumKit/QORMathPlane.h"
#include "geometry/QORFace.h"
#include "geometry/QORGeometryTmp.h"
#include "geometry/QORIOrientation.h"
#include "shapes.h"

// Only selections answer it.
class Selected : public QORBaseUnknown {
  QOR_INTERFACE(Selected, QORBaseUnknown, "5d0b8f7e-3c83-4a0e-9c7d-0d6a3f5c2f11", "Tests")
};
QOR_HANDLE(Selected)

// A selected face, as the modeler makes it: it stands for the geometry of its cell and knows its orientation.
class TestSelection : public qor::Answers<qor::Object, QORIOrientation, Selected> {
  QOR_CLASS(TestSelection, QORBaseUnknown)
  TestSelection() = default;

  explicit TestSelection(int orientation) : orientation(orientation) {}

  int GetOrientation(const QORBody_var&) override { return orientation; }

  QORMathPoint GetCenter(const QORBody_var&) override { return {1, 2, 3}; }

 private:
  int orientation = 0;
};
QOR_REGISTER(TestSelection, Implementation, "Tests")
QOR_ANSWERS(TestSelection, QORIOrientation)
QOR_ANSWERS(TestSelection, Selected)

// What the modeler adds to instances: they are oriented like the selection they were made from.
class TestOrientableInstance : public qor::Answers<qor::Object, QORIOrientation> {
  QOR_CLASS(TestOrientableInstance, QORBaseUnknown)

  int GetOrientation(const QORBody_var& body) override { return Reference()->GetOrientation(body); }

  QORMathPoint GetCenter(const QORBody_var& body) override {
    return Instance().GetMatrix() * Reference()->GetCenter(body);
  }

 private:
  QORGeometryTmp& Instance() const { return *dynamic_cast<QORGeometryTmp*>(GetImpl()); }

  QORIOrientation_var Reference() const { return Instance().GetReference(); }
};
QOR_REGISTER(TestOrientableInstance, DataExtension, "Tests", "QORPlaneTmp")
QOR_ANSWERS(TestOrientableInstance, QORIOrientation)

static QORGeometry_var Seen(const QORGeometry_var& geometry, const QORMathTransformation& transformation) {
  QORGeometry* instance = GetInstance(geometry, transformation);
  QORGeometry_var handle = instance;
  if (instance) instance->Release();
  return handle;
}

TEST_F(Geometry, APlaneLeadsBackToItsSelection) {
  for (auto& cell : box->cells(2)) {
    int orientation = -cell->bounded(box)[1].side;
    QORBaseUnknown_var selection = new TestSelection(orientation);
    selection->Release();
    QORPlane_var plane = cell->geometry();
    ASSERT_EQ(selection->AddDelegatedInterface(plane), 0);

    QORPlane_var selected = selection;
    EXPECT_TRUE(selected == plane);
    EXPECT_TRUE(Selected_var(selected) == selection);
    EXPECT_FALSE(QORIOrientation_var(plane));

    QORMathTransformation turn(QORMathLine({0, 0, 0}, QORMathVector(1, 1, 1)), 120.);  // degrees: x to y to z
    for (auto& transformation : {QORMathTransformation(), turn}) {
      QORPlane_var instance = Seen(QORGeometry_var(selection), transformation);
      ASSERT_TRUE(instance);
      EXPECT_EQ(QORIOrientation_var(instance)->GetOrientation(nullptr), orientation);
      ExpectNear(QORIOrientation_var(instance)->GetOrientationPoint(nullptr), transformation * QORMathPoint(1, 2, 3));
      ExpectNear(instance->GetMathPlane().GetNormal(), transformation * plane->GetMathPlane().GetNormal());
      EXPECT_FALSE(Selected_var(instance));
    }
  }
}

TEST_F(Geometry, InstancesAreWhatTheirSourceIs) {
  QORMathTransformation twice({0, 0, 0}, 2);  // about the origin
  QORMathTransformation up(QORMathVector(0, 0, 5));
  auto surface = [&](const QORBody_var& body) { return body->cells(2).Next()->geometry(); };

  QORCylinder_var cylinder = Seen(surface(Cylinder()), up * twice);
  EXPECT_EQ(cylinder->radius(), 6);
  EXPECT_EQ(cylinder->end(), 20);
  ExpectNear(cylinder->GetAxis().GetOrigin(), {0, 0, 5});
  ExpectNear(cylinder->point({0, 1}), {6, 0, 7});

  QORSphere_var sphere = Seen(surface(qor::CreateSphere(factory, QORMathOIJK, 4)), up);
  ExpectNear(sphere->GetAxis().GetOrigin(), {0, 0, 5});
  QORTorus_var torus = Seen(surface(qor::CreateTorus(factory, QORMathOIJK, 5, 1)), up);
  EXPECT_EQ(torus->majorRadius(), 5);
  QORCone_var cone = Seen(surface(qor::CreateCone(factory, QORMathOIJK, 3, 0, 10)), up);
  ExpectNear(cone->apex(), {0, 0, 15});

  QORLine_var line = Seen(Segment({1, 0, 0}, {1, 8, 0}), up * twice);
  ExpectNear(line->point({0.5, line->limits()}), {2, 8, 5});
  EXPECT_STREQ(line->IsA(), "QORLineTmp");
  QORCircle_var circle = Seen(factory->createCircle(QORMathOIJ, 3), twice);
  EXPECT_EQ(circle->radius(), 6);
  QORCurve_var spline = Seen(factory->createSpline({{0, 0, 0}, {1, 1, 0}, {2, 0, 0}}), up);
  ExpectNear(spline->point(spline->limits().high), {2, 0, 5});
  QORPoint_var point = Seen(factory->createPoint({1, 2, 3}), up);
  ExpectNear(point->GetPoint(), {1, 2, 8});
  ExpectNear(point->box().GetEndPoint(), {1, 2, 8});

  EXPECT_FALSE(Seen(box, up));
  EXPECT_FALSE(Seen(box->cells(2).Next(), up));
  EXPECT_FALSE(Seen(nullptr, up));
}
