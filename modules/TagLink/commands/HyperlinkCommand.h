#pragma once
// What the commands for hyperlinks share: the user picks an object, or a hyperlink, which then stands for its object. A
// hyperlink whose object was deleted can only be removed, and a box asks for that.
#include <memory>

#include "TagCore/NoUndo.h"
#include "TagLink/commands/QORURLInteractor.h"
#include "TagLink/interfaces/QORIURLLinkable.h"
#include "TagLink/interfaces/QORIVMKURLPersistent.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"
#include "panels/QORDlgNotify.h"

// Keeps the path of the object, and the one that was picked, which may go on to a face and knows the place.
class HyperlinkAgent : public QORPathElementAgent {
 public:
  using QORPathElementAgent::QORPathElementAgent;

  QORPathElement* GetPicked() const { return value.picked.empty() ? nullptr : value.picked[0]; }
};

class HyperlinkCommand : public QORStateCommand {
 public:
  explicit HyperlinkCommand(const char* name);
  ~HyperlinkCommand() override;
  int Cancel(QORCommand* from, QORNotification* notification) override;
  const char* GetResourceFilename(int level) override;

 protected:
  virtual QORIURLLinkable_var GetGiven() const;  // the object to work on, or a hyperlink; empty when there is none
  static QORIURLLinkable_var ObjectOf(const QORIURLLinkable_var& given);  // that a hyperlink stands for

  HyperlinkAgent* MakeElementAgent();
  static QORDialogAgent* Await(const char* name, const QORURLInteractor& input = {});
  // The way from the pick to the first state of the command, or over the warning to the end.
  void AddWarning(QORDialogState* from, QORDialogState* to, const QORDialogCondition& given,
                  const QORDialogAction& action);

  int IsValideURL(void*);
  int WarnUrlKO(void*);
  int TheWarningEnd(void*);

  HyperlinkAgent* element = nullptr;
  const QORIVMKURLPersistent_var document;  // empty when it cannot hold hyperlinks

 private:
  const char* name;
  QORDialogAgent *yes = nullptr, *no = nullptr;
  qor::Weak<QORDlgNotify> warning;
  std::unique_ptr<markers::NoUndo> noUndo = std::make_unique<markers::NoUndo>();
};
