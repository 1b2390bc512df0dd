// People work on a part that has tolerancing surfaces as if it had none.
#include "PartFacets/interfaces/QORITTRS.h"
#include "PartKernel/interfaces/QORIRGEFactory.h"
#include "PartKernel/interfaces/QORITTRSFactory.h"
#include "neighbours/testing/References.h"
#include "neighbours/testing/Scenario.h"

namespace {
struct TolerancedDesk : Scenario {
  QORITTRS_var Group(QORListValQORBaseUnknown_var components) {
    QORITTRS_var group;
    QORITTRSFactory_var(model.container)->CreateTTRS(components, group, nullptr);
    return group;
  }

  QORITTRS_var GroupOf(const std::array<long, 6>& box) {
    QORBody_var solid = Face()->GetMainToolBody();
    QORBrpScope* scope = QORMfBRepUtils::GetScope(Face()->GetMainToolResult());
    QORIRGE_var rge;
    for (const QORCell_var& cell : solid->cells(2)) {
      if (PlaceOf(cell) != PlaceAt(2, box)) continue;
      QORBaseUnknown_var face = QORIFeaturize_var(QORMfBRepUtils::GetBRepAccess(cell, scope, 0))->FeaturizeR();
      QORIRGEFactory_var(model.container)->CreateRGE(face, rge);
    }
    return Group({rge});
  }
};
}  // namespace

TEST_F(TolerancedDesk, DeletesAndUndoes) {
  EXPECT_EQ(Play("start Sketch \"XY rectangle 0 0 100 60\"\n"
                 "start Pad \"Sketch.1 10\"\n"
                 "start Sketch \"XY circle 20 30 5\"\n"
                 "start Pocket \"Sketch.2 10\"\n"),
            "");
  std::string plain = Read("tree PartBody");
  qor::Turn::Get().Input([&] { Group({GroupOf({0, 0, 10, 100, 60, 10}), GroupOf({15, 25, 0, 25, 35, 10})}); });
  std::string toleranced = Read("tree PartBody");
  EXPECT_NE(toleranced.find("RevoluteTTRS."), std::string::npos);

  driver.BeStrict();  // all that is shown has an icon
  // The pad does not depend on the pocket, though the face on which its tolerance stands is one of the pocket's result.
  EXPECT_EQ(Play("select Part\\PartBody\\Pocket.1\n"
                 "key Del\n"
                 "expect highlight Part\\PartBody\\Pocket.1\n"
                 "press DeleteDlg_/OK\n"
                 "expect volume 60000\n"
                 "undo\n"
                 "expect volume 59214.602\n"),
            "");
  EXPECT_EQ(Read("tree PartBody"), toleranced);
  EXPECT_EQ(Play("undo"), "");
  EXPECT_EQ(Read("tree PartBody"), plain);
  EXPECT_EQ(Play("redo"), "");
  EXPECT_EQ(Read("tree PartBody"), toleranced);
}
