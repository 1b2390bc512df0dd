#include "commands/agents/selection_request.h"

#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/headers/QORCommandHeader.h"
#include "commands/history/turn.h"

namespace qor {
namespace {
class SelectionRequest : public QORStateCommand {
 public:
  SelectionRequest(const char* header, const QORUnicodeString& prompt, const char* interfaceName, int count)
      : QORStateCommand("SelectionRequest"), header(header), prompt(prompt), wanted(interfaceName), count(count) {}

  void BuildGraph() override {
    QORDialogState* pick = GetInitialState(prompt.ToUtf8().c_str());
    for (int i = 1; i <= count; ++i) {
      auto* agent = picks.emplace_back(new QORPathElementAgent("Missing", wanted, LeftPick | ShowValue));
      pick->AddDialogAgent(agent);
      QORDialogState* next = i < count ? AddDialogState(prompt.ToUtf8().c_str()) : nullptr;
      AddTransition(pick, next, IsOutputSetCondition(agent),
                    next ? QORDialogAction() : Action(&SelectionRequest::StartAgain));
      pick = next;
    }
  }

 private:
  int StartAgain(void*) {
    QORCSO& selection = *QORFrmEditor::GetCurrentEditor()->GetCSO();
    selection.Empty(0);
    for (QORPathElementAgent* pick : picks) selection.AddElement(pick->GetValue(), 0);
    selection.DispatchChange();
    if (auto* again = QORCommandHeader::GetHeaderFromList(header)) Turn::Get().Restart(again);
    return 1;
  }

  const QORString header;
  const QORUnicodeString prompt;
  const char* const wanted;
  const int count;
  std::vector<QORPathElementAgent*> picks;
};
}  // namespace

void RequestSelection(const char* header, const QORUnicodeString& prompt, const char* interfaceName, int count) {
  if (QORFrmEditor::GetCurrentEditor()) new SelectionRequest(header, prompt, interfaceName, count);
}
}  // namespace qor
