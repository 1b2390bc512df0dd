#include "commands/dialogs/engine.h"

#include <algorithm>
#include <unordered_set>

#include "commands/agents/QORAgentSet.h"
#include "commands/agents/QORIndicatePathElement.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORCommandSelector.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/delivery.h"
#include "commands/history/turn.h"
#include "commands/history/update_soon.h"
#include "features/QORISpecObject.h"

namespace qor {
static std::vector<Weak<QORStateCommand>> running;

std::vector<Weak<QORStateCommand>> StateEngine::Running() { return running; }

StateEngine::~StateEngine() {
  std::erase_if(running, [&](const auto& one) { return !one || one.Get() == &command; });
  for (auto* transition : transitions) transition->Release();
  for (auto* state : states) state->Release();
}

// Members of agent sets count as agents of the state.
void StateEngine::AddFlat(const std::vector<QORDialogAgent*>& agents, Agents& all) {
  for (auto* agent : agents) {
    if (std::any_of(all.begin(), all.end(), [&](const auto& one) { return one.Get() == agent; })) continue;
    all.push_back(agent);
    if (auto* set = dynamic_cast<QORAgentSet*>(agent)) AddFlat(set->GetAgents(), all);
  }
}

StateEngine::Agents StateEngine::Listening() const {
  Agents agents;
  if (current) AddFlat(current->GetAgents(), agents);
  return agents;
}

StateEngine::Agents StateEngine::AllAgents() const {
  Agents all;
  for (auto* state : states) AddFlat(state->GetAgents(), all);
  for (const auto& client : clients)
    if (client) AddFlat({client}, all);
  return all;
}

// What an agent did goes with the command that runs it.
bool StateEngine::IsRevocable() const {
  return undoAtEnd || command.IsUndoneByCancel() || (parent && parent->GetEngine().IsRevocable());
}

QORHistory::Transactions StateEngine::ListRevocable() {
  QORHistory::Transactions changes;
  for (const auto& command : Running()) {
    StateEngine* engine = command ? &command->GetEngine() : nullptr;
    if (!engine || !engine->IsRevocable()) continue;
    std::ranges::copy(engine->GetChanges(), std::back_inserter(changes));
    for (const Step& step : engine->done)
      if (step.isForeign) std::erase_if(changes, [&](int one) { return std::ranges::count(step.changes, one) > 0; });
  }
  return changes;
}

std::vector<StateEngine*> StateEngine::RunningAgents() const {
  std::vector<StateEngine*> engines;
  for (const auto& agent : Listening())
    if (auto* inner = dynamic_cast<QORStateCommand*>(agent.Get()); inner && inner->GetEngine().started)
      engines.push_back(&inner->GetEngine());
  return engines;
}

StateEngine* StateEngine::GetRunningAgent() const {
  auto engines = RunningAgents();
  return engines.empty() ? nullptr : engines.front();
}

void StateEngine::Start(QORStateCommand* runBy) {
  if (started) return;
  parent = runBy;
  home = &CurrentCommands();
  if (runBy) runBy->GetEngine().Add(home->GetHistory().Take());
  started = true;
  suspended = false;
  undoAtEnd = false;
  waited = false;
  restarted = false;
  ending.reset();
  running.push_back(&command);
  bool first = !std::exchange(built, true);
  {
    Busy busy(*this);
    if (first) Guarded([&] { command.BuildGraph(); });
    if (!IsOver()) {
      if (first) Feed();
      Guarded([&] { command.Activate(CurrentSelector(), nullptr); });
    }
    if (!IsOver() && initial) Enter(initial);
  }
  Advance();
}

// Ended, or about to: nothing more is begun.
bool StateEngine::IsOver() const { return ending || Turn::Get().IsDestroyed(&command); }

void StateEngine::Suspend() {
  if (!IsRunning()) return;
  Busy busy(*this);
  Guarded([&] { command.Desactivate(CurrentSelector(), nullptr); });
  for (const auto& panel : presented)
    if (panel) panel->Present(0);
  for (auto* inner : RunningAgents()) inner->Suspend();
  suspended = true;
}

void StateEngine::Resume() {
  if (!started || !suspended) return;
  suspended = false;
  {
    Busy busy(*this);
    Guarded([&] { command.Activate(CurrentSelector(), nullptr); });
    for (const auto& panel : presented)
      if (panel) panel->Present(1);
    for (auto* inner : RunningAgents()) inner->Resume();
    ShowPrompt();
  }
  Advance();
}

void StateEngine::End() {
  if (!started) return;
  int type = ending.value_or(QORCommandCancelled);
  ending = type;
  undoAtEnd |= type == QORCommandCancelled && command.IsUndoneByCancel();
  {
    Busy busy(*this);
    type == QORCommandCompleted ? Select(used, false) : Select(aside, true);
    EndAgents();
    QORStateCancelNotification how(type);
    Guarded([&] { command.Cancel(CurrentSelector(), &how); });
  }
  started = false;
  std::erase_if(running, [&](const auto& one) { return !one || one.Get() == &command; });

  QORHistory& history = home->GetHistory();
  Add(history.Take());
  for (const Step& step : done)
    if (step.isForeign) history.Finish(step.changes);
  std::erase_if(done, [](const Step& step) { return step.isForeign; });
  const QORHistory::Transactions changes = GetChanges();
  for (const auto& step : undone) QORHistory::Forget(step.changes);
  beginning.clear();
  unfinished.clear();
  done.clear();
  undone.clear();
  actions.clear();
  if (undoAtEnd) {
    bool isBuilt = history.TakeBack(changes);
    if (!isBuilt && home == &CurrentCommands()) UpdateSoon();  // which tells people why
  } else if (parent) {
    history.GiveBack(changes);
  } else {
    history.Finish(changes);
  }

  for (const auto& agent : AllAgents()) agent->HideFromHSO();
  PresentPanels({});
  current = nullptr;
  ShowPrompt();
  if (parent)
    parent->GetEngine().AgentEnded(&command, type);
  else
    home->Ended(&command);
}

QORHistory::Transactions StateEngine::GetChanges() const {
  QORHistory::Transactions changes = beginning;
  for (const Step& step : done) changes.insert(changes.end(), step.changes.begin(), step.changes.end());
  changes.insert(changes.end(), unfinished.begin(), unfinished.end());
  return changes;
}

// Commands that run as agents of the present state end with it.
void StateEngine::EndAgents() {
  for (auto* inner : RunningAgents()) inner->End();
}

void StateEngine::AgentEnded(QORStateCommand* agent, int type) {
  if (busy || IsOver()) return;  // it was ended from here
  QORStateAgentEndNotification end(type);
  Handling handling(*this, &end);
  Revalue(agent);
}

void StateEngine::Revalue(QORDialogAgent* agent) {
  agent->SetState(QORDialogAgent::Valued);
  modified = agent;
  Advance();
}

// ---- selection made before the start

static QORPathElement_var PathOf(QORBaseUnknown* element) {
  auto* path = dynamic_cast<QORPathElement*>(element->GetImpl());
  return path ? QORPathElement_var(path) : Take(new QORPathElement(element));
}

void StateEngine::Feed() {
  selection.clear();
  used.clear();
  aside.clear();
  if (QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor())
    for (int i = 1; i <= editor->GetCSO()->GetSize(); ++i) selection.push_back(PathOf((*editor->GetCSO())[i]));
  std::vector<QORPathElement_var> left = selection;
  for (const auto& client : clients) {
    if (!client || client->GetValuationState() != QORDialogAgent::Empty) continue;
    if (client->GetBehavior() & QORDialogAgent::ManyValues)
      Offer(client, left);
    else
      for (const auto& path : left)
        if (Offer(client, {path})) break;
    std::erase_if(left, [&](const QORPathElement_var& path) { return IsHeld(path); });
  }
  NoteUsed();
  if (used.empty()) return;
  aside = left;  // who takes one of several works with that one alone
  Select(aside, false);
}

// What people selected before the start was judged without what they picked since.
void StateEngine::JudgeAgain(QORDialogAgent* agent) {
  auto* picks = dynamic_cast<QORPathElementAgent*>(agent);
  const std::vector<QORPathElement_var> held = agent->value.picked;
  if (!picks || std::ranges::all_of(held, [&](const auto& path) { return picks->Suits(path); })) return;
  agent->HideFromHSO();
  agent->InitializeAcquisition();
}

// The first state that holds a client may still give it what no agent took.
void StateEngine::FeedAgain(QORDialogAgent* agent) {
  bool client = std::any_of(clients.begin(), clients.end(), [&](const auto& one) { return one.Get() == agent; });
  if (!client || std::find(fedAgain.begin(), fedAgain.end(), agent) != fedAgain.end()) return;
  fedAgain.push_back(agent);
  if (agent->GetValuationState() != QORDialogAgent::Empty) {
    if (current != initial) JudgeAgain(agent);
    return;
  }
  std::vector<QORPathElement_var> left;
  std::copy_if(selection.begin(), selection.end(), std::back_inserter(left),
               [&](const auto& path) { return !IsHeld(path); });
  if (agent->GetBehavior() & QORDialogAgent::ManyValues)
    Offer(agent, left);
  else
    std::any_of(left.begin(), left.end(), [&](const auto& path) { return Offer(agent, {path}); });
  NoteUsed();
}

bool StateEngine::IsHeld(const QORPathElement* path) const {
  for (const auto& agent : AllAgents())
    for (const auto& value : agent->value.picked)
      if (value.Get() == path) return true;
  return false;
}

// That serves this command once: the next one, or the next round of this one, waits for what people pick then.
void StateEngine::NoteUsed() {
  std::copy_if(selection.begin(), selection.end(), std::back_inserter(used),
               [&](const auto& path) { return IsHeld(path); });
}

void StateEngine::Select(const std::vector<QORPathElement_var>& paths, bool on) {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor || paths.empty()) return;
  QORCSO& selected = *editor->GetCSO();
  std::unordered_set<const QORBaseUnknown*> present;  // what the command itself selected anew is another path
  for (int i = 1; i <= selected.GetSize(); ++i) present.insert(selected[i]->GetImpl());
  for (const auto& path : paths)
    if (on)
      selected.AddElement(path, 0);
    else if (present.contains(path->GetImpl()))
      selected.RemoveElement(path, 0);
  selected.DispatchChange();
}

