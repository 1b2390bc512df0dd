#pragma once
// Makes a part one that the user can work in: with the workshop of parts, whose headers and workbenches follow it.
#include "commands/clipboard/QORCCPDropSource.h"
#include "commands/frame/QORFrmEditor.h"
#include "commands/workshops/QORExtIUIActivate.h"
#include "knowledge/outside/QORISketch.h"

class QORMechPartActivate : public QORExtIUIActivate {
  QOR_CLASS(QORMechPartActivate, QORExtIUIActivate)

  QORMechPartActivate() { workshopName = "PrtWks"; }

  QORCmdContainer* GetContextualMenu() override;
  int UIActivate(const QORPathElement& path) override;
  int UIDeactivate() override;

  // Written while something is dragged; a paste then leaves the update to whoever drags.
  void SetCCPStatus(int given) { ccpStatus = given; }

  int GetCCPStatus() const { return ccpStatus; }

 private:
  void ShowAnnotations(int removal);
  void OnReturn(const char*, void*, QORNotification*, void*, long);
  void OnEditorActivated(const char*, void*, QORNotification*, void*, long);

  QORCmdContainer* menu = nullptr;  // of the base, complete
  QORFrmEditor_var editor;          // in which the part is active
  QORCCPDropSource_var dropSource;  // there
  int ccpStatus = 0;
};

// The part follows what was drawn in the sketch. One that was left empty goes.
void LeaveSketch(const QORISketch_var& sketch);
