#pragma once
// Which dimensions are drawn: all, none, or those that pass by type, by status and by what people work in. The choice
// lasts in the settings of the constraint display. There is one filter, and it follows the editor at work.
#include "PartFacets/interfaces/QORIDimFilter.h"
#include "features/QORIContainer.h"
#include "system/events.h"

class Dim3dFilter : public qor::Answers<qor::Object, QORIDimFilter> {
  QOR_CLASS(Dim3dFilter, QORBaseUnknown)

  enum Mode { None = 0, All = 1, Filtered = 2 };

  enum Status { Any = 0, OnlySatisfied = 1, OnlyUnsatisfied = 2 };

  enum Flag { OnlyOfRoot = 0x100, HidesMeasured = 0x200, HidesDriving = 0x400 };

  Dim3dFilter();

  void SetRoot(const QORBaseUnknown_var& newRoot) override;

  QORBaseUnknown_var GetRoot() override { return root; }

  void Reserved(int, int) override {}

  bool Reserved1(int) override { return false; }

  void SetFilterMode(int newMode) override;

  int GetFilterMode() override { return mode; }

  void SetStatusFilter(int newStatus) override;

  int GetStatusFilter() override { return status; }

  bool IsShown(const QORIDimCst_var& dimension) override;
  void Refresh() override;

  void SetFilterFlags(int newFlags);  // kept with the next mode or status

  int GetFilterFlags() const { return flags; }

 private:
  void Store() const;
  bool IsUnderRoot(const QORIDimCst_var& dimension) const;
  void WatchEditor();
  bool FollowProduct();
  void OnEditor(const char*, void*, QORNotification*, void*, long);
  void OnActiveObject(const char*, void*, QORNotification*, void*, long);

  QORIContainer_var container;  // the root, when it is one
  QORBaseUnknown_var root;
  int mode = All, status = Any, flags = 0;
};

namespace qor {
Dim3dFilter* GetDimFilter();
}
