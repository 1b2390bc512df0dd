#pragma once
// Everything offered while one kind of object is edited.
#include "commands/headers/QORCmdWorkbench.h"

class QORCmdWorkshop : public QORCmdContainer {
 public:
  using QORCmdContainer::QORCmdContainer;
  ~QORCmdWorkshop() override;

  void SetMenu(QORCmdContainer* given) { Change(menu, given); }  // owned

  QORCmdContainer* GetMenu() const { return menu; }

  void AddWorkbench(QORCmdWorkbench*);  // owned

  QORCmdWorkbench* GetFirstWorkbench() const { return workbenches; }

  QORCmdWorkbench* GetWorkbench(const QORString& name) const;  // null when absent

  QORCmdWorkbench* GetCurrentWorkbench() const { return current; }

  void SetCurrentWorkbench(QORCmdWorkbench* given) { Change(current, given); }

 private:
  QORCmdContainer* menu = nullptr;
  QORCmdWorkbench *workbenches = nullptr, *current = nullptr;
};