bool StateEngine::Offer(QORDialogAgent* agent, const std::vector<QORPathElement_var>& paths) {
  if (paths.empty()) return false;
  if (agent->GetBehavior() & QORDialogAgent::ManyValues) {
    QORMultiSel several(paths);
    return Decode(agent, nullptr, &several);
  }
  QORActivate one(paths.front());
  return Decode(agent, nullptr, &one);
}

// ---- input

bool StateEngine::Decode(QORDialogAgent* agent, QORCommand* from, QORNotification* notification) {
  int taken = 0;
  auto* before = std::exchange(agent->notification, notification);
  Guarded([&] { taken = agent->DecodeNotification(from, notification); });
  agent->notification = before;
  if (taken) modified = agent;
  return taken != 0;
}

// Who wants a place takes it wherever it is, so that tells nothing of the object.
bool StateEngine::IsRefused(const QORPathElement_var& picked, const Refusal& refuses) {
  QORActivate click(picked, 0);  // the passage leaves it alone
  Passage passage(&click);
  bool isAwaited = false;
  for (const auto& command : Running()) {
    StateEngine* engine = command ? &command->GetEngine() : nullptr;
    if (!engine || !engine->IsRunning() || engine->home != &CurrentCommands() || engine->IsOver()) continue;
    for (const auto& agent : engine->Listening()) {
      if (!agent || !agent->Accepts(passage, false) || dynamic_cast<QORIndicatePathElement*>(agent.Get())) continue;
      auto* picks = dynamic_cast<QORPathElementAgent*>(agent.Get());
      if (!picks || !refuses(*engine, *picks)) return false;
      isAwaited = true;
    }
  }
  return isAwaited;
}

