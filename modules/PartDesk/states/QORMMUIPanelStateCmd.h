#pragma once
// A command driven by a panel. OK leads through "UpdateState" to the end; with an update check, a feature that then
// carries an update error leads back to the panel instead, at the page where OK was pressed. Apply stays in the panel.
#include "PartDesk/states/QORMMUIStateCommand.h"

class QORDlgDialog;

class QORMMUIPanelStateCmd : public QORMMUIStateCommand {
 public:
  QORMMUIPanelStateCmd(const QORString& name, unsigned long long behavior, QORCommandMode mode, int updateCheck);

  int Cancel(QORCommand* from, QORNotification* notification) override;

  // Answer 1, which lets the way go on. Derived commands do their work before or after the base's.
  virtual unsigned char OkAction(void* data);

  virtual unsigned char ApplyAction(void*) { return 1; }

  virtual unsigned char CancelAction(void*) { return 1; }

  virtual unsigned char UpdateOKAction(void* data);
  virtual unsigned char UpdateKOAction(void* data);

  virtual unsigned char EnterFirstStateAction(void*) { return 1; }

  virtual unsigned char UpdateOK(void* panelState);  // 0: back to that state

  virtual QORDlgDialog* GetPanel() = 0;

  virtual int GetMode() { return updateCheck; }

  // For BuildGraph: the first page of the panel, and each further one.
  QORDialogState* GetInitialPanelState(const QORString& name);
  QORDialogState* AddPanelState(const QORString& name);

  QORDialogState* GetUpdateState() const { return updateState; }

  QORDialogState* GetOKState() const { return okState; }  // where OK was pressed, while that is checked

 private:
  QORDialogState* FillState(QORDialogState* state);

  int updateCheck;
  QORDialogState *updateState, *okState = nullptr;
};
