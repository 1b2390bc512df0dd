#include "commands/history/turn.h"

#include <algorithm>

#include "commands/dialogs/QORCommandSelector.h"
#include "commands/dialogs/QORCommandStack.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORApplicationFrame.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/frame/boxes.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/headers/delivery.h"
#include "commands/headers/frame_headers.h"
#include "commands/history/QORCleaner.h"
#include "commands/scenarios/driver.h"
#include "features/documents/links.h"
#include "system/at_load.h"
#include "system/errors.h"
#include "system/traces.h"

void QORCleaner::DeleteOnTransactionEnd(QORBaseUnknown* object) { qor::Turn::Get().DeleteLater(object); }

namespace qor {
QORCommandSelector* CurrentSelector() {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetCommandSelector() : QORCommandSelector::GetDefaultCommandSelectorInstance();
}

QORCommandStack& CurrentCommands() {
  static QORCommandStack ofProgram;
  auto* editor = QORFrmEditor::GetCurrentEditor();
  return editor ? editor->GetCommands() : ofProgram;
}

void TellUser(const QORUnicodeString& text) {
  static QORTrace trace("Commands", "What the frame told the user");
  trace.Put((text.ToUtf8() + "\n").c_str());
  if (auto* frame = QORApplicationFrame::GetFrame()) frame->SetMessage(text, 0);
}

namespace {
struct Untold {
  std::function<QORUnicodeString()> describe;
  const void* subject;
  bool isNews;
};

struct Told {
  QORUnicodeString text;
  const void* subject;
};
}  // namespace

static QORUnicodeString Join(const std::vector<Told>& all) {
  QORUnicodeString text;
  for (const Told& one : all)
    if (text.SearchSubString(one.text) < 0)
      text += (text.IsEmpty() ? "" : text.ToUtf8().ends_with('.') ? " " : ". ") + one.text;
  return text;
}

// Idle work adds to what people may still be reading.
static void TellAll(const std::vector<Untold>& all) {
  static std::vector<Told> last;
  const auto* frame = QORApplicationFrame::GetFrame();
  const bool goesOn = frame && !Turn::Get().ServesUser() && frame->GetMessage() == Join(last);
  std::vector<Told> told = goesOn ? last : std::vector<Told>();
  const QORUnicodeString before = Join(told);
  for (const Untold& one : all) {
    auto known = one.subject ? std::ranges::find(told, one.subject, &Told::subject) : told.end();
    if (known != told.end())
      known->text = one.describe();
    else if (one.isNews)
      told.push_back({one.describe(), one.subject});
  }
  if (Join(told) == before) return;
  last = told;
  TellUser(Join(told));
}

void TellTogether(std::function<QORUnicodeString()> describe, const void* subject, bool isNews) {
  static std::vector<Untold> all;
  if (all.empty()) Turn::Get().AtEnd([] { TellAll(std::exchange(all, {})); });
  all.push_back({std::move(describe), subject, isNews});
}

QOR_AT_LOAD { features::tellUser = TellUser; };

// Errors are thrown once all is in order again. Whatever else comes is a mistake of the program, which left its work
// half done: all that belongs to the step goes. What fails a line of a scenario passes.
static QORError* GuardStep(const std::function<void()>& work) {
  try {
    return Guard(work);
  } catch (const ScriptError&) {
    throw;
  } catch (const std::exception& thrown) {
    CurrentCommands().GetHistory().GiveUp();
    auto* error = new QORInternalError("Internal", "QORFileCommand");
    const QORUnicodeString reason = thrown.what();
    error->SetNLSParameters(1, &reason);
    return error;
  }
}

// What idle work does wrong it does again and again: that is no reason to disturb the user.
bool Guarded(const std::function<void()>& work) {
  QORError* error = GuardStep(work);
  if (!error) return true;
  TellUser(error->GetNLSMessage());
  if (auto* frame = QORApplicationFrame::GetFrame(); frame && Turn::Get().ServesUser())
    frame->ShowError(error->GetNLSMessage());
  Flush(error);
  return false;
}

FormerSelection::FormerSelection() {
  if (auto* editor = QORFrmEditor::GetCurrentEditor())
    for (int i = 1; i <= editor->GetCSO()->GetSize(); ++i) kept.Append((*editor->GetCSO())[i]);
}

void FormerSelection::PutBack() const {
  auto* editor = QORFrmEditor::GetCurrentEditor();
  if (!editor) return;
  QORCSO& now = *editor->GetCSO();
  bool same = now.GetSize() == kept.Size();
  for (int i = 1; same && i <= kept.Size(); ++i) same = kept[i] == now[i];
  if (same) return;
  now.Empty(0);
  for (const auto& element : kept) now.AddElement(element, 0);
  now.DispatchChange();
}

Turn& Turn::Get() {
  static Turn turn;
  return turn;
}

template <class List>
static bool Holds(const List& list, const QORCommand* command) {
  return std::any_of(list.begin(), list.end(), [&](const auto& one) { return one.Get() == command; });
}

// Counts how deep the frame is in something, also when an exception leaves it.
struct Depth {
  explicit Depth(int& depth) : depth(depth) { ++depth; }