// Filters are not asked: what they refuse was still meant.
bool StateEngine::IsOfNoUse(const QORPathElement_var& picked) {
  return IsRefused(picked, [&](auto&, auto& agent) { return !agent.IsOfItsKind(picked); });
}

// Filters see the same as when the mouse comes over it.
bool StateEngine::IsUnsuited(const QORPathElement_var& picked) {
  QORPreactivate over(picked);
  return IsRefused(picked, [&](StateEngine& engine, QORPathElementAgent& agent) {
    Busy busy(engine);
    Handling handling(engine, &over);
    auto* before = std::exchange(agent.notification, &over);
    bool refuses = true;
    Guarded([&] { refuses = !agent.Suits(picked); });
    agent.notification = before;
    return refuses;
  });
}

bool StateEngine::Take(const Passage& passage, bool named) {
  if (!IsRunning() || !current || IsOver()) return false;
  Handling handling(*this, passage.notification);
  bool listened = false, taken = false;
  {
    Busy busy(*this);
    if (!named)
      for (auto* inner : RunningAgents())
        if (!passage.Left(&inner->GetCommand())) listened |= inner->Take(passage, false);
    for (const auto& agent : Listening()) {
      if (!agent || !agent->Accepts(passage, named)) continue;
      listened = true;
      taken |= Decode(agent, passage.sender, passage.notification);
    }
  }
  if (taken) Advance();
  return listened;
}

