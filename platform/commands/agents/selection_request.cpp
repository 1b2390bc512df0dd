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
  SelectionRequest(const char* header, const QORUnicodeString& prompt, const char* interfaceName, int count,
                   Suiting suits)
      : QORStateCommand("SelectionRequest"),
        header(header),
        prompt(prompt),
        wanted(interfaceName),
        count(count),
        suits(std::move(suits)) {}

  // A frame gives all that lies in it, as when it is drawn before the start; but not where each pick is another input.
  // Of several inputs some may be selected already.
  void BuildGraph() override {
    QORDialogState* pick = GetInitialState(prompt.ToUtf8().c_str());
    const unsigned long long values = count == 1 ? ManyValues : 0;
    for (int i = 1; i <= count; ++i) {
      auto* agent = picks.emplace_back(new QORPathElementAgent("Missing", wanted, LeftPick | ShowValue | values));
      if (suits) agent->SetFilter(this, &SelectionRequest::IsSuiting);
      if (count > 1) AddCSOClient(agent);
      pick->AddDialogAgent(agent);
      QORDialogState* next = i < count ? AddDialogState(prompt.ToUtf8().c_str()) : nullptr;
      AddTransition(pick, next, IsOutputSetCondition(agent),
                    next ? QORDialogAction() : Action(&SelectionRequest::StartAgain));
      pick = next;
    }
  }

 private:
  bool IsSuiting(QORDialogAgent* agent, void*) {
    const bool isClicked = dynamic_cast<QORActivate*>(agent->GetNotification());
    return suits(*static_cast<QORPathElementAgent*>(agent)->GetValue(), isClicked);
  }

  // What was picked serves this one start: the next one asks again.
  int StartAgain(void*) {
    std::vector<QORPathElement_var> picked;
    for (QORPathElementAgent* pick : picks) {
      const QORSO& values = *pick->GetListOfValues();
      for (int i = 1; i <= values.GetSize(); ++i) picked.emplace_back(values[i]);
    }
    Turn::Get().WhenGone(this, [picked, name = header, prompt = prompt, wanted = wanted, count = count, suits = suits] {
      QORCommandHeader* again = QORCommandHeader::GetHeaderFromList(name);
      QORFrmEditor* editor = QORFrmEditor::GetCurrentEditor();
      if (again && editor && !StartWith(picked, *again, *editor->GetCSO()))
        RequestSelection(name, prompt, wanted, count, suits);  // the command has no use for that
    });
    return 1;
  }

  static bool StartWith(const std::vector<QORPathElement_var>& picked, QORCommandHeader& again, QORCSO& selection) {
    KeepSelection before;
    selection.Empty(0);
    for (const QORPathElement_var& path : picked) selection.AddElement(path, 0);
    selection.DispatchChange();
    return again.StartCommand();
  }

  const QORString header;
  const QORUnicodeString prompt;
  const char* const wanted;
  const int count;
  const Suiting suits;
  std::vector<QORPathElementAgent*> picks;
};
}  // namespace

void RequestSelection(const char* header, const QORUnicodeString& prompt, const char* interfaceName, int count,
                      Suiting suits) {
  if (QORFrmEditor::GetCurrentEditor()) new SelectionRequest(header, prompt, interfaceName, count, std::move(suits));
}
}  // namespace qor
