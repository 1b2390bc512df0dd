// How types of objects decide what their nodes show and do.
#include "House.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORIRedrawEvent.h"
#include "panels/QORDlgPushItem.h"
#include "tree/QORINavigateObjectModify.h"
#include "tree/QORNavigViewer.h"
#include "tree/QORNodeExtension.h"
#include "tree/QORPoolPathElement.h"

namespace {
// Rooms have an icon of their own; a kitchen is a kind of room.
class RoomNode : public QORNodeExtension {
  QOR_CLASS(RoomNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance* instance) override {
    QORIGraphNode_var node = QORBaseUnknown_var(instance);
    std::string name = QORIAlias_var(instance->GetReference())->GetAlias().ToUtf8();
    node->SetPixmap("I_Door");
    node->ResetDecoration();
    if (name == "Sauna") {
      node->AddMask("I_MaskWet");
      node->AddMask("I_MaskWet");
      node->SetCurrent(1);
    }
  }

  void ProcessAfterMethod() override { new QORDlgPushItem(Node().GetContextualMenu(), "Paint"); }
};
QOR_REGISTER(RoomNode, DataExtension, "Test", "Room_node")
QOR_ANSWERS(RoomNode, QORINavigModify)
QOR_ANSWERS(RoomNode, QORINavigElement)

// A garden gathers its plants in a node that is no object of the model. It may know dead ones until the garden is
// asked. It also lists itself, which the tree leaves out.
class Gathered : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(Gathered, QORBaseUnknown)

  QORListValQORUnicodeString* GetIdentificators() override { return new QORListValQORUnicodeString{"Plants"}; }

  QORListValQORBaseUnknown_var* GetChildren() override {
    EXPECT_TRUE(std::exchange(fresh, false)) << "asked before its father";
    return new QORListValQORBaseUnknown_var(plants);
  }

  QORListValQORBaseUnknown_var plants;
  bool fresh = false;
};
QOR_REGISTER(Gathered, Implementation, "Test")

class GatheredClick : public qor::Answers<qor::Object, QORINavigateObjectModify> {
  QOR_CLASS(GatheredClick, QORBaseUnknown)

  QORPathElement* DecodeSentCommand(int& flag) override {
    EXPECT_EQ(QORPoolPathElement::GetCurrent()->GetLeafElement(), GetImpl());
    flag = 0;
    return nullptr;
  }
};
QOR_REGISTER(GatheredClick, DataExtension, "Test", "Gathered")
QOR_ANSWERS(GatheredClick, QORINavigateObjectModify)

class GatheredNode : public QORNodeExtension {
  QOR_CLASS(GatheredNode, QORNodeExtension)

  void UpdateElem(QORNavigInstance*) override { GetController()->SetDepth(0); }
};
QOR_REGISTER(GatheredNode, DataExtension, "Test", "Gathered_node")
QOR_ANSWERS(GatheredNode, QORINavigModify)

class GardenNavigate : public qor::Answers<qor::Object, QORINavigateObject> {
  QOR_CLASS(GardenNavigate, QORBaseUnknown)

  ~GardenNavigate() override { gathered->Release(); }

  QORListValQORUnicodeString* GetIdentificators() override { return new QORListValQORUnicodeString{"Garden", "green"}; }

  QORListValQORBaseUnknown_var* GetChildren() override {
    QORListValQORISpecObject_var plants = qor::ChildrenOf(GetImpl());
    gathered->plants.RemoveAll();
    for (auto& plant : plants) gathered->plants.Append(plant);
    gathered->fresh = true;
    return new QORListValQORBaseUnknown_var{gathered, GetImpl()};
  }

  Gathered* gathered = new Gathered;
};
QOR_REGISTER(GardenNavigate, DataExtension, "Test", "Garden")
QOR_ANSWERS(GardenNavigate, QORINavigateObject)
}  // namespace

TEST_F(House, ExtensionsOfNodesServeAllTypesBelow) {
  QORISpecObject_var bath;
  Do([&] {
    Add("Kitchen", "Kitchen", house);
    bath = Add("Room", "Sauna", house);
  });
  EXPECT_EQ(Tree(),
            "I_House House\n"
            "  I_Door Kitchen\n"
            "  I_Door Sauna [I_MaskWet] (current)\n");
  Do([&] {
    bath->SetDisplayName("Office");
    Redraw(bath);
  });
  EXPECT_EQ(Tree("Office"), "I_Door Office (current)\n");

  box->UserOpenMenu(Node(bath));
  box->UserOpenMenu(Node(bath));
  EXPECT_EQ(box->GetContextualMenu()->GetWidgets().size(), 1u);
  Play("press tree/ContextualMenu/Paint");
}

TEST_F(House, NodesThatGatherOthersAreReadAfterTheirFather) {
  QORISpecObject_var garden, rose, oak;
  Do([&] {
    garden = Add("Garden", "Garden", house);
    rose = Add("Plant", "Rose", garden);
    oak = Add("Plant", "Oak", garden);
  });
  EXPECT_EQ(Tree(),
            "I_House House\n"
            "  I_Garden Garden / green\n"
            "    Plants (closed)\n");
  QORGraphNode& gathered = *Node(garden).GetChildren()[0];
  box->UserExpand(gathered, 1);
  EXPECT_EQ(Tree("Plants"), "Plants\n  I_Plant Rose\n  I_Plant Oak\n");

  QORBaseUnknown_var object = gathered.GetReference();
  Do([&] {
    LifeCycleObject_var(rose)->remove(0);
    QORIRedrawEvent_var(object)->Redraw();
  });
  EXPECT_EQ(Tree("Plants"), "Plants\n  I_Plant Oak\n");

  // What gathers others is no step of a path, and this one cannot be picked.
  for (QORGraphNode* node : {&Node(oak), &gathered}) {
    box->UserClick(*node);
    Play("expect selection House\\Garden\\Oak");
    EXPECT_EQ(Tree("Oak"), "I_Plant Oak (selected)\n");
  }
}