// ---- transitions

bool StateEngine::CanMove() const {
  Agents agents = Listening();
  return agents.empty() || std::any_of(agents.begin(), agents.end(), [](auto& agent) { return agent->IsFresh(); });
}

// Conditions may ask the user: none is tried without need.
QORDialogTransition* StateEngine::FindTransition() {
  for (auto* transition : transitions) {
    if (transition->from != current) continue;
    bool holds = false;
    Guarded([&] { holds = transition->condition.Holds(); });
    if (IsOver()) return nullptr;
    if (holds) return transition;
  }
  return nullptr;
}

void StateEngine::Advance() {
  if (!IsRunning() || IsBusy() || IsOver()) return;
  {
    Busy busy(*this);
    tookGesture |= Turn::Get().IsGesture();
    restarted = false;
    while (current && CanMove()) {
      auto* transition = FindTransition();
      if (!transition || !Fire(transition)) break;
    }
  }
  CompleteStep();
}

void StateEngine::CompleteStep() {
  if (IsRunning() && !IsBusy() && !IsOver() && !Turn::Get().IsGesture()) Remember();
}

// False when the command ends, or when an error left it where it was.
bool StateEngine::Fire(QORDialogTransition* transition) {
  QORDialogState *from = current, *to = transition->to;
  for (const auto& agent : Listening()) agent->fresh = false;
  if (to != from) {
    EndAgents();
    Guarded([&] { from->leave.Do(); });
  }
  QORDialogAction action = transition->action;
  bool done = Guarded([&] { action.Do(); });
  if (IsOver()) return false;
  if (!done) {
    if (to != from) Guarded([&] { from->enter.Do(); });
    return false;
  }
  actions.push_back(action);
  if (to && to == cancel) {
    Stop(QORCommandCancelled);
    return false;
  }
  // One that would begin again without ever waiting for people ends, too.
  if (!to && (!command.GetRepeatMode() || std::exchange(restarted, true))) {
    Stop(QORCommandCompleted);
    return false;
  }
  if (!to) {
    Select(std::exchange(used, {}), false);
    aside.clear();
  }
  Enter(to ? to : initial);
  return true;
}

void StateEngine::Enter(QORDialogState* state) {
  bool same = state == current;
  current = state;
  if (!same) {
    PresentPanels(state->GetPanels());
    Guarded([&] { state->enter.Do(); });
    ShowPrompt();
  }
  for (const auto& agent : Listening()) {
    if (agent) FeedAgain(agent);
    auto* inner = dynamic_cast<QORStateCommand*>(agent.Get());
    if (!same && inner) inner->GetEngine().Start(&command);
  }
}

