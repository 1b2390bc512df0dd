// Commands with panels: what a panel tells reaches agents and callbacks, also from inside a call of the command.
#include "commands/agents/QORPanelAcquisition.h"
#include "commands/frame/boxes.h"
#include "commands/tests/Desk.h"
#include "commands/workshops/factory.h"

// Defines an origin by a point and an axis by a point or a line; the panel's current line tells which is asked for.
struct AxisCommand : QORStateCommand {
  AxisCommand() : QORStateCommand("Axis") { last = this; }

  void BuildGraph() override {
    panel = new Panel;  // hangs under the main window, not under the command
    point = new QORPathElementAgent("Point", "DeskPoint", QORDialogAgent::PickAndShow);
    line = new QORPathElementAgent("Line", "DeskLine", QORDialogAgent::PickAndShow);
    for (auto** agent : {&currentLine, &ok, &cancel}) *agent = new QORDialogAgent("", 0, QORCommandBeside);
    auto *getPoint = GetInitialState("GetPoint"), *getAny = AddDialogState("GetDirectionOrPoint");
    for (auto* agent : std::initializer_list<QORCommand*>{point, currentLine, ok, cancel, panel}) {
      getPoint->AddDialogAgent(agent);
      getAny->AddDialogAgent(agent);
    }
    getAny->AddDialogAgent(line);
    using C = AxisCommand;
    AddTransition(getAny, getAny, IsOutputSetCondition(line), Action(&C::Store, nullptr, nullptr, line));
    AddTransition(getAny, getAny, IsOutputSetCondition(point), Action(&C::Store, nullptr, nullptr, point));
    AddTransition(getPoint, getPoint, IsOutputSetCondition(point), Action(&C::Store, nullptr, nullptr, point));
    auto wants = [&](long axis) { return Condition(&C::IsAsked, reinterpret_cast<void*>(axis)); };
    AddTransition(getAny, getPoint, AndCondition(IsOutputSetCondition(currentLine), wants(0)));
    AddTransition(getPoint, getAny, AndCondition(IsOutputSetCondition(currentLine), wants(1)));
    for (auto* state : {getPoint, getAny}) {
      AddTransition(state, nullptr, AndCondition(IsOutputSetCondition(ok), Condition(&C::IsRight)), Action(&C::Keep));
      AddTransition(state, nullptr, IsOutputSetCondition(cancel));
    }
  }

  int Activate(QORCommand*, QORNotification*) override {  // listens late
    currentLine->AcceptOnNotify(panel, LineSelected::ClassName());
    ok->AcceptOnNotify(panel, PanelOK::ClassName());
    cancel->AcceptOnNotify(panel, PanelCancel::ClassName());
    return 0;
  }

  int Cancel(QORCommand*, QORNotification*) override {
    if (!kept) ExecuteUndoAtEnd();
    for (QORCommand* owned : std::initializer_list<QORCommand*>{panel, point, line, currentLine, ok, cancel})
      owned->RequestDelayedDestruction();
    return 0;
  }

  unsigned char Store(void* data) {
    auto* agent = static_cast<QORPathElementAgent*>(data);
    QORISpecObject_var picked = QORBaseUnknown_var(agent->GetElementValue());
    diary(std::string(asked ? "axis=" : "origin=") + picked->GetName().ToUtf8());
    agent->InitializeAcquisition();
    Ask(1);  // the next line of the panel: its notification comes while the command is busy
    return 1;
  }

  void Ask(int line) {
    asked = line;
    panel->Press<LineSelected>();
  }

  unsigned char IsAsked(void* axis) { return asked == reinterpret_cast<long>(axis); }

  bool IsRight(void*) {
    if (right) return true;
    Panel box(panel, "Box");  // the OK of a box below the panel is none of the panel's
    qor::AskUser(&box, "Not orthogonal", "Axis");
    box.Press<PanelOK>();
    ok->InitializeAcquisition();
    return false;
  }

  unsigned char Keep(void*) { return kept = true; }

  static inline AxisCommand* last = nullptr;
  Panel* panel = nullptr;
  QORPathElementAgent *point = nullptr, *line = nullptr;
  QORDialogAgent *currentLine = nullptr, *ok = nullptr, *cancel = nullptr;
  int asked = 0;
  bool right = false, kept = false;
};
QOR_COMMAND(AxisCommand)

