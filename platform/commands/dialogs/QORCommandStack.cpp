#include "commands/dialogs/QORCommandStack.h"

#include <algorithm>

#include "commands/dialogs/QORCommandSelector.h"
#include "commands/dialogs/engine.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"

static qor::StateEngine* EngineOf(QORCommand* command) {
  auto* state = dynamic_cast<QORStateCommand*>(command);
  return state ? &state->GetEngine() : nullptr;
}

const QORCommandStack::Entry& QORCommandStack::GetRunningEntry() const {
  for (auto entry = commands.rbegin(); entry != commands.rend(); ++entry)
    if (entry->command) return *entry;
  return resident;
}

QORCommand* QORCommandStack::GetRunning() const { return GetRunningEntry().command; }

QORCommandHeader* QORCommandStack::GetRunningHeader() const { return GetRunningEntry().header; }

qor::StateEngine* QORCommandStack::GetRunningEngine() const {
  qor::StateEngine* engine = EngineOf(GetRunning());
  while (qor::StateEngine* inner = engine ? engine->GetRunningAgent() : nullptr) engine = inner;
  return engine;
}

bool QORCommandStack::IsStateCommandAtWork() const {
  qor::StateEngine* engine = GetRunningEngine();
  return engine && engine->IsRunning();
}

bool QORCommandStack::HasStartedNow() const { return GetRunningEntry().turn == qor::Turn::Get().Number(); }

bool QORCommandStack::HasStateCommands() const {
  return std::any_of(commands.begin(), commands.end(), [](const Entry& entry) {
    auto* engine = EngineOf(entry.command);
    return engine && engine->IsStarted();
  });
}

QORHistory::Transactions QORCommandStack::GetUnfinished() const {
  QORHistory::Transactions changes;
  for (const auto& command : qor::StateEngine::Running()) {
    if (!command || command->GetEngine().GetHome() != this) continue;
    const QORHistory::Transactions own = command->GetEngine().GetChanges();
    changes.insert(changes.end(), own.begin(), own.end());
  }
  return changes;
}

QORCommandStack::Entry* QORCommandStack::Find(const QORCommand* command) {
  auto found = std::find_if(commands.begin(), commands.end(), [&](Entry& e) { return e.command.Get() == command; });
  return found == commands.end() ? nullptr : &*found;
}

void QORCommandStack::Start(QORCommand* command, const QORHistory::Transactions& built) {
  if (!command->GetFather()) command->SetFather(qor::CurrentSelector());
  if (command->GetMode() == QORCommandBeside) {
    history.GiveBack(built);
    return Launch(command);
  }
  if (auto* engine = EngineOf(command); Find(command) || (engine && engine->IsStarted())) return;  // also as an agent

  QORCommandHeader* header = QORCommandHeader::FindHeaderOf(command);
  {
    qor::KeepSelection keep;  // the newcomer was built on it
    if (command->GetMode() == QORCommandExclusive) {
      CancelAll();
    } else if (!commands.empty()) {
      QORCommand* running = GetRunning();
      if (running->GetMode() == QORCommandShared)
        Cancel(running);
      else
        Suspend(commands.back());
    }
  }
  history.GiveBack(built);
  if (header && resident.command && header == resident.header) {  // back to the default command
    command->RequestDelayedDestruction();
    return;
  }
  if (resident.command) Suspend(resident);
  commands.push_back({command, header, qor::Turn::Get().Number()});
  Launch(command);
}

void QORCommandStack::Launch(QORCommand* command) {
  if (auto* engine = EngineOf(command))
    engine->Start();
  else
    qor::Guarded([&] { command->Activate(qor::CurrentSelector(), nullptr); });
}

void QORCommandStack::Suspend(Entry& entry) {
  if (std::exchange(entry.suspended, true) || !entry.command) return;
  if (auto* engine = EngineOf(entry.command))
    engine->Suspend();
  else
    qor::Guarded([&] { entry.command->Desactivate(qor::CurrentSelector(), nullptr); });
}

void QORCommandStack::Hold(QORCommand* command) {
  if (Entry* entry = Find(command)) Suspend(*entry);
}

void QORCommandStack::Wake(Entry& entry) {
  entry.suspended = false;
  if (auto* engine = EngineOf(entry.command))
    engine->Resume();
  else
    qor::Guarded([&] { entry.command->Activate(qor::CurrentSelector(), nullptr); });
}

void QORCommandStack::Cancel(QORCommand* command) {
  bool outer = std::exchange(interrupting, true);
  if (auto* engine = EngineOf(command)) {
    engine->Stop(QORCommandCancelled);
    engine->End();
  } else {
    qor::Guarded([&] { command->Cancel(qor::CurrentSelector(), nullptr); });
    Ended(command);
  }
  interrupting = outer;
}

void QORCommandStack::CancelAll() {
  while (!commands.empty()) {
    if (QORCommand* command = commands.back().command) Cancel(command);
    if (!commands.empty() && !commands.back().command) commands.pop_back();
  }
}

bool QORCommandStack::Escape(QORCommand* command) {
  if (!command || !Find(command)) return false;
  Cancel(command);
  return true;
}

void QORCommandStack::Ended(QORCommand* command) {
  if (Entry* entry = Find(command)) {
    // A command that ended in the very turn that started it would start again for ever.
    bool again = entry->header && entry->header->GetRepeatability() && !interrupting &&
                 !qor::Turn::Get().IsStopped(command) && entry->turn != qor::Turn::Get().Number();
    if (again) qor::Turn::Get().Restart(entry->header);
    commands.erase(commands.begin() + (entry - commands.data()));
  }
  command->RequestDelayedDestruction();
}

void QORCommandStack::DropEnded() {
  std::erase_if(commands, [](const Entry& entry) { return !entry.command; });
  auto all = commands;
  for (const Entry& entry : all)
    if (!EngineOf(entry.command) && qor::Turn::Get().IsDestroyed(entry.command)) Ended(entry.command);
}

bool QORCommandStack::Resume() {
  if (!commands.empty()) {
    if (!commands.back().suspended) return false;
    Wake(commands.back());
    return true;
  }
  if (resident.command && resident.header && resident.header->GetIdentifier() == defaultHeader) {
    if (!resident.suspended) return false;
    Wake(resident);
    return true;
  }
  return StartDefault();
}

void QORCommandStack::EndDefault() {
  if (QORCommand* old = std::exchange(resident, Entry{}).command) old->RequestDelayedDestruction();
}

bool QORCommandStack::StartDefault() {
  QORCommandHeader* header = QORCommandHeader::GetHeaderFromList(defaultHeader);
  if (!header || !header->IsAvailable()) return false;
  EndDefault();
  QORCommand* command = header->StartCommand();
  if (!command) return false;
  qor::Turn::Get().Take(command);
  if (!command->GetFather()) command->SetFather(qor::CurrentSelector());
  resident = {command, header, qor::Turn::Get().Number()};
  Launch(command);
  return true;
}
