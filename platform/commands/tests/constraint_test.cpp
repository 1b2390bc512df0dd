// A command that constrains one element, then two, and places the dimension with the mouse: decisions without agents,
// preselected elements, mouse moves, a contextual menu, and steps that the user takes back.
#include "commands/agents/QORAgentSet.h"
#include "commands/agents/QORIndicatePathElement.h"
#include "commands/tests/Desk.h"
#include "commands/workshops/factory.h"
#include "features/LifeCycleObject.h"

struct ConstraintCommand : QORStateCommand {
  ConstraintCommand() : QORStateCommand("Constraint", 0, QORCommandExclusive) { last = this; }

  ~ConstraintCommand() override {
    for (QORCommand* agent :
         std::initializer_list<QORCommand*>{el2OrPos, element1, element2, position, menuOn, menuOff})
      agent->Release();
  }

  void BuildGraph() override {
    element1 = new QORPathElementAgent("Element1", nullptr, QORDialogAgent::PickAndShow);
    element2 = new QORPathElementAgent("Element2", nullptr, QORDialogAgent::PickAndShow);
    element2->SetFilter(this, &ConstraintCommand::IsOther);
    position = new QORIndicatePathElement("Position", 0x808000);
    menuOn = new QORAcquisitionAgent("MenuOn");
    menuOff = new QORDialogAgent("MenuOff");
    menuOn->AcceptOnNotify(nullptr, QORContext::ClassName());
    menuOff->AcceptOnNotify(nullptr, QOREndContext::ClassName());
    el2OrPos = new QORAgentSet("El2+Pos", 0x1000);
    el2OrPos->AddAgent(element2);
    el2OrPos->AddAgent(position);
    AddCSOClient(element1);
    AddCSOClient(element2);

    auto *initial = GetInitialState(""), *first = AddDialogState("Element1"), *query1 = AddDialogState("Query 1"),
         *second = AddDialogState("Element2OrPosition"), *menu = AddDialogState("Menu"),
         *query2 = AddDialogState("Query 2"), *place = AddDialogState("Position");
    first->AddDialogAgent(element1);
    second->AddDialogAgent(el2OrPos);
    second->AddDialogAgent(menuOn);
    menu->AddDialogAgent(menuOff);
    place->AddDialogAgent(position);

    using C = ConstraintCommand;
    auto make = [&](auto method) { return Action(method, &C::UndoMake, &C::RedoMake); };
    auto valued = [](QORDialogAgent* agent) { return IsOutputSetCondition(agent); };
    AddTransition(initial, query2, valued(element2), make(&C::Constrain));
    AddTransition(initial, query1, valued(element1), make(&C::Parameterize));
    AddTransition(initial, first);
    AddTransition(first, query1, valued(element1), make(&C::Parameterize));
    AddTransition(query1, second);
    AddTransition(second, menu, valued(menuOn), Action(&C::OpenMenu));
    AddTransition(second, second, Condition(&C::IsMoved), Action(&C::Place));
    AddTransition(second, query2, valued(element2), make(&C::Constrain));
    AddTransition(second, nullptr, Condition(&C::IsClicked), SequenceAction(Action(&C::Place), Action(&C::Keep)));
    AddTransition(menu, query1, valued(menuOff), make(&C::CloseMenu));
    AddTransition(query2, place);
    AddTransition(place, place, Condition(&C::IsMoved), Action(&C::Place));
    AddTransition(place, nullptr, Condition(&C::IsClicked), SequenceAction(Action(&C::Place), Action(&C::Keep)));
  }

  int Activate(QORCommand*, QORNotification*) override {
    diary("activate");
    return 0;
  }

  int Cancel(QORCommand*, QORNotification* how) override {
    diary("cancel" + std::to_string(dynamic_cast<QORStateCancelNotification*>(how)->GetCancelType()));
    if (undoAtEnd) ExecuteUndoAtEnd();
    return 0;
  }

  unsigned char IsOther(QORDialogAgent*, void*) {
    return !element1->GetValue() || !element2->GetElementValue()->IsEqual(element1->GetElementValue());
  }

  unsigned char IsMoved(void*) {
    return position->GetValuationState() == 2 && GetLastNotification()->IsAKindOf(QORMove::ClassName());
  }

  unsigned char IsClicked(void*) { return position->GetValuationState() == 3; }

  unsigned char Parameterize(void*) { return Make(1); }

  unsigned char Constrain(void*) {
    if (constraint) LifeCycleObject_var(constraint)->remove(0);
    return Make(2);
  }

  unsigned char Make(int elements) {
    constraint = Desk::Make("DeskConstraint", elements == 1 ? "Length" : "Distance");
    diary("make" + std::to_string(elements));
    return 0;  // the answer of an action does not stop its transition
  }