TEST_F(Desk, PanelLeadsThePicks) {
  Declare("Axis", "AxisCommand");
  Make("DeskPoint", "P");
  Make("DeskLine", "L");
  Play(
      "start Axis\nexpect state GetPoint\nclick L\nexpect state GetPoint\nclick P\nexpect state GetDirectionOrPoint\n"
      "click L\nclick P\nexpect state GetDirectionOrPoint");
  EXPECT_EQ(diary.Read(), "origin=P axis=L axis=P");
  AxisCommand* command = AxisCommand::last;
  EXPECT_EQ(command->panel->visible, 1);
  Input([&] { command->Ask(0); });  // back to the origin
  Play("expect state GetPoint\nclick L");
  EXPECT_EQ(diary.Read(), "");

  Play("answer 1\nanswer 1");
  for (int time = 1; time <= 2; ++time) {
    Input([&] { command->panel->Press<PanelOK>(); });
    Play("expect state GetPoint");
  }
  Play("expect boxes \"Not orthogonal | Not orthogonal\"");
  command->right = true;
  Input([&] { command->panel->Press<PanelOK>(); });
  Play("expect command SelectHeader");
}

// A panel whose OK leads to a check: when the model is in error, the panel comes back.
struct PanelState : QORCustomizableState {
  explicit PanelState(Panel* panel) : QORCustomizableState("Panel", "PanelCommand") {
    for (auto* agent : {&ok, &cancel}) AddDialogAgent(*agent = new QORDialogAgent);
    ok->AcceptOnNotify(panel, PanelOK::ClassName());
    cancel->AcceptOnNotify(panel, PanelCancel::ClassName());
    AddDialogAgent(panel);
  }

  ~PanelState() override {
    for (auto* agent : {ok, cancel}) agent->RequestDelayedDestruction();
    for (auto* transition : transitions) transition->Release();
  }

  QORDialogAgent *ok = nullptr, *cancel = nullptr;
  std::vector<QORCustomizableTransition*> transitions;  // a reference each
};

struct PanelCommand : QORStateCommand {
  PanelCommand() : QORStateCommand("Panel"), panel(new Panel(this)), update(AddDialogState("UpdateState")) {
    AddTransition(update, nullptr, Condition(&PanelCommand::IsHealthy));
  }

  void BuildGraph() override {
    auto* state = new PanelState(panel);
    SetInitialState(state);
    auto add = [&](auto* from, auto* to, const QORDialogCondition& condition) {
      AddTransition(state->transitions.emplace_back(new QORCustomizableTransition(from, to, condition)));
      return state->transitions.back();
    };
    add(state, update, IsLastModifiedAgentCondition(state->ok))->SetAction(Action(&PanelCommand::Ok));
    add(state, GetCancelState(), IsOutputSetCondition(state->cancel));
    add(update, state, NotCondition(Condition(&PanelCommand::IsHealthy)));
  }

  int Cancel(QORCommand* from, QORNotification* how) override {
    diary("cancel" + std::to_string(dynamic_cast<QORStateCancelNotification*>(how)->GetCancelType()));
    return QORStateCommand::Desactivate(from, how);
  }

  unsigned char Ok(void*) {
    diary("ok");
    return 1;
  }

  unsigned char IsHealthy(void*) { return healthy; }

  Panel* panel;
  QORDialogState* update;
  bool healthy = false;
};
QOR_COMMAND(PanelCommand)

TEST_F(Desk, PanelComesBackAfterAnError) {
  Declare("Panel", "PanelCommand");
  for (bool healthy : {true, false}) {
    Play("start Panel\nexpect state Panel");
    auto* command = static_cast<PanelCommand*>(Editor().GetCommands().GetRunning());
    Input([&] { command->panel->Press<PanelOK>(); });
    Play("expect state Panel");
    EXPECT_EQ(command->panel->visible, 1);
    command->healthy = healthy;
    Input([&] { healthy ? command->panel->Press<PanelOK>() : command->panel->Press<PanelCancel>(); });
    Play("expect command SelectHeader");
    EXPECT_EQ(diary.Read(), healthy ? "ok ok cancel0" : "ok cancel1");
  }
}

// Starts over after each move until its panel is closed; each cycle begins by forgetting the picks.
struct MoveCommand : QORStateCommand {
  MoveCommand() : QORStateCommand("Move") {}

  void BuildGraph() override {
    component = new QORPathElementAgent("Component", "DeskPoint", QORDialogAgent::PickAndShow);
    AddCSOClient(component);
    buttons = new QORPanelAcquisition("Buttons", new Panel(this));
    buttons->AcceptOnNotify(PanelOK::ClassName());
    buttons->AcceptOnNotify(PanelCancel::ClassName());
    auto *initial = GetInitialState("SelPart"), *select = AddDialogState("SelPart"), *move = AddDialogState("Manip");
    for (auto* state : {select, move}) {
      state->AddDialogAgent(buttons);
      AddTransition(state, nullptr, IsLastModifiedAgentCondition(buttons, PanelCancel::ClassName()),
                    Action(&MoveCommand::Exit));
    }
    select->AddDialogAgent(component);
    AddTransition(initial, select, nullptr, Action(&MoveCommand::Forget));
    AddTransition(select, move, IsOutputSetCondition(component));
    AddTransition(move, nullptr, IsLastModifiedAgentCondition(buttons, PanelOK::ClassName()));
    SetRepeatMode(1);
  }

  unsigned char Forget(void*) {
    component->InitializeAcquisition();
    return 1;
  }

