#pragma once
// Edits an object after a double click.
#include "system/component.h"

class QORCommand;
class QORPathElement;

class QORIEdit : public QORBaseUnknown {
  QOR_INTERFACE(QORIEdit, QORBaseUnknown, "06de9b4f-f593-5f86-93d5-8a5ee9268e98", "ApplicationFrame")
  virtual QORCommand* Activate(QORPathElement* path) = 0;  // the command that edits it; it starts by itself
  virtual int Deactivate() = 0;
  virtual QORCommand* GetInPanelEditor(QORCommand* panel) = 0;  // an editor inside a panel, or null
  virtual QORCommand* GetPanelItem() = 0;
  virtual int IsActive() = 0;
};
QOR_HANDLE(QORIEdit)
