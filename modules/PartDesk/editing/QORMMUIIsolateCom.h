#pragma once
// Cuts selected features off from what they depend on. An import keeps its geometry and no longer follows its source;
// others know themselves how to stand alone. An element that does not gives its place to a copy that does, and is
// deleted, after a dialog asked whether parents that only it used go with it.
#include "commands/dialogs/QORStateCommand.h"
#include "features/QORISpecObject.h"

class QORDlgCheckButton;
class QORMMUIIsolateDlg;

class QORMMUIIsolateCom : public QORStateCommand {
 public:
  QORMMUIIsolateCom();
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;
  void BuildGraph() override;
  const char* GetResourceFilename(int level) override;
  const char* GetResourceClass(int level) override;
  int IsOtherResourceFile(int level) override;

 private:
  void SortSelection();
  int SetDeleteOption(void*);
  int DoIsolate(void*);
  int Leave(void*);
  void BreakLinks();
  void IsolateObjects();
  void IsolateGeometry();
  QORISpecObject_var ReplaceByCopy(QORPathElement* path);  // empty when others do not take the copy

  QORDialogState* isolateState = nullptr;
  QORDialogAgent *okAgent = nullptr, *cancelAgent = nullptr, *deleteAgent = nullptr;
  qor::Weak<QORMMUIIsolateDlg> dialog;
  int deletesParents = 0;
  QORBaseUnknown_var lastObject;  // brings the part up to date at the end
  QORListValQORBaseUnknown_var isolatable, geometries, imports;
  bool failed = false;  // all is taken back
};