  ~Depth() { --depth; }

  int& depth;
};

void Turn::Input(const std::function<void()>& work) {
  Depth input(inputs);
  Follow([&] {
    if (depth == 1) QORHistory::Open();
    work();
  });
}

void Turn::BeginGesture() { gesture = true; }

void Turn::UndoGesture() {
  if (gesture)
    Input([] {
      QORHistory& history = CurrentCommands().GetHistory();
      history.TakeBack(history.Take());
    });
  EndGesture();
}

void Turn::EndGesture() {
  if (!std::exchange(gesture, false)) return;
  Follow([] {
    if (StateEngine* engine = CurrentCommands().GetRunningEngine()) engine->CompleteGesture();
  });
}

void Turn::Follow(const std::function<void()>& work) {
  Depth inside(depth);

  bool outermost = depth == 1 && !BlockingBox::IsOpen();
  if (outermost) ++number;
  Guarded(work);
  if (!outermost) return;  // what follows is being seen to already
  Finish();
  QORHistory::Rest();
}

void Turn::Finish() {
  do {
    for (bool more = true; more;) {
      more = Delivery::DeliverQueued();
      more |= EndFinished();
      more |= StartDue();
      more |= DeleteAsked();
      more |= TellFollowers();
      if (auto* editor = QORFrmEditor::GetCurrentEditor()) more |= editor->LeaveDeadObject();
    }
    QORXSO::RemoveDeadFromAll();
    QORHistory& history = CurrentCommands().GetHistory();
    gesture ? (void)history.HasChanges() : history.Close();
  } while (RestartOrResume());
  for (auto* object : std::exchange(leftovers, {})) object->Release();
  for (const auto& work : std::exchange(last, {})) Guarded(work);
  CheckHistoryHeaders();
}

// Never inside the call that ended them: the callback that did it may still run.
bool Turn::EndFinished() {
  std::unique_ptr<KeepSelection> keep;  // who is about to start was built on it
  auto takesOver = [](const Due& one) { return one.command && one.command->GetMode() != QORCommandBeside; };
  if (std::any_of(due.begin(), due.end(), takesOver)) keep = std::make_unique<KeepSelection>();
  bool any = false;
  auto running = StateEngine::Running();
  for (auto one = running.rbegin(); one != running.rend(); ++one) {  // an agent before the command that runs it
    if (!*one) continue;
    StateEngine& engine = (*one)->GetEngine();
    if (!engine.IsStarted() || !(engine.IsFinished() || IsDestroyed(*one))) continue;
    engine.End();
    any = true;
  }
  for (const auto& command : std::exchange(stopped, {}))
    if (command && !IsDestroyed(command)) {
      CurrentCommands().Cancel(command);
      any = true;
    }
  CurrentCommands().DropEnded();
  return any;
}

static bool IsExclusiveState(const QORCommand* command) {
  return command->GetMode() == QORCommandExclusive && dynamic_cast<const QORStateCommand*>(command);
}

// What they changed by their construction can be undone all the same.
void Turn::DropDestroyed() {
  std::erase_if(due, [&](const Due& one) {
    if (one.command && !IsDestroyed(one.command)) return false;
    CurrentCommands().GetHistory().GiveBack(one.changes);
    return true;
  });
}

// The oldest first. Of state commands that exclude each other the last one counts: older ones are agents that it takes
// into its graph, or are not needed.
bool Turn::StartDue() {
  bool any = false;
  for (;;) {
    DropDestroyed();
    if (due.empty()) return any;
    auto next = due.begin();
    std::vector<Weak<QORCommand>> older;
    if (IsExclusiveState(next->command))
      for (auto one = due.begin(); one != due.end(); ++one)
        if (IsExclusiveState(one->command)) {
          if (one != next) older.push_back(next->command);
          next = one;
        }
    Due starting = *next;
    due.erase(next);
    QORHistory::KeepOpen();
    CurrentCommands().Start(starting.command, starting.changes);
    for (const auto& command : older)
      if (command && std::any_of(due.begin(), due.end(), [&](const Due& one) { return one.command.Get() == command; }))
        Destroy(command);
    any = true;
  }
}

bool Turn::DeleteAsked() {
  auto depthOf = [](const QORCommand* command) {
    int depth = 0;
    while ((command = command->GetFather())) ++depth;
    return depth;
  };
  bool any = false;
  for (;;) {
    std::erase_if(doomed, [](const auto& command) { return !command; });
    if (doomed.empty()) return any;
    auto deepest = std::max_element(doomed.begin(), doomed.end(),
                                    [&](const auto& a, const auto& b) { return depthOf(a) < depthOf(b); });
    QORCommand* command = *deepest;
    doomed.erase(deepest);
    command->SetFather(nullptr);
    command->Release();
    any = true;
  }
}

bool Turn::TellFollowers() {
  std::vector<Follower> due;
  for (auto& one : followers)
    if (!one.command) due.push_back(one);
  std::erase_if(followers, [](const Follower& one) { return !one.command; });
  for (const Follower& one : due) Guarded(one.work);
  return !due.empty();
}

bool Turn::RestartOrResume() {
  for (auto* header : std::exchange(restarts, {})) header->StartCommand();
  return !due.empty() || CurrentCommands().Resume();
}

QORCommand* Turn::Build(const std::function<QORCommand*()>& make) {
  QORHistory& history = CurrentCommands().GetHistory();
  auto isBusy = [](const auto& command) { return command && command->GetEngine().IsBusy(); };
  // What a command starts while it is at work is part of that work.
  if (std::ranges::none_of(StateEngine::Running(), isBusy)) history.StandBeside();
  auto before = history.Take();
  size_t waiting = due.size();
  QORCommand* made = nullptr;
  Guarded([&] { made = make(); });
  auto changes = history.Take();
  history.GiveBack(before);
  if (due.size() > waiting)
    due.back().changes = changes;
  else
    history.GiveBack(changes);  // all its work was in its construction
  return made;
}

void Turn::Built(QORCommand* command) { due.push_back({command, {}}); }

void Turn::Requested(QORCommand* command) {
  if (std::none_of(due.begin(), due.end(), [&](const Due& one) { return one.command.Get() == command; }))
    due.push_back({command, {}});
}

void Turn::Take(QORCommand* command) {
  std::erase_if(due, [&](const Due& one) { return one.command.Get() == command; });
}

void Turn::Stop(QORCommand* command) {
  if (auto* state = dynamic_cast<QORStateCommand*>(command)) state->GetEngine().Stop(QORCommandCancelled);
  stopped.push_back(command);
}

bool Turn::IsStopped(const QORCommand* command) const { return Holds(stopped, command); }

void Turn::Destroy(QORCommand* command) {
  if (!IsDestroyed(command)) doomed.push_back(command);
}

bool Turn::IsDestroyed(const QORCommand* command) const { return Holds(doomed, command); }

void Turn::Restart(QORCommandHeader* header) { restarts.push_back(header); }

void Turn::WhenGone(QORCommand* command, std::function<void()> work) {
  followers.push_back({command, std::move(work)});
}

void Turn::DeleteLater(QORBaseUnknown* object) {
  if (object) leftovers.push_back(object);
}

void Turn::AtEnd(std::function<void()> work) { last.push_back(std::move(work)); }
}  // namespace qor
