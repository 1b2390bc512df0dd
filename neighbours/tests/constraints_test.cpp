// Constraints that place shapes made from sketches.
#include "PartFacets/constraint_vocabulary.h"
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORICstFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "features/QORIDescendants.h"
#include "neighbours/testing/Workpiece.h"

namespace {
struct Placing : Workpiece {
  // The face that a side of the rectangle drew, 1 to 4 from the lower one counterclockwise.
  Feature Side(const Feature& pad, int number) {
    QORListValQORISpecObject_var lines;
    QORIDescendants_var(pad)->GetAllChildren("QORI2DGeomReport", lines);
    return Select(FaceOf(pad, 0, lines[number]), pad);
  }

  Feature Select(const std::string& label, const Feature& on) {
    return QORIMfBRepFactory_var(model.container)->CreateRsurFromLabel(label.c_str(), on, model.container);
  }

  QORICst_var Drive(int type, const Feature& element1, const Feature& element2, double value) {
    return QORICstFactory_var(model.container)
        ->CreateStdConstraint(type, element1, element2, value, QORCstVal_Mode_Constrained);
  }

  std::string Box(const Feature& shape) { return Where(FaceOf(shape, 2), shape); }

  Feature plate = Shape("Pad", Rectangle(0, 0, 100, 60), 10), block = Shape("Pad", Rectangle(120, 0, 150, 20), 10);
};
}  // namespace

TEST_F(Placing, ADistanceMovesTheSecondShape) {
  Update();
  EXPECT_EQ(Box(plate), "0 0 10 100 60 10");
  QORICst_var distance = Drive(CstType_Distance, Side(plate, 2), Side(block, 4), 35);
  ASSERT_TRUE(distance);
  EXPECT_EQ(Update(), "Sketch.2 Pad.2");
  EXPECT_EQ(Box(block), "135 0 10 165 20 10");
  EXPECT_EQ(distance->ReadStatus(), CstStatus_True);
}
