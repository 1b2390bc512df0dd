// Axis systems that stand on the edges of a solid.
#include <cmath>
#include <sstream>

#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"
#include "NumKit/QORMathAxis.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "neighbours/testing/Workpiece.h"

TEST_F(Workpiece, CarriesAxisSystems) {
  Feature sketch = NewSketch();
  QORI2DWFFactory_var draw = sketch;
  Feature front = draw->CreateLine({0, 0}, {50, 0}), slanting = draw->CreateLine({50, 50}, {0, 0});
  draw->CreateLine({50, 0}, {50, 50});
  Feature wedge = Shape("Pad", sketch, 20);
  Update();
  std::string bottom = FaceOf(wedge, 1), top = FaceOf(wedge, 2);
  auto edge = [&](const std::string& face, const Feature& line) -> Feature {
    std::string label = EdgeOf(face, FaceOf(wedge, 0, line));
    return QORIMfBRepFactory_var(model.container)->CreateRedgeFromLabel(label.c_str(), wedge, model.container);
  };

  QORIMf3DAxisSystem_var system;
  QORIMf3DAxisSystemFactory_var(model.container)->CreateAxisSystem(QORMathAxis(), system);

  enum { X = 1, Y, Z };

  for (int axis : {X, Y, Z}) system->SetAxisType(axis, QORAxisSystemElementDirection);
  system->SetOriginType(QORAxisSystemElementPoint);
  auto place = [&] {  // origin, x, y
    QORMathPoint origin;
    QORMathVector x, y;
    system->GetOrigin(origin);
    system->GetVectors(x, y);
    std::ostringstream text;
    for (const QORMathVector& vector : {origin - QORMathO, x, y})
      text << std::lround(vector.GetX()) << " " << std::lround(vector.GetY()) << " " << std::lround(vector.GetZ())
           << "|";
    return text.str();
  };

  system->SetAxisDirection(X, edge(top, front));
  system->SetAxisDirection(Y, edge(top, slanting));  // which was drawn towards the corner
  Update();
  EXPECT_EQ(place(), "0 0 20|1 0 0|0 -1 0|");
  neighbours::SetParameter(wedge, "FirstLength", 30);
  EXPECT_EQ(Update(), "Pad.1");
  EXPECT_EQ(place(), "0 0 30|1 0 0|0 -1 0|");

  const std::string text = "The axes of the axis system are not orthogonal.";
  system->SetAxisDirection(Y, edge(bottom, front));  // parallel
  EXPECT_EQ(Update(), " ! " + text);
  EXPECT_EQ(ErrorOn(system), text);
  system->SetAxisDirection(Y, nullptr);
  EXPECT_EQ(Update(), "");
  EXPECT_TRUE(part->IsUpToDate(nullptr));
}
