#pragma once
// Base of the commands that edit one constraint in a panel. The frames of the panel change the constraint at once: OK
// only ends the command, Cancel and closing take back all that was done since it started. There is one such command at
// a time.
#include <optional>

#include "commands/dialogs/QORStateCommand.h"
#include "commands/selection/Collecting.h"
#include "features/paths/QORPathElement.h"
#include "panels/QORDlgDialog.h"

class QORCSO;
class QORFrmEditor;

class QORComEditGenericConstraint : public QORStateCommand {
 public:
  // The interface is the one by which the edited object is found in selected paths.
  QORComEditGenericConstraint(const QORString& name, QORCommandMode mode, const QORBaseUnknown_var& edited,
                              const GUID& interfaceId);
  ~QORComEditGenericConstraint() override;

  int Activate(QORCommand*, QORNotification*) override;
  int Desactivate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;

  const char* GetResourceFilename(int level) override;
  const char* GetResourceClass(int level) override;
  int IsOtherResourceFile(int level) override;

  virtual int IsEditable(void*) { return 1; }

  virtual int Initialize() = 0;
  virtual int ConfigureBehavior() = 0;
  virtual int WhenEnterEditState(void*);
  virtual int WhenLeaveEditState(void*);
  virtual int WhenNotEditable(void*);
  virtual int ExitOnOk(void*);

  virtual int ExitOnCancel(void*) { return 1; }

  virtual int SetPanel(void*) = 0;

  virtual int UpdateGeometry() { return 1; }

  virtual int Clean() = 0;

  // What the user works in when he starts an edition: another one that is on in this window, he gives up.
  static QORPathElement GetWorkedPath();

 protected:
  bool IsValidated() const { return validated; }  // else the end takes back all changes

  QORDialogAgent* NewAgent(const char* suffix);
  QORPathElement* SearchInCSO(const QORBaseUnknown_var& object, QORCSO* selection);  // borrowed; null: not selected
  void RemoveCstFromCSO();

  QORDialogAgent *okAgent = nullptr, *cancelAgent = nullptr;
  qor::Weak<QORDlgDialog> panel;  // the main window may take it along
  QORBaseUnknown_var edited;
  QORPathElement workedBefore;

 private:
  const QORFrmEditor* editor;
  GUID interfaceId;
  bool deactivated = false, validated = false;
  std::optional<qor::Collecting> selected;  // the constraint, as long as it is edited
};
