// Which command runs: takeover, suspension, agents that are commands, repetition, work in constructors, and undo steps.
#include "commands/dialogs/QORCommandSelector.h"
#include "commands/dialogs/QORUndoCommand.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORApplication.h"
#include "commands/tests/Desk.h"
#include "commands/workshops/QORExtIEdit.h"
#include "commands/workshops/factory.h"
#include "features/records/QORSpecObjectExt.h"

// Waits for a pick and makes a point with its name. Told by its header how it relates to others.
struct Waiting : QORStateCommand {
  Waiting(const QORString& name, QORCommandMode mode) : QORStateCommand(name, 0, mode), panel(new Panel(this)) {}

  void BuildGraph() override {
    diary(GetName().Characters() + ":graph");
    auto* pick = new QORPathElementAgent("Pick", "DeskPoint", QORDialogAgent::PickAndShow);
    auto* state = GetInitialState("Pick");
    state->AddDialogAgent(pick);
    state->AddDialogAgent(panel.Get());
    AddTransition(state, nullptr, IsOutputSetCondition(pick), Action(&Waiting::Work));
    StopIf("graph");
  }

  void StopIf(const std::string& here) {
    if (here == stopsIn) QORCommandHeader::GetHeaderFromList(GetName())->StopCommand();
  }

  int Activate(QORCommand*, QORNotification*) override {
    diary(GetName().Characters() + ":activate");
    return 0;
  }

  int Desactivate(QORCommand*, QORNotification*) override {
    diary(GetName().Characters() + ":desactivate");
    return 0;
  }

  int Cancel(QORCommand*, QORNotification* how) override {
    auto* cancel = dynamic_cast<QORStateCancelNotification*>(how);
    diary(GetName().Characters() + ":cancel" + std::to_string(cancel->GetCancelType()));
    if (cancel->GetCancelType() == QORCommandCancelled) ExecuteUndoAtEnd();
    Desk::Editor().GetCSO()->Empty();
    return 0;
  }

  virtual unsigned char Work(void*) {
    Desk::Make("DeskPoint", GetName());
    StopIf("action");
    return 1;
  }

  qor::Weak<Panel> panel;
  static inline std::string stopsIn;  // where it stops itself by its header
};

struct Exclusive : Waiting {
  Exclusive() : Waiting("Ex", QORCommandExclusive) {
    if (makesInConstructor) Desk::Make("DeskPoint", "Early");
  }

  static inline bool makesInConstructor = false;
};

struct Shared : Waiting {
  Shared() : Waiting("Sh", QORCommandShared) {}
};
QOR_COMMAND(Exclusive)
QOR_COMMAND(Shared)

// Does its work at once, beside whatever runs.
struct Maker : QORCommand {
  Maker() : QORCommand(nullptr, "Make") {
    Desk::Make("DeskPoint", "Made");
    RequestDelayedDestruction();
  }
};
QOR_COMMAND(Maker)

struct Modes : Desk {
  Modes() {
    Declare("Ex", "Exclusive");
    Declare("Sh", "Shared");
    Make("DeskPoint", "P");
  }
};

TEST_F(Modes, SharedCommandsSuspendExclusiveOnes) {
  Play("start Ex");
  auto* exclusive = static_cast<Waiting*>(Editor().GetCommands().GetRunning());
  EXPECT_EQ(exclusive->panel->visible, 1);
  Play("start Sh\nexpect command Sh");
  EXPECT_EQ(exclusive->panel->visible, 0);
  EXPECT_EQ(diary.Read(), "Ex:graph Ex:activate Ex:desactivate Sh:graph Sh:activate");
  Play("start Sh");  // another one takes its place
  EXPECT_EQ(diary.Read(), "Sh:cancel1 Sh:graph Sh:activate");
  Play("click P\nexpect command Ex");
  EXPECT_EQ(diary.Read(), "Sh:cancel0 Ex:activate");
  EXPECT_EQ(exclusive->panel->visible, 1);
  EXPECT_EQ(Children(), "P Sh");
  Play("start Sh\nstart Ex");  // takes over from both
  EXPECT_EQ(diary.Read(), "Ex:desactivate Sh:graph Sh:activate Sh:cancel1 Ex:cancel1 Ex:graph Ex:activate");
  Play("escape\nexpect command SelectHeader");
}

