#pragma once
// Base of extensions that edit an object by a command.
#include "commands/dialogs/QORCommand.h"
#include "commands/workshops/QORIEdit.h"

class QORExtIEdit : public qor::Answers<qor::Object, QORIEdit> {
  QOR_CLASS(QORExtIEdit, QORBaseUnknown)

  QORCommand* Activate(QORPathElement*) override { return nullptr; }

  int Deactivate() override { return 0; }

  QORCommand* GetInPanelEditor(QORCommand*) override { return nullptr; }

  QORCommand* GetPanelItem() override { return nullptr; }

  int IsActive() override { return command.Get() != nullptr; }

  // When the command has ended, the object is no longer the active one: its editor works in what is UI-active again.
  void DeactivateOnEnd(QORCommand*);

 private:
  qor::Weak<QORCommand> command;
};
