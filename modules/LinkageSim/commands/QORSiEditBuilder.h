#pragma once
// Edits one object of a mechanism in a panel. Nothing changes before OK.
#include "LinkageSim/panels/QORSiEditPanels.h"
#include "commands/dialogs/QORDialogState.h"
#include "commands/dialogs/QORStateCommand.h"

class QORSiEditBuilder : public QORStateCommand {
  QOR_CLASS(QORSiEditBuilder, QORStateCommand)
  static constexpr bool CreatedByName = false;

  void BuildGraph() override;
  int Activate(QORCommand* from, QORNotification*) override;
  int Desactivate(QORCommand* from, QORNotification*) override;
  int Cancel(QORCommand* from, QORNotification*) override;
  const char* GetResourceFilename(int level) override;

 protected:
  QORSiEditBuilder(const QORBaseUnknown_var& object, int mode);

  virtual QORSiEditPanel* MakePanel() = 0;
  virtual unsigned char evt_Ok(void*);  // gives the object its new name, unless that is empty

  virtual unsigned char evt_CancelOrClose(void*) { return 1; }

  virtual QORDialogState* BuildEnd() { return nullptr; }  // what follows OK; nothing: the end

  virtual const char* GetFirstState() const { return "Fix Part : select a mechanism first"; }

  void Clean();  // the panel goes

  const QORBaseUnknown_var object;
  qor::Weak<QORSiEditPanel> panel;
};