  unsigned char UndoMake(void*) {
    diary(element1->GetValue() ? "undo(valued)" : "undo(empty)");
    return 1;
  }

  unsigned char RedoMake(void*) {
    diary(element1->GetValue() ? "redo(valued)" : "redo(empty)");
    return 1;
  }

  unsigned char OpenMenu(void*) {
    diary("open");
    return 1;
  }

  unsigned char CloseMenu(void*) {
    if (std::exchange(chosen, false)) constraint->SetName("Fixed");
    diary("close");
    return 1;
  }

  unsigned char Place(void*) {
    diary("place" + std::to_string(int(position->GetMathPoint().GetX())));
    return 1;
  }

  unsigned char Keep(void*) {
    undoAtEnd = false;
    return 1;
  }

  static inline qor::Weak<QORStateCommand> last;
  QORPathElementAgent *element1 = nullptr, *element2 = nullptr;
  QORIndicatePathElement* position = nullptr;
  QORAcquisitionAgent* menuOn = nullptr;
  QORDialogAgent* menuOff = nullptr;
  QORAgentSet* el2OrPos = nullptr;
  QORISpecObject_var constraint;
  bool undoAtEnd = true;
  static inline bool chosen = false;  // something in the menu
};
QOR_COMMAND(ConstraintCommand)

struct Constraints : Desk {
  Constraints() {
    Declare("Constrain", "ConstraintCommand");
    Make("DeskPoint", "A");
    Make("DeskLine", "B");
  }
};

TEST_F(Constraints, TakesWhatWasSelected) {
  struct Case {
    const char *selected, *state, *done, *left;
  };

  for (const Case& c : {Case{"", "Element1", "activate", "A B"},
                        {"A", "Element2OrPosition", "activate make1", "A B Length"},
                        {"A B", "Position", "activate make2", "A B Distance"}}) {
    Play(std::string("select ") + c.selected + "\nstart Constrain\nexpect state \"" + c.state + "\"");
    EXPECT_EQ(diary.Read(), c.done) << c.selected;
    EXPECT_EQ(Children(), c.left) << c.selected;
    Play("escape\nexpect command SelectHeader");  // and leaves nothing behind
    EXPECT_EQ(diary.Read(), "cancel1");
    EXPECT_EQ(Children(), "A B");
    Play(std::string("expect selection \"") +
         (std::string(c.selected) == "A"     ? "Part\\A"
          : std::string(c.selected) == "A B" ? "Part\\A Part\\B"
                                             : "") +
         "\"");
  }
}

TEST_F(Constraints, FollowsTheMouseOncePerMove) {
  Play("start Constrain\nclick A\nhover 1 0 0\nhover 2 0 0\nidle\nhover 3 0 0\nexpect state Element2OrPosition");
  EXPECT_EQ(diary.Read(), "activate make1 place1 place2 place3");
  Play("click 4 0 0\nexpect command SelectHeader");
  EXPECT_EQ(diary.Read(), "place4 cancel0");
  EXPECT_EQ(Children(), "A B Length");
  EXPECT_EQ(Editor().GetHSO()->GetSize(), 0);
  Play("undo");  // the whole command is one step now
  EXPECT_EQ(Children(), "A B");
  Play("redo");
  EXPECT_EQ(Children(), "A B Length");
}

TEST_F(Constraints, StepsBackAndForthInside) {
  Play("start Constrain\nclick A\nhover 1 0 0\nclick B\nexpect state Position");
  EXPECT_EQ(Children(), "A B Distance");
  diary.Read();
  Play("undo\nexpect state Element2OrPosition");
  EXPECT_EQ(Children(), "A B Length");
  Play("undo\nexpect state Element1");
  EXPECT_EQ(diary.Read(), "undo(valued) undo(empty)");
  EXPECT_EQ(Children(), "A B");
  EXPECT_EQ(Editor().GetHSO()->GetSize(), 0);
  EXPECT_FALSE(driver->Do("undo"));  // what came before the command is not its own
  Play("redo\nredo\nexpect state Position");
  EXPECT_EQ(diary.Read(), "redo(valued) redo(valued)");
  EXPECT_EQ(Children(), "A B Distance");
}

TEST_F(Constraints, StepsOverMenus) {
  Play("start Constrain\nclick A\nmenu A\nexpect state Menu");
  EXPECT_FALSE(driver->Do("undo"));                                              // nothing while the menu is open
  Play("escape\nexpect state Element2OrPosition\nundo\nexpect state Element1");  // closed without a choice: no step
  Play("redo\nmenu A");
  ConstraintCommand::chosen = true;
  Play("escape\nundo\nexpect state Element2OrPosition");
  EXPECT_EQ(Children(), "A B Length");
}
