#pragma once
// An object that the user can work in: it names its workshop, default command and contextual menu.
#include "system/component.h"
#include "system/text.h"

class QORCCPDropSource;
class QORCCPDropTarget;
class QORCmdContainer;
class QORDocument;
class QORPathElement;

class QORIUIActivate : public QORBaseUnknown {
  QOR_INTERFACE(QORIUIActivate, QORBaseUnknown, "43a2cb93-7cf2-5ff1-a83d-13d439bad4cb", "ApplicationFrame")
  virtual int UIActivate(const QORPathElement& path) = 0;
  virtual int UIDeactivate() = 0;
  virtual QORString GetWorkshop() = 0;
  virtual QORString GetDefaultCommand() = 0;  // identifier of its header
  virtual QORCmdContainer* GetContextualMenu() = 0;
  virtual int GetGlobalUndo() = 0;
  virtual void SetClassFilter(const QORString& filter) = 0;
  virtual QORString GetClassFilter() = 0;
  virtual QORDocument* GetDocument() = 0;
  virtual void SetDocument(QORDocument*) = 0;
  virtual void SetDropSource(QORCCPDropSource*) = 0;
  virtual QORCCPDropSource* GetDropSource() = 0;
  virtual void SetDropTarget(QORCCPDropTarget*) = 0;
  virtual QORCCPDropTarget* GetDropTarget() = 0;
  virtual int IsActive() = 0;
};
QOR_HANDLE(QORIUIActivate)