TEST_F(Modes, NewcomersKeepWhatTheyWereBuiltOn) {
  Play("start Ex\nselect P");
  Exclusive::makesInConstructor = true;
  Make("DeskPoint", "Lost");  // outside of any turn: nothing takes it back
  Input([] { Desk::Make("DeskPoint", "Old"); });
  Play("start Ex\nexpect selection Part\\P");  // the cancelled one emptied the selection, and its work is undone
  Exclusive::makesInConstructor = false;
  EXPECT_EQ(Children(), "P Lost Early");
  Play("click P\nundo");
  EXPECT_EQ(Children(), "P Lost");
  Play("redo");
  EXPECT_EQ(Children(), "P Lost Early Ex");
}

// Whoever is given up takes back what he did himself, however much others have finished on top of that.
TEST_F(Modes, WhatOthersFinishedStays) {
  Declare("Make", "Maker");
  Exclusive::makesInConstructor = true;
  Play("start Ex");
  Exclusive::makesInConstructor = false;
  Play("start Sh\nclick P\nstart Make\nstart Sh\nescape\nexpect command Ex");
  EXPECT_EQ(Children(), "P Early Sh Made");
  Play("escape\nexpect command SelectHeader");
  EXPECT_EQ(Children(), "P Sh Made");
  Play("undo");  // each is a step of its own
  EXPECT_EQ(Children(), "P Sh");
  Play("undo\nredo\nredo");
  EXPECT_EQ(Children(), "P Sh Made");
}

TEST_F(Modes, RepeatsUntilStopped) {
  QORCommandHeader* header = QORCommandHeader::GetHeaderFromList("Ex");
  header->SetRepeatability(1);
  Play("start Ex");
  QORCommand* first = header->GetCommand();
  Play("click P\nclick P\nexpect command Ex");
  EXPECT_EQ(diary.Read(), "Ex:graph Ex:activate Ex:cancel0 Ex:graph Ex:activate Ex:cancel0 Ex:graph Ex:activate");
  EXPECT_TRUE(header->GetCommand() && first);
  Input([&] { header->StopCommand(); });
  Play("expect command SelectHeader");
  EXPECT_EQ(diary.Read(), "Ex:cancel1");
  Play("undo");  // each run is a step of its own
  EXPECT_EQ(Children(), "P Ex");

  for (auto [where, script, told] : {std::array{"action", "start Ex\nclick P", "Ex:graph Ex:activate Ex:cancel1"},
                                     {"graph", "start Ex", "Ex:graph Ex:cancel1"}}) {
    Waiting::stopsIn = where;
    Play(script);
    Play("expect command SelectHeader");
    EXPECT_EQ(diary.Read(), told);
  }
  Waiting::stopsIn = "";
  header->SetRepeatability(0);
}

// Takes the place of the selector while something is wrong, whatever runs.
struct ErrorSelector : QORCommandSelector {
  ErrorSelector() : QORCommandSelector("ErrorSelector"), old(GetDefaultCommandSelectorInstance()) {
    Exchange(this);
    RequestStatusChange(1);
  }

  ~ErrorSelector() override { Restore(); }

  int Activate(QORCommand*, QORNotification*) override {
    diary("selector");
    return 0;
  }

  void Restore() {
    if (!old) return;
    Exchange(std::exchange(old, nullptr));
    RequestDelayedDestruction();
  }

  static void Exchange(QORCommandSelector* selector) {
    Desk::Editor().SetCommandSelector(selector);
    SetDefaultCommandSelectorInstance(selector);
  }

  QORCommandSelector* old;
};

TEST_F(Modes, SelectorsComeAndGoUnderARunningCommand) {
  Play("start Ex");
  ErrorSelector* selector = nullptr;
  Input([&] { selector = new ErrorSelector; });
  Play("start Sh\nclick P\nexpect command Ex");
  EXPECT_EQ(diary.Read(), "Ex:graph Ex:activate selector Ex:desactivate Sh:graph Sh:activate Sh:cancel0 Ex:activate");
  Play("start Sh");  // below the selector that goes now
  Input([&] { selector->Restore(); });
  Play("expect command Sh\nclick P\nclick P\nexpect command SelectHeader");
  EXPECT_EQ(Children(), "P Sh Sh Ex");
}

// Runs another command as the editing step of a feature.
struct EditStep : QORStateCommand {
  explicit EditStep(QORStateCommand* inner) : QORStateCommand("EditStep"), inner(inner) {}

