#pragma once
// Base of extensions that make an object one the user can work in. A derived class sets the two names.
#include <memory>

#include "commands/headers/QORCmdContainer.h"
#include "commands/workshops/QORIUIActivate.h"

class QORExtIUIActivate : public qor::Answers<qor::Object, QORIUIActivate> {
  QOR_CLASS(QORExtIUIActivate, QORBaseUnknown)
  QORExtIUIActivate();
  ~QORExtIUIActivate() override;

  int UIActivate(const QORPathElement& path) override;
  int UIDeactivate() override;

  QORString GetWorkshop() override { return workshopName; }

  QORString GetDefaultCommand() override { return defaultCommand; }

  QORCmdContainer* GetContextualMenu() override;  // made once, with the entries that every object has

  int GetGlobalUndo() override { return 1; }

  void SetClassFilter(const QORString& filter) override { classFilter = filter; }

  QORString GetClassFilter() override { return classFilter; }

  QORDocument* GetDocument() override { return document; }

  void SetDocument(QORDocument* given) override { document = given; }

  void SetDropSource(QORCCPDropSource* given) override { dropSource = given; }

  QORCCPDropSource* GetDropSource() override { return dropSource; }

  void SetDropTarget(QORCCPDropTarget* given) override { dropTarget = given; }

  QORCCPDropTarget* GetDropTarget() override { return dropTarget; }

  int IsActive() override { return active; }

 protected:
  QORString workshopName, defaultCommand = "SelectHeader";

 private:
  QORString classFilter;
  std::unique_ptr<QORCmdContainer> menu;
  QORDocument* document = nullptr;
  QORCCPDropSource* dropSource = nullptr;
  QORCCPDropTarget* dropTarget = nullptr;
  int active = 0;
};
