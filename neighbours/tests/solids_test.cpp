// Solids that the kernel cannot make, or makes wrongly: each is an error on the shape, never the end of the program and
// never a wrong part.
#include <array>
#include <cmath>
#include <functional>

#include "NumKit/QORMathBox.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIMechanicalRootFactory.h"
#include "PartKernel/interfaces/QORIPrtManagement.h"
#include "geometry/QORCell.h"
#include "knowledge/outside/sketch_codes.h"
#include "neighbours/testing/Workpiece.h"

namespace {
using Feature = QORISpecObject_var;

struct HardSolids : Workpiece {
  void TestBody() override {}  // some tests need a new part for each case

  static std::string BoxOf(const QORCell_var& cell) {
    double low[3], high[3];
    cell->box().GetExtremities(low[0], high[0], low[1], high[1], low[2], high[2]);
    std::string box;
    for (double value : {low[0], low[1], low[2], high[0], high[1], high[2]})
      box += (box.empty() ? "" : " ") + std::to_string(std::lround(value));
    return box;
  }

  // As a user picks it.
  Feature Edge(const std::string& box) {
    QORBody_var solid = Face()->GetMainToolBody();
    for (const QORCell_var& cell : solid->cells(1))
      if (BoxOf(cell) == box)
        return QORIFeaturize_var(
                   QORMfBRepUtils::GetBRepAccess(cell, QORMfBRepUtils::GetScope(Face()->GetMainToolResult()),
                                                 QORMfTopoServices::GetBRepAccessElementType(cell, solid)))
            ->FeaturizeR();
    ADD_FAILURE() << "no edge " << box;
    return nullptr;
  }

  Feature Dress(const char* startUp, const std::string& edge, double size) {
    Feature shape = neighbours::MakeDressUp(part, startUp, {Edge(edge)});
    neighbours::SetParameter(shape, startUp == std::string("Fillet") ? "Radius" : "Length", size);
    return shape;
  }

  Feature Plate() { return Shape("Pad", Rectangle(0, 0, 100, 60), 20); }
};
}  // namespace

// Some of these end the program within the kernel, others gave a wrong solid without a word.
TEST(HardSolidsApart, AreErrorsOfTheShape) {
  struct {
    const char *what, *startUp;
    std::array<double, 4> other;  // a second shape: a rectangle,
    double height;                // added when above 0, else taken away
    const char* edge;
    double size;
    const char* told;
  } cases[] = {{"bodies that touch along the edge",
                "Chamfer",
                {100, 60, 120, 80},
                20,
                "100 60 0 100 60 20",
                2,
                "The edges cannot be cut. / The edges leave no room"},
               {"a step lower than the radius",
                "Fillet",
                {50, -1, 101, 61},
                -3,
                "50 0 0 50 60 0",
                3.5,
                "The edges cannot be rounded. / The edges leave no room"},
               {"an edge of a hollow that is too thin",
                "Chamfer",
                {3, 3, 97, 57},
                -18,
                "0 0 20 100 0 20",
                10,
                "The edges cannot be cut. / The faces of the result would cross"}};

  for (auto& [what, startUp, other, height, edge, size, told] : cases) {
    SCOPED_TRACE(what);
    HardSolids it;
    it.Plate();
    it.Shape(height > 0 ? "Pad" : "Pocket", it.Rectangle(other[0], other[1], other[2], other[3]), std::abs(height));
    it.Update();
    Feature shape = it.Dress(startUp, edge, size);
    EXPECT_EQ(it.Update(), " ! " + std::string(told));
    EXPECT_EQ(it.ErrorOn(shape), told);
    it.model.SaveAndLoad();
    EXPECT_TRUE(it.model.Find((startUp + std::string(".1")).c_str()));
  }
}

// What has no place in the model, or no extent.
TEST(HardSolidsApart, KeepToTheLimitsOfTheModel) {
  using Part = HardSolids;
  auto dress = [](const char* startUp, double size) {
    return [=](Part& part) {
      part.Plate();
      part.Update();
      return part.Dress(startUp, "0 0 20 100 0 20", size);
    };
  };
  auto turn = [](std::array<double, 2> axis, double angle) {
    return [=](Part& part) {
      Feature sketch = part.Rectangle(10, 0, 20, 10);
      Feature line = QORI2DWFFactory_var(sketch)->CreateLine({0, 0}, {axis[0], axis[1]});
      line->GetAttribute("ElementType")->SetInteger(EltType_AXIS);
      line->GetAttribute("Construction")->SetInteger(1);
      Feature shape = neighbours::MakeSwept("Revolution", sketch);
      neighbours::SetParameter(shape, "FirstAngle", angle);
      return shape;
    };
  };

  struct {
    const char* what;
    std::function<Feature(Part&)> make;
    const char* told;
  } cases[] = {
      {"a chamfer that nobody sees", dress("Chamfer", 1e-6), "Lengths below 0.001 mm have no place in the model"},
      {"a fillet that nobody sees", dress("Fillet", 1e-9), "Lengths below 0.001 mm have no place in the model"},
      {"a length beyond the model", [](Part& part) { return part.Shape("Pad", part.Rectangle(0, 0, 1, 1), 1e20); },
       "Lengths above 100 m have no place in the model"},
      {"a length without extent", [](Part& part) { return part.Shape("Pad", part.Rectangle(0, 0, 1, 1), 1e-6); },
       "Lengths below 0.001 mm have no place in the model"},
      {"a circle beyond the model", [](Part& part) { return part.Shape("Pad", part.Circle(0, 0, 1e6), 10); },
       "Lengths above 100 m have no place in the model"},
      {"a rectangle beyond the model", [](Part& part) { return part.Shape("Pad", part.Rectangle(0, 0, 1e20, 1), 1); },
       "The model ends 100 m from its origin"},
      {"more than a full turn", turn({0, 1}, 1e300), "A profile turns once at most"},
      {"an axis without length", turn({0, 0}, 1), "The axis has no length."},
  };

  for (auto& [what, make, told] : cases) {
    SCOPED_TRACE(what);
    Part part;
    make(part);
    EXPECT_NE(part.Update().find(told), std::string::npos) << part.Update();
  }
}

TEST_F(HardSolids, NeedSomethingToTakeAwayFrom) {
  Feature pocket = Shape("Pocket", Rectangle(0, 0, 10, 10), 10);
  Update();
  EXPECT_EQ(ErrorOn(pocket),
            "The body cannot be changed by this shape. / There is nothing before it to take away from.");
  Feature other = QORIMechanicalRootFactory_var(model.container)->CreateTool("Other"),
          first = Shape("Pocket", Rectangle(0, 0, 10, 10), 10);
  EXPECT_EQ(other->Update(nullptr), 0);
  EXPECT_EQ(ErrorOn(first), "");
}