  void BuildGraph() override {
    auto* state = GetInitialState("ModifState");
    state->AddDialogAgent(inner);
    AddTransition(state, GetCancelState(), Condition(&EditStep::IsCancelled));
    AddTransition(state, nullptr, IsOutputSetCondition(inner));
  }

  int Cancel(QORCommand*, QORNotification* how) override {
    diary("edit:cancel" + std::to_string(dynamic_cast<QORStateCancelNotification*>(how)->GetCancelType()));
    return 0;
  }

  unsigned char IsCancelled(void*) {
    auto* end = dynamic_cast<QORStateAgentEndNotification*>(GetLastNotification());
    return end && end->GetEndType() == QORCommandCancelled;
  }

  QORStateCommand* inner;
};

// A double click on a point edits it that way. Nobody starts what is returned: it starts by itself.
struct PointEdit : QORExtIEdit {
  QOR_CLASS(PointEdit, QORExtIEdit)

  QORCommand* Activate(QORPathElement*) override { return new EditStep(new Exclusive); }
};
QOR_REGISTER(PointEdit, DataExtension, "Test", "DeskPoint")
QOR_ANSWERS(PointEdit, QORIEdit)

TEST_F(Modes, CommandsRunAsAgents) {
  Play("doubleclick P\nexpect active Part\\P\nclick P\nexpect command SelectHeader\nexpect active Part");
  EXPECT_EQ(diary.Read(), "Ex:graph Ex:activate Ex:cancel0 edit:cancel0");
  Play("doubleclick P");
  Input(
      [] { Desk::Editor().GetCommands().GetRunningEngine()->GetCommand().RequestStatusChange(1); });  // it runs already
  Play("select P\nstart Sh\nclick P");
  EXPECT_EQ(diary.Read(), "Ex:graph Ex:activate Ex:desactivate Sh:graph Sh:activate Sh:cancel0 Ex:activate");
  Play("select P\nstart Ex\nexpect selection Part\\P\nescape");
  EXPECT_EQ(diary.Read(), "Ex:cancel1 edit:cancel1 Ex:graph Ex:activate Ex:cancel1");
}

// Inserts with a transaction of its own, then lets another command change the model in its constructor.
struct Insert : QORCommand {
  Insert() : QORCommand(nullptr, "Insert", QORCommandExclusive) {}

  int Activate(QORCommand*, QORNotification*) override {
    QORDiaNoEngine* engine = Desk::Editor().GetNoEngine();
    int inserted = engine->NewTransaction(0);
    Desk::Make("DeskPoint", "Body");
    EXPECT_FALSE(engine->IsEmptyTransaction(inserted));
    (new QORUndoCommand(this))->AddTransaction(inserted);
    new Update;
    RequestDelayedDestruction();
    return 0;
  }

  struct Update : QORCommand {
    Update() : QORCommand(QORCommandSelector::GetDefaultCommandSelectorInstance(), "Update") {
      QORDiaNoEngine* engine = Desk::Editor().GetNoEngine();
      int updated = engine->NewTransaction(0);
      Desk::Make("DeskPoint", "Result");
      engine->CommitTransaction(updated, updated);
      RequestDelayedDestruction();
    }
  };
};
QOR_COMMAND(Insert)

TEST_F(Modes, OneActionIsOneStep) {
  Declare("Insert", "Insert");
  Play("start Insert\nstart Insert");
  auto inserted = Part()->ListComponents()[2];
  Play("undo\nundo");
  EXPECT_EQ(Children(), "P");
  EXPECT_FALSE(driver->Do("undo"));
  Play("redo");
  EXPECT_EQ(Children(), "P Body Result");
  EXPECT_EQ(Part()->ListComponents()[2]->GetImpl(), inserted->GetImpl());  // the same object again
  Editor().GetNoEngine()->SetAvailable(0);
  EXPECT_FALSE(driver->Do("undo"));
  Editor().GetNoEngine()->SetAvailable(1);
  Play("undo");
}

// What the language throws comes in the middle of work.
struct Broken : Waiting {
  Broken() : Waiting("Broken", QORCommandExclusive) {
    if (inConstructor) Break();
  }

  static void Break() {
    Desk::Make("DeskPoint", "Half");
    throw std::bad_cast();
  }

  unsigned char Work(void*) override {
    Break();
    return 1;
  }

  static inline bool inConstructor = false;
};
QOR_COMMAND(Broken)

