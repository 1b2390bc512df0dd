#pragma once
// A toolbar or menu: owns the chain of its entries.
#include "commands/headers/QORCmdAccess.h"

class QORCmdContainer : public QORCmdAccess {
 public:
  using QORCmdAccess::QORCmdAccess;
  ~QORCmdContainer() override;

  void SetChild(QORCmdAccess* first) { Change(child, first); }

  QORCmdAccess* GetChild() const { return child; }

  // Behind the entry of that name, at the end when there is none.
  void AddChild(QORCmdAccess*, const QORString& beside = "");
  QORCmdAccess* GetChild(const QORString& name) const;  // null when absent
  void RemoveChild(const QORString& name);              // deletes it

  // Shown as a toolbar: visible at first (1) or not (0), at a side of the window.
  void AddView(int visible, int position);

  int HasView() const { return view; }

  int IsViewVisible() const { return visible; }

  int GetViewPosition() const { return position; }

 private:
  QORCmdAccess* child = nullptr;
  int view = 0, visible = 0, position = 0;
};
