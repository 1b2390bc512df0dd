// Trees follow the model, and keep what the user opened and closed.
#include "House.h"
#include "features/LifeCycleObject.h"

TEST_F(House, KeepsOpenAndClosedNodesThroughAllChanges) {
  QORISpecObject_var ground, first, bath;
  Do([&] {
    ground = Add("Floor", "Ground", house);
    Add("Kitchen", "Kitchen", ground);
    Add("Room", "Living", ground);
    first = Add("Floor", "First", house);
    bath = Add("Room", "Bath", first);
  });
  box->UserExpand(Node(ground), 0);
  std::string before = Tree();
  EXPECT_EQ(before,
            "I_House House\n"
            "  I_Floor Ground (closed)\n"
            "  I_Floor First\n"
            "    I_Room Bath\n");

  Do([&] { Add("Room", "Bed", first), Add("Floor", "Mezzanine", house, 2), Add("Room", "Hall", ground); });
  std::string after = Tree();
  EXPECT_EQ(after,
            "I_House House\n"
            "  I_Floor Ground (closed)\n"
            "  I_Floor Mezzanine\n"
            "  I_Floor First\n"
            "    I_Room Bath\n"
            "    I_Room Bed\n");
  Play("undo");
  EXPECT_EQ(Tree(), before);
  Play("redo");
  EXPECT_EQ(Tree(), after);

  // Nobody hears of a name by itself.
  Do([&] { first->SetDisplayName("Top"), Redraw(first); });
  Play("expect tree Top \"\nI_Floor Top\n  I_Room Bath\n  I_Room Bed\"");
  Do([&] { LifeCycleObject_var(bath)->remove(0); });
  Play("expect tree Top \"\nI_Floor Top\n  I_Room Bed\"");
  Play("undo\nundo");
  EXPECT_EQ(Tree(), after);
  box->UserExpand(Node(ground), 1);
  Play("expect tree Ground \"\nI_Floor Ground\n  I_Kitchen Kitchen\n  I_Room Living\n  I_Room Hall\"");
}
