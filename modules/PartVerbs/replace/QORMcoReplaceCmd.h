#pragma once
// Gives the features that use the selected ones, or elements that those let others see, something else to use. Nothing
// is deleted unless the user asks for it.
#include "PartVerbs/replace/QORMcoCCPCmd.h"

class QORMcoReplaceDlg;

// What a header can pass on.
class QORMcoReplaceArgument {
 public:
  unsigned flags = 0;         // of QORMcoReplaceFrame
  const GUID* iid = nullptr;  // an interface derived from QORIReplaceInverse, through which elements tell who uses them
};

class QORMcoReplaceCmd : public QORMcoCCPCmd {
 public:
  explicit QORMcoReplaceCmd(const unsigned* flags);
  ~QORMcoReplaceCmd() override;

  int Activate(QORCommand* from, QORNotification*) override;
  int Cancel(QORCommand* from, QORNotification*) override;
  void BuildGraph() override;
  QORMcoCCPDlg* GetDialog() override;
  const char* GetResourceFilename(int level) override;
  const char* GetResourceClass(int level) override;
  int IsOtherResourceFile(int level) override;

 protected:
  QORMcoReplaceCmd(unsigned flags, const GUID* interfaceId);

 private:
  bool StartAction(void*);
  bool CheckDeleteAction(void*);
  bool HasChoice(void*);
  bool AskForChoice(void*);
  bool ValidateAction(void*);

  bool DoNothing(void*) { return true; }

  void ReadReplaceCSO();
  bool IsUsed(const QORBaseUnknown_var& element) const;
  void AddElement(const QORBaseUnknown_var& element, const QORPathElement_var& path);
  void ApplyAndUpdate();
  bool DeleteReplaced();

  qor::Weak<QORMcoReplaceDlg> dialog;
  QORDialogAgent *okAgent = nullptr, *cancelAgent = nullptr, *deleteAgent = nullptr;
  int deleteReplaced = 0;
};

class QORMcoReplaceCommand : public QORMcoReplaceCmd {
 public:
  explicit QORMcoReplaceCommand(const QORMcoReplaceArgument* argument)
      : QORMcoReplaceCmd(argument ? argument->flags : 0, argument ? argument->iid : nullptr) {}
};
