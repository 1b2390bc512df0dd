#pragma once
// What the commands have in common that fix or join components: they ask for a mechanism first, then for what a derived
// command needs, change the mechanism, and tell people when the change has a consequence that they may not expect.
#include "LinkageSim/checks/QORSiMechanismAnalyzer.h"
#include "LinkageSim/panels/QORSiCurrentMechFrame.h"
#include "commands/dialogs/QORDialogState.h"
#include "commands/dialogs/QORStateCommand.h"
#include "panels/QORDlgDialog.h"

class QORSiCreationBuilder : public QORStateCommand {
  QOR_CLASS(QORSiCreationBuilder, QORStateCommand)
  static constexpr bool CreatedByName = false;

  void BuildGraph() override;
  int Activate(QORCommand* from, QORNotification*) override;
  int Desactivate(QORCommand* from, QORNotification*) override;
  int Cancel(QORCommand* from, QORNotification*) override;

  int IsUndoneByCancel() const override { return !!panel; }  // which goes as soon as the work is done

  virtual unsigned char Create(void*) = 0;

 protected:
  // The header that starts the command, the catalog of its texts, and the message of the state after the work.
  QORSiCreationBuilder(const QORString& header, const char* catalog, const char* created);

  virtual QORDlgDialog* MakePanel() = 0;
  virtual QORSiCurrentMechFrame* GetMechanismFrame() = 0;
  // The states between the choice of the mechanism and the end of the work; answers the first.
  virtual QORDialogState* BuildSteps(QORDialogState* created) = 0;
  virtual unsigned char PanelToDisplay(void*) = 0;

  virtual void MechSelectNotif(QORCommand*, QORNotification*, void*);
  virtual unsigned char UpdateMechanismList(void*);

  QORDialogState* AddWaitingState(const char* message, QORDialogAgent* agent);  // people can leave the command in it

  template <class Panel>
  Panel* GetPanel() const {
    return static_cast<Panel*>(panel.Get());
  }

  QORSiMechanismAnalyzer* analyzer = nullptr;

 private:
  unsigned char ChooseMechanismAgain(void*);
  unsigned char TakeShownMechanism(void*);
  unsigned char WarningMechGen7();
  void DestroyWarningMechGen7Panel(QORCommand*, QORNotification*, void*);
  unsigned char DisplayWarningPanel(void*);
  void evt_OkOrCancelWngPanel(const char*, void*, QORNotification*, void*, long);
  unsigned char cb_Cancel(void*);
  void GiveUp();
  void ReleasePanel();
  QORUnicodeString Text(const char* message, const char* defaultText = "") const;

  const QORString header;
  const char *const catalog, *const createdMessage;
  QORPathElement worked;  // where people were when they began
  qor::Weak<QORDlgDialog> panel;
  qor::Weak<QORDlgNotify> refusal;
  QORDialogAgent *cancelled = nullptr, *closed = nullptr;
  long subscription = 0;
};
