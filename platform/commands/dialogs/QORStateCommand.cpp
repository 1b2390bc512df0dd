#include "commands/dialogs/QORStateCommand.h"

#include <algorithm>

#include "commands/dialogs/engine.h"

QOR_REGISTER(QORStateCommand, Implementation, "DialogEngine")

QORStateCommand::QORStateCommand(const QORString& name, unsigned long long behavior, QORCommandMode mode)
    : QORDialogAgent(name, behavior, mode), engine(std::make_unique<qor::StateEngine>(*this)) {}

QORStateCommand::QORStateCommand(QORCommandMode mode) : QORStateCommand("", 0, mode) {}

QORStateCommand::QORStateCommand(const QORStateCommand& other)
    : QORStateCommand(other.GetName(), other.GetBehavior(), other.GetMode()) {}

QORStateCommand::~QORStateCommand() = default;  // the graph goes before the agents, which are children

QORDialogState* QORStateCommand::GetInitialState(const QORString& text) {
  if (!engine->initial) engine->initial = AddDialogState(text);
  return engine->initial;
}

void QORStateCommand::SetInitialState(QORDialogState* state) { engine->initial = AddDialogState(state); }

QORDialogState* QORStateCommand::AddDialogState(const QORString& text) {
  return AddDialogState(new QORDialogState(text));
}

QORDialogState* QORStateCommand::AddDialogState(QORDialogState* state) {
  if (!state || state->command == this) return state;
  engine->states.push_back(state);
  state->command = this;
  for (auto* agent : state->GetAgents()) state->Adopt(agent);
  return state;
}

QORDialogState* QORStateCommand::GetCancelState() {
  if (!engine->cancel) engine->cancel = AddDialogState("");
  return engine->cancel;
}

QORDialogTransition* QORStateCommand::AddTransition(QORDialogState* from, QORDialogState* to,
                                                    const QORDialogCondition& condition,
                                                    const QORDialogAction& action) {
  auto* transition = new QORDialogTransition(from, to, condition, action);
  engine->transitions.push_back(transition);
  return transition;
}

void QORStateCommand::AddTransition(QORDialogTransition* transition) {
  transition->AddRef();
  engine->transitions.push_back(transition);
}

QORDialogState* QORStateCommand::GetCurrentState() const { return engine->current; }

QORNotification* QORStateCommand::GetLastNotification() const { return engine->last; }

// As those of states: some listen in none, as all they take was selected before.
void QORStateCommand::AddCSOClient(QORDialogAgent* agent) {
  engine->clients.push_back(agent);
  agent->SetFather(this);
}

void QORStateCommand::ExecuteUndoAtEnd() { engine->undoAtEnd = true; }

unsigned char QORStateCommand::NoUndoAtEnd(void*) {
  engine->undoAtEnd = false;
  return 1;
}

QORDialogCondition QORStateCommand::IsOutputSetCondition(QORDialogAgent* agent) {
  return QORDialogCondition([agent = qor::Weak<QORDialogAgent>(agent)] { return agent && agent->IsOutputSet(); });
}

QORDialogCondition QORStateCommand::IsLastModifiedAgentCondition(QORDialogAgent* agent, const qor::Kind& kind) {
  return QORDialogCondition([this, kind, agent = qor::Weak<QORDialogAgent>(agent)] {
    if (!agent || !agent->IsFresh() || !engine->IsLastModified(agent)) return false;
    return kind == nullptr || (engine->last && kind.Fits(engine->last));
  });
}

QORDialogCondition QORStateCommand::NotCondition(const QORDialogCondition& one) {
  return QORDialogCondition([one] { return !one.Holds(); });
}

QORDialogCondition QORStateCommand::AndCondition(const QORDialogCondition& one, const QORDialogCondition& other) {
  return QORDialogCondition([one, other] { return one.Holds() && other.Holds(); });
}

QORDialogCondition QORStateCommand::OrCondition(const QORDialogCondition& one, const QORDialogCondition& other) {
  return QORDialogCondition([one, other] { return one.Holds() || other.Holds(); });
}

// Taken back in the reverse order.
QORDialogAction QORStateCommand::SequenceAction(const QORDialogAction& one, const QORDialogAction& other) {
  auto undo = [one, other] {
    other.Undo();
    one.Undo();
  };
  auto redo = [one, other] {
    one.Redo();
    other.Redo();
  };
  bool canUndo = one.CanUndo() || other.CanUndo();
  return QORDialogAction(
      [one, other] {
        one.Do();
        other.Do();
      },
      canUndo ? QORDialogAction::Step(undo) : nullptr, redo);
}

const char* QORStateCommand::GetResourceFilename(int level) { return QORCommand::GetResourceFilename(level); }

const char* QORStateCommand::GetResourceClass(int level) { return GetResourceFilename(level); }

int QORStateCommand::IsOtherResourceFile(int) { return 0; }
