// What stands behind dimensions in a part: their styles, the palettes of icons, and which of them show.
#include "PartFacets/interfaces/QORIDimCst.h"
#include "PartFacets/interfaces/QORIDimDimensionStyle.h"
#include "PartFacets/interfaces/QORIDimProvider.h"
#include "PartFacets/interfaces/QORIDimWDimension.h"
#include "features/QORIDescendants.h"
#include "knowledge/QORICkeParm.h"
#include "knowledge/QORICkeParmFactory.h"
#include "neighbours/testing/Scenario.h"

namespace {
struct DimensionFeatures : Scenario {
  void SetUp() override { EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\nstart Pad \"Sketch.1 20\""), ""); }

  Feature Constrain(const char* line) {
    EXPECT_EQ(Play(std::string("start Constraint \"") + line + "\""), "");
    QORListValQORBaseUnknown_var all = model.container->ListMembers("QORICst");
    return all.Size() ? all[all.Size()] : nullptr;
  }

  QORIDimProvider_var provider = model.container;
};
}  // namespace

TEST_F(DimensionFeatures, ConstraintsGetAStyleOnce) {
  Feature distance = Constrain("Distance Pad.1:Bottom Pad.1:Top measured");
  QORIDimDimensionStyle_var style = provider->Look(distance);
  ASSERT_TRUE(style);
  EXPECT_EQ(Feature(style)->GetType(), "dimension3d");
  int children = QORIDescendants_var(distance)->GetNumberOfChildren();
  EXPECT_TRUE(provider->CreateStyle(QORIDimCst_var(distance)) == style);
  EXPECT_EQ(QORIDescendants_var(distance)->GetNumberOfChildren(), children);
}