void StateEngine::ShowPrompt() const {
  auto* frame = QORApplicationFrame::GetFrame();
  if (frame) frame->SetPrompt(current ? current->GetPrompt(&command) : QORUnicodeString());
}

void StateEngine::PresentPanels(const std::vector<QORCommand*>& panels) {
  auto has = [](const auto& all, const QORCommand* panel) {
    return std::any_of(all.begin(), all.end(), [&](QORCommand* one) { return one == panel; });
  };
  auto before = std::exchange(presented, {panels.begin(), panels.end()});
  for (const auto& panel : before)
    if (panel && !has(panels, panel)) panel->Present(0);
  for (auto* panel : panels)
    if (!has(before, panel)) panel->Present(1);
}

// ---- steps inside the command

StateEngine::Moment StateEngine::Present() const {
  Moment now{current, {}};
  for (const auto& agent : AllAgents()) now.agents.push_back({agent, agent->GetKeep()});
  return now;
}

void StateEngine::GoTo(const Moment& moment) {
  current = moment.state;
  for (const auto& [agent, keep] : moment.agents)
    if (agent) agent->SetKeep(keep);
  if (current) PresentPanels(current->GetPanels());
  ShowPrompt();
}

// Mouse moves count for nothing, nor does a way back to the same state that changed no model.
bool StateEngine::HasChanged() {
  return current != base.state || !unfinished.empty() || home->GetHistory().HasChanges();
}

QORHistory::Transactions StateEngine::TakeUnfinished() {
  Add(home->GetHistory().Take());
  return std::exchange(unfinished, {});
}

// What people drag besides, such as the compass, leads the command nowhere: it can be taken back by itself.
void StateEngine::CompleteGesture() {
  bool isForeign = !std::exchange(heardGesture, false);
  bool isBeside = !std::exchange(tookGesture, false) && waited && IsRunning() && !IsBusy() && !IsOver();
  if (!isBeside || !unfinished.empty() || !home->GetHistory().HasChanges()) return CompleteStep();
  AddStep({Present(), Present(), {}, home->GetHistory().Take(), isForeign});
}

void StateEngine::HearGesture() { heardGesture |= Turn::Get().IsGesture(); }

void StateEngine::AddStep(Step step) {
  for (const auto& one : undone) QORHistory::Forget(one.changes);
  undone.clear();
  done.push_back(std::move(step));
  base = Present();
  actions.clear();
}

// The command waits again: what led here since the base is a step, if one of its transitions can be undone. What can
// not goes into the next step, and until that is complete nothing can be taken back.
void StateEngine::Remember() {
  auto canUndo = [](const QORDialogAction& action) { return action.CanUndo(); };
  if (!std::exchange(waited, true)) {
    beginning = TakeUnfinished();
  } else if (HasChanged()) {
    if (std::none_of(actions.begin(), actions.end(), canUndo)) return;
    return AddStep({base, Present(), actions, TakeUnfinished()});
  }
  base = Present();
  actions.clear();
}

bool StateEngine::CanUndo() { return IsRunning() && !IsBusy() && !done.empty() && !HasChanged(); }

bool StateEngine::CanRedo() { return IsRunning() && !IsBusy() && !undone.empty() && !HasChanged(); }

void StateEngine::Undo() {
  Busy busy(*this);
  Step step = std::move(done.back());
  done.pop_back();
  QORHistory::TurnBack(step.changes);
  GoTo(step.before);
  for (auto action = step.actions.rbegin(); action != step.actions.rend(); ++action) Guarded([&] { action->Undo(); });
  undone.push_back(std::move(step));
  base = Present();
}

void StateEngine::Redo() {
  Busy busy(*this);
  Step step = std::move(undone.back());
  undone.pop_back();
  GoTo(step.after);
  QORHistory::TurnForward(step.changes);
  for (const auto& action : step.actions) Guarded([&] { action.Redo(); });
  done.push_back(std::move(step));
  base = Present();
}
}  // namespace qor
