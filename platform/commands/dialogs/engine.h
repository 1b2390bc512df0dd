#pragma once
// The run of a state command: its graph, its present state, and the steps that the user can take back inside it.
#include <optional>
#include <vector>

#include "commands/dialogs/QORStateCommand.h"
#include "commands/history/QORHistory.h"

class QORPathElementAgent;

namespace qor {
class Passage;

class StateEngine {
 public:
  explicit StateEngine(QORStateCommand& command) : command(command) {}

  ~StateEngine();
  static std::vector<Weak<QORStateCommand>> Running();  // also suspended ones, in the order started
  static QORHistory::Transactions ListRevocable();      // made by those that would take it back if they were cancelled

  QORStateCommand& GetCommand() const { return command; }

  bool IsBuilt() const { return built; }

  bool IsStarted() const { return started; }  // and not ended

  bool IsRunning() const { return started && !suspended; }  // takes input, at once or later

  bool IsBusy() const { return busy > 0; }

  bool IsFinished() const { return ending.has_value(); }

  QORCommandStack* GetHome() const { return started ? home : nullptr; }  // the commands that it runs among

  StateEngine* GetRunningAgent() const;  // of a command that runs in the present state as agent; or null

  void Start(QORStateCommand* parent = nullptr);
  void Suspend();
  void Resume();

  void Stop(int type) {  // the first road to the end counts
    if (started && !ending) ending = type;
  }

  void End();  // Cancel, then the undo that was asked for

  QORHistory::Transactions GetChanges() const;  // all that it made since its start, in earlier turns

  void Add(const QORHistory::Transactions& changes) {  // it made these, too
    unfinished.insert(unfinished.end(), changes.begin(), changes.end());
  }

  void ShowPrompt() const;

  // Whether commands wait for picks, but none for an object of this kind.
  static bool IsOfNoUse(const QORPathElement_var& picked);
  // The same, or their filters refuse it.
  static bool IsUnsuited(const QORPathElement_var& picked);

  // Offers the notification to the agents of the present state; true when one of them listens to it.
  bool Take(const Passage&, bool named);
  void Advance();                 // makes all transitions that can be made now
  void Revalue(QORDialogAgent*);  // its value counts as new input

  bool IsLastModified(const QORDialogAgent* agent) const { return modified.Get() == agent; }

  // Steps inside the command. One that began while the user held a button is complete when he lets go.
  void CompleteStep();
  void CompleteGesture();
  void HearGesture();  // a callback of the command was told of what people drag
  bool CanUndo();
  bool CanRedo();
  void Undo();
  void Redo();

  // The graph.
  std::vector<QORDialogState*> states;
  std::vector<QORDialogTransition*> transitions;
  QORDialogState *initial = nullptr, *cancel = nullptr, *current = nullptr;
  std::vector<Weak<QORDialogAgent>> clients;
  QORNotification* last = nullptr;
  bool undoAtEnd = false;

 private:
  // Whether commands wait for picks, but each agent refuses this one.
  using Refusal = std::function<bool(StateEngine&, QORPathElementAgent&)>;
  static bool IsRefused(const QORPathElement_var& picked, const Refusal& refuses);

  using Agents = std::vector<Weak<QORDialogAgent>>;  // they may go while others of the list are served

  struct Busy {
    explicit Busy(StateEngine& engine) : engine(engine) { ++engine.busy; }

    ~Busy() { --engine.busy; }

    StateEngine& engine;
  };

  struct Handling {  // the notification that agents, conditions and actions see

    Handling(StateEngine& engine, QORNotification* notification)
        : engine(engine), before(std::exchange(engine.last, notification)) {}

    ~Handling() { engine.last = before; }

    StateEngine& engine;
    QORNotification* before;
  };

  struct Moment {  // what undo and redo go back to
    QORDialogState* state = nullptr;
    std::vector<std::pair<Weak<QORDialogAgent>, QORDialogAgent::Keep>> agents;
  };

  struct Step {
    Moment before, after;
    std::vector<QORDialogAction> actions;
    QORHistory::Transactions changes;
    bool isForeign = false;  // people dragged something that the command has no part in
  };

  bool IsOver() const;
  void Feed();
  void FeedAgain(QORDialogAgent*);
  void JudgeAgain(QORDialogAgent*);
  void NoteUsed();
  static void Select(const std::vector<QORPathElement_var>&, bool on);
  bool Decode(QORDialogAgent*, QORCommand* from, QORNotification*);
  bool Offer(QORDialogAgent*, const std::vector<QORPathElement_var>&);
  bool IsHeld(const QORPathElement*) const;

  bool CanMove() const;  // no agent to wait for, or one with new input
  QORDialogTransition* FindTransition();
  bool Fire(QORDialogTransition*);
  void Enter(QORDialogState*);
  void AgentEnded(QORStateCommand* agent, int type);
  void EndAgents();
  std::vector<StateEngine*> RunningAgents() const;
  void PresentPanels(const std::vector<QORCommand*>&);

  Moment Present() const;
  void GoTo(const Moment&);
  bool HasChanged();
  QORHistory::Transactions TakeUnfinished();
  void Remember();
  void AddStep(Step);
  Agents AllAgents() const;
  Agents Listening() const;  // of the present state
  static void AddFlat(const std::vector<QORDialogAgent*>&, Agents&);
  bool IsRevocable() const;

  QORStateCommand& command;
  Weak<QORStateCommand> parent;
  bool built = false, started = false, suspended = false;
  int busy = 0;
  std::optional<int> ending;

  Weak<QORDialogAgent> modified;  // the last agent that took a value

  std::vector<QORPathElement_var> selection;  // made before the start
  std::vector<QORPathElement_var> used;       // of it, by agents
  std::vector<QORPathElement_var> aside;      // the rest, until the user thinks better of it
  std::vector<const QORDialogAgent*> fedAgain;

  QORCommandStack* home = nullptr;      // where it runs
  QORHistory::Transactions beginning;   // changes made before the command first waited: no step takes them back
  QORHistory::Transactions unfinished;  // and those made since the last step
  bool waited = false, restarted = false;
  bool tookGesture = false;  // what people drag is meant for it
  bool heardGesture = false;
  std::vector<Step> done, undone;
  Moment base;                              // where the step under way began
  std::vector<QORDialogAction> actions;     // passed since
  std::vector<Weak<QORCommand>> presented;  // dialogs of the present state
};
}  // namespace qor
