#include "commands/headers/IdleQuestion.h"

#include "commands/dialogs/engine.h"
#include "commands/frame/QORApplication.h"
#include "commands/frame/QORFrmEditor.h"
#include "features/records/Session.h"
#include "features/update/Update.h"

namespace qor {
IdleQuestion::IdleQuestion(std::function<void()> ask) : ask(std::move(ask)) {
  auto* application = QORApplication::MainApplication();
  if (!application) return;
  key = std::make_unique<QORCommand>(nullptr, "IdleQuestion");
  application->Subscribe(QORInteractiveApplication::NoInputWaits, key.get(), [this] { AskIfNew(); });
}

IdleQuestion::~IdleQuestion() {
  auto* application = QORApplication::MainApplication();
  if (application && key) application->Unsubscribe(QORInteractiveApplication::NoInputWaits, key.get());
}

void IdleQuestion::AskIfNew() {
  QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
  const QORBaseUnknown* now = editor ? editor->GetActivePath().GetLeafElement() : nullptr;
  std::uint64_t latest = features::Session::Get().changes;
  const bool isSettledNow = StateEngine::ListRevocable().empty();
  if (changes == latest && active == now && isSettled == isSettledNow) return;
  features::CompareInputs();
  changes = latest;
  active = now;
  isSettled = isSettledNow;
  ask();
}
}  // namespace qor
