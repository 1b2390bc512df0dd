// Trees follow the model, and keep what the user opened and closed.
#include "House.h"
#include "commands/frame/QORFrmWindow.h"
#include "features/LifeCycleObject.h"
#include "features/QORILinkableObject.h"
#include "features/documents/QORDocument.h"
#include "products/QORIAProduct.h"
#include "products/QORIProduct.h"
#include "tree/QORINavigNodeCtrl.h"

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
            "    I_Door Bath\n");

  Do([&] {
    Add("Room", "Bed", first);
    Add("Floor", "Mezzanine", house, 2);
    Add("Room", "Hall", ground);
  });
  std::string after = Tree();
  EXPECT_EQ(after,
            "I_House House\n"
            "  I_Floor Ground (closed)\n"
            "  I_Floor Mezzanine\n"
            "  I_Floor First\n"
            "    I_Door Bath\n"
            "    I_Door Bed\n");
  Play("undo");
  EXPECT_EQ(Tree(), before);
  Play("redo");
  EXPECT_EQ(Tree(), after);

  // Nobody hears of a name by itself.
  Do([&] {
    first->SetDisplayName("Top");
    Redraw(first);
  });
  EXPECT_EQ(Tree("Top"), "I_Floor Top\n  I_Door Bath\n  I_Door Bed\n");
  Do([&] { LifeCycleObject_var(bath)->remove(0); });
  EXPECT_EQ(Tree("Top"), "I_Floor Top\n  I_Door Bed\n");
  Play("undo\nundo");
  EXPECT_EQ(Tree(), after);
  box->UserExpand(Node(ground), 1);
  Play("expect tree Ground \"\nI_Floor Ground\n  I_Door Kitchen\n  I_Door Living\n  I_Door Hall\"");
}

TEST_F(House, ShowsWhatIsSelectedAndBringsItIntoView) {
  QORISpecObject_var floor, bath;
  Do([&] {
    floor = Add("Floor", "Floor", house);
    bath = Add("Room", "Bath", floor);
    Add("Room", "Bed", floor);
  });
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  Play("select House\\Floor\\Bath");
  EXPECT_EQ(Tree("Floor"), "I_Floor Floor\n  I_Door Bath (selected)\n  I_Door Bed\n");
  box->UserClick(Node(floor), QORInteractiveNotification::Toggle);
  Play("expect selection \"House\\Floor\\Bath House\\Floor\"");
  box->UserClick(Node(bath), QORInteractiveNotification::Toggle);
  Play("expect selection House\\Floor");
  EXPECT_EQ(Tree("Floor"), "I_Floor Floor (selected)\n  I_Door Bath\n  I_Door Bed\n");

  Play("select House\\Floor\\Bath");
  box->UserExpand(Node(house), 0);
  EXPECT_EQ(Tree(), "I_House House (closed)\n");
  Play("start CenterGraph");
  EXPECT_EQ(box->TakeCenter(), &Node(bath));
  EXPECT_EQ(Tree("Bath"), "I_Door Bath (selected)\n");

  box->UserDoubleClick(Node(bath));
  EXPECT_EQ(editor->GetActivePath().GetTopElement(), house->GetImpl());
}

TEST_F(House, ProductsShowTheirContentAndComponents) {
  Play("new QORProduct Car.QORProduct\nidle");
  QORIProduct_var car = QORFrmEditor::GetCurrentEditor()->GetActivePath().GetLeafElement(), front, rear;
  Do([&] {
    front = QORIAProduct_var(car)->AddNewProduct("Wheel");
    rear = QORIAProduct_var(car)->AddComponent(front);
    QORBaseUnknown_var part;
    front->AttachContent(house, "", part, 0);
    Add("Floor", "Floor", house);
  });
  std::string before = Tree();
  EXPECT_EQ(before,
            "I_ASMPRODUCT Car\n"
            "  I_ASMPRODUCT Wheel.1\n"
            "    I_House House (closed)\n"
            "  I_ASMPRODUCT Wheel.2\n"
            "    I_House House (closed)\n");

  // Of an object that is shown twice, the node in the selected place is selected, and what is looked for below it is
  // found there; commands close all its nodes.
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  QORPathElement_var path = qor::Take(new QORPathElement(car));
  for (QORBaseUnknown* step : {rear->GetImpl(), house->GetImpl()}) path->AddChildElement(step);
  Do([&] { editor->GetCSO()->AddElement(path); });
  QORNavigBox* tree = editor->GetWindows()[0]->GetNavigBox();
  QORPathElement below(*path.Get());
  below.AddChildElement(QORISpecObject_var(house)->ListComponents()[1]);
  tree->Center(below);
  EXPECT_EQ(Tree("Wheel.1"), "I_ASMPRODUCT Wheel.1\n  I_House House (closed)\n");
  EXPECT_EQ(Tree("Wheel.2"), "I_ASMPRODUCT Wheel.2\n  I_House House (selected)\n    I_Floor Floor\n");
  for (QORINavigNodeCtrl_var node : tree->GetController()->GetAssociatedElements(house)) {
    node->Undereference();
    node->SetClosed(1);
  }
  tree->GetContainer()->Refresh();
  EXPECT_EQ(Tree("Wheel.1"), "I_ASMPRODUCT Wheel.1\n  I_House House (closed)\n");
  EXPECT_EQ(Tree("Wheel.2"), "I_ASMPRODUCT Wheel.2\n  I_House House (selected, closed)\n");

  // A component changes behind all its places.
  Do([&] {
    rear->SetInstanceName("Spare");
    Redraw(rear->ComponentIn(car));
  });
  EXPECT_EQ(Tree("Spare"), "I_ASMPRODUCT Spare\n  I_House House (selected, closed)\n");
  Do([&] { LifeCycleObject_var(front)->remove(0); });
  EXPECT_EQ(Tree(), "I_ASMPRODUCT Car\n  I_ASMPRODUCT Spare\n    I_House House (selected, closed)\n");
  Play("undo\nundo");
  EXPECT_EQ(Tree("Wheel.2"), "I_ASMPRODUCT Wheel.2\n  I_House House (selected, closed)\n");
  EXPECT_EQ(Tree("Wheel.1"), "I_ASMPRODUCT Wheel.1\n  I_House House (closed)\n");
}
