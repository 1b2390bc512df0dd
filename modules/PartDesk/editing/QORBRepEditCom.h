#pragma once
// Lets the user pick another face, edge or vertex for one that features use: the feature that stands for the element is
// led to the new one. Where those that use it can take another feature, such as a plane, that can be picked too.
// Meanwhile the part shows what was there when the element was used.
#include <optional>

#include "PartDesk/services/CurrentForNow.h"
#include "PartDesk/updates/QORMMUIForHL.h"
#include "commands/agents/QORPathElementAgent.h"
#include "commands/dialogs/QORStateCommand.h"
#include "features/QORISpecObject.h"

class QORBRepEditDlg;

class QORBRepEditCom : public QORStateCommand {
 public:
  QORBRepEditCom(const QORBaseUnknown_var& element, QORPathElement* path);
  ~QORBRepEditCom() override;
  int Activate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;

  int IsUndoneByCancel() const override { return 1; }

  void BuildGraph() override;
  virtual bool CheckCandidate(QORDialogAgent*, void*);
  const char* GetResourceFilename(int level) override;
  const char* GetResourceClass(int level) override;
  int IsOtherResourceFile(int level) override;

 private:
  enum RerouteMode { Replaces = 1, Reroutes = 2, HasError = 4 };  // combined

  int ComputeRerouteMode() const;
  bool IsInSamePart(const QORPathElement* candidate) const;
  void ShowPlace();

  QORBaseUnknown_var FindReplacement() const;  // the part may have changed since it was picked

  bool HasReplacement(void*) { return !!FindReplacement(); }

  int SelectReplacement(void*);
  int ApplyReroute(void*);
  bool Reroute();

  QORDialogAgent *ok = nullptr, *cancel = nullptr;
  QORPathElementAgent* selection = nullptr;
  qor::Weak<QORBRepEditDlg> dialog;
  QORBaseUnknown_var element;
  QORPathElement_var elementPath, pickedPath;
  QORMMUIForHL editedHighlight, pickedHighlight;
  QORMuiDisplayer displayer{QORMuiDisplayer::Body};
  const int mode;
  std::optional<CurrentForNow> place;  // of the element, which people see meanwhile
  bool active = false;
};