TEST_F(Modes, WhatBreaksInTheMiddleIsToldAndTakenBack) {
  Declare("Broken", "Broken");
  Play("start Make");
  for (bool inConstructor : {false, true}) {
    Broken::inConstructor = inConstructor;
    driver->Do("start Broken");
    if (!inConstructor) Play("click P\nescape");
    EXPECT_EQ(Read("message"), "Internal error: std::bad_cast. What was begun was taken back.");
    EXPECT_EQ(Children(), "P Made");
  }
  Play("undo");
  EXPECT_EQ(Children(), "P");
}

// Works in two turns, like a dialog that stays open, and asks for one step.
struct Rename : QORCommand {
  Rename() : QORCommand(nullptr, "Rename", QORCommandExclusive) {}

  int Activate(QORCommand*, QORNotification*) override {
    transaction = Desk::Editor().GetNoEngine()->NewTransaction(0);
    Desk::Make("DeskPoint", "Typed");
    return 0;
  }

  void Finish() {
    Desk::Make("DeskPoint", "Done");
    QORUndoRequest().AddTransaction(transaction);
    RequestDelayedDestruction();
  }

  int transaction = 0;
};
QOR_COMMAND(Rename)

TEST_F(Modes, IntervalsSpanTurns) {
  Declare("Rename", "Rename");
  Play("start Rename\nidle\nexpect command Rename");
  Input([] { static_cast<Rename*>(Desk::Editor().GetCommands().GetRunning())->Finish(); });
  EXPECT_EQ(Children(), "P Typed Done");
  Play("undo");
  EXPECT_EQ(Children(), "P");
}

// "Quick": takes the preselected point, then ends at once by valuing its own agent while it is activated.
struct Quick : QORStateCommand {
  Quick()
      : QORStateCommand("Quick"),
        picked(new QORPathElementAgent("Picked", nullptr, QORDialogAgent::PickAndShow)),
        finish(new QORDialogAgent) {
    AddCSOClient(picked);
  }

  void BuildGraph() override {
    auto* state = GetInitialState("SelectState");
    state->AddDialogAgent(picked);
    state->AddDialogAgent(finish);
    AddTransition(state, nullptr, IsOutputSetCondition(finish), Action(&Quick::Finish));
    AddTransition(state, state, IsOutputSetCondition(picked), Action(&Quick::Set));
  }

  int Activate(QORCommand*, QORNotification*) override {
    Desk::Editor().GetCSO()->Empty();
    finish->SetValuation();
    return 0;
  }

  unsigned char Set(void*) {
    diary("set");
    picked->InitializeAcquisition();
    return 1;
  }

  unsigned char Finish(void*) {
    diary("end");
    return 1;
  }

  QORPathElementAgent* picked;
  QORDialogAgent* finish;
};
QOR_COMMAND(Quick)

TEST_F(Modes, QueuedValuesCountInTheirTurn) {
  Declare("Quick", "Quick");
  Play("select P\nstart Quick\nexpect command SelectHeader");
  EXPECT_EQ(diary.Read(), "set end");
}

TEST_F(Modes, TimePassesInOrder) {
  auto* application = QORApplication::MainApplication();
  QORCommand key(nullptr, "Key");
  auto tell = [](QORCommand*, int, void* what) { diary(static_cast<const char*>(what)); };
  for (auto [when, what] : {std::pair{300, "late"}, {100, "soon"}, {200, "removed"}})
    application->AddTimeOut(when, &key, const_cast<char*>(what), tell);
  application->RemoveTimeOut(200, &key);
  Play("wait 250");
  EXPECT_EQ(diary.Read(), "soon");
  Play("wait 50\nwait 1000");  // once for each arming
  EXPECT_EQ(diary.Read(), "late");

  // One that is armed again each time, also at once.
  int ticks = 0;
  std::function<void(int)> beat = [&](int period) {
    application->AddTimeOut(period, &key, nullptr, [&, period](QORCommand*, int, void*) {
      ++ticks;
      beat(period);
    });
  };
  beat(0);
  application->Advance(5);
  EXPECT_EQ(std::exchange(ticks, 0), 5);
  application->RemoveTimeOut(0, &key);
  beat(10);
  application->Elapse(100);
  EXPECT_EQ(ticks, 1) << "a person's time went on without it";
  application->Elapse(10);
  EXPECT_EQ(ticks, 2);
}
