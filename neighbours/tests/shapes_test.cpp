#include <gtest/gtest.h>

#include "NumKit/QORMathPlane.h"
#include "NumKit/plane/QORMathPoint2D.h"
#include "PartFacets/interfaces/QORIBasicTool.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/tests/fixtures.h"
#include "geometry/QORMassProperties3D.h"
#include "geometry/QORPlane.h"
#include "knowledge/neighbours/QORI2DWFFactory.h"
#include "knowledge/neighbours/QORISketch.h"
#include "neighbours/making.h"

struct Shapes : testing::Test {
  QORISpecObject_var Rectangle(double width, double height) {
    QORISpecObject_var sketch = neighbours::MakeSketch(part, QORIPrtPart_var(part)->GetReferencePlanes()[1]);
    QORI2DWFFactory_var draw = sketch;
    QORMathPoint2D corners[] = {{0, 0}, {width, 0}, {width, height}, {0, height}};
    for (int i = 0; i < 4; ++i) draw->CreateLine(corners[i], corners[(i + 1) % 4]);
    return sketch;
  }
  PartModel model;
  QORISpecObject_var part = model.MakePart("Plate"), body = QORIPrtPart_var(part)->GetMainTool();
};

TEST_F(Shapes, First) {
  QORISpecObject_var sketch = Rectangle(100, 60);
  auto pad = neighbours::MakeSwept("Pad", sketch);
  QORError* error = qor::Guard([&] { part->Update(nullptr); });
  if (error) std::puts(QORIUpdateError_var(part)->GetFullDiagnostic(0).ToUtf8().c_str());
  if (error) std::puts(error->GetNLSMessage().ToUtf8().c_str());
  ASSERT_FALSE(error);
  QORMassProperties3D mass(QORIPrtPart_var(part)->GetMainToolBody());
  EXPECT_NEAR(mass.volume(), 100 * 60 * 20, 1e-6);
}