  unsigned char Exit(void*) {
    SetRepeatMode(0);
    return 1;
  }

  QORPathElementAgent* component = nullptr;
  QORPanelAcquisition* buttons = nullptr;
};
QOR_COMMAND(MoveCommand)

TEST_F(Desk, StartsOverUntilItsPanelCloses) {
  Declare("Move", "MoveCommand");
  Make("DeskPoint", "P");
  Play("select P\nstart Move\nexpect state Manip");  // what was selected counts, although the agent was emptied since
  auto* command = static_cast<MoveCommand*>(Editor().GetCommands().GetRunning());
  auto* panel = static_cast<Panel*>(command->buttons->GetPanel());
  Input([&] { panel->Press<PanelOK>(); });
  Play("expect state SelPart\nclick P\nexpect state Manip");  // but only once
  Input([&] { panel->Press<PanelCancel>(); });
  Play("expect command SelectHeader");
}

// Ticks a button of its panel while it builds its graph, as a user would.
struct EarlyCommand : QORStateCommand {
  EarlyCommand() : QORStateCommand("Early") {}

  void BuildGraph() override {
    auto* panel = new Panel(this);
    auto *tick = new QORDialogAgent("Tick"), *own = new QORDialogAgent("Own");
    tick->AcceptOnNotify(panel, LineSelected::ClassName());
    own->AcceptOnNotify(this, &mark);
    panel->Press<LineSelected>();
    auto *initial = GetInitialState("Initial"), *ticked = AddDialogState("Ticked");
    initial->AddDialogAgent(tick);
    ticked->AddDialogAgent(own);
    AddTransition(initial, ticked, IsOutputSetCondition(tick));
    AddTransition(ticked, ticked, IsOutputSetCondition(own), Action(&EarlyCommand::Mark));
  }

  unsigned char Mark(void*) {
    diary("marked");
    return 1;
  }

  QORNotification mark;  // private: it stands for itself alone
};
QOR_COMMAND(EarlyCommand)

TEST_F(Desk, NotificationsWaitForABusyCommandOnly) {
  Declare("Early", "EarlyCommand");
  Play("start Early\nexpect state Ticked");
  auto* command = static_cast<EarlyCommand*>(Editor().GetCommands().GetRunning());
  Input([&] {
    command->SendNotification(command, new QORNotification(-1));  // another plain notification
    EXPECT_EQ(diary.Read(), "");
    command->SendNotification(command, &command->mark);
    EXPECT_EQ(diary.Read(), "marked");  // before the call returned
  });
}

// A callback and an agent of one command, and frames on the way.
struct Listener : QORStateCommand {
  explicit Listener(QORCommand* button) : QORStateCommand("Listener"), agent(new QORDialogAgent("Agent")) {
    agent->AcceptOnNotify(button, LineSelected::ClassName());
    AddAnalyseNotificationCB(button, LineSelected::ClassName(), &Listener::Hear);
  }

  void BuildGraph() override {
    GetInitialState("S")->AddDialogAgent(agent);
    AddTransition(GetInitialState(), GetInitialState(), IsOutputSetCondition(agent), Action(&Listener::Value));
  }

  void Hear(QORCommand*, QORNotification*, void*) { diary("callback"); }

  unsigned char Value(void*) {
    diary("agent");
    return 1;
  }

  qor::Weak<QORDialogAgent> agent;
};

struct Frame : Panel {
  using Panel::Panel;

  void Hear(QORCommand*, QORNotification* notification, void* goOn) {
    diary("frame");
    if (goOn) SendNotification(GetFather(), notification);
  }
};

TEST_F(Desk, NotificationsClimbUntilSomebodyTakesThem) {
  auto* frame = new Frame;
  auto* button = new Panel(frame, "Button");
  Listener* listener = nullptr;
  Input([&] { listener = new Listener(button); });
  auto press = [&] {
    Input([&] { button->Press<LineSelected>(); });
    return diary.Read();
  };
  EXPECT_EQ(press(), "callback agent");  // although the frame is not below the command
  frame->SetFather(listener);
  EXPECT_EQ(press(), "callback agent");
  long heard = frame->AddAnalyseNotificationCB(button, nullptr, &Frame::Hear);
  EXPECT_EQ(press(), "frame");
  frame->RemoveAnalyseNotificationCB(heard);
  frame->AddAnalyseNotificationCB(button, nullptr, &Frame::Hear, frame);
  EXPECT_EQ(press(), "frame callback agent");

  // Agents, panels and commands may go in any order, and be asked to go twice.
  delete listener->agent.Get();
  EXPECT_EQ(press(), "frame callback");
  Input([&] {
    button->RequestDelayedDestruction();
    frame->RequestDelayedDestruction();
    frame->RequestDelayedDestruction();
    listener->RequestDelayedDestruction();
  });
  EXPECT_EQ(Panel::count, 0);
}
