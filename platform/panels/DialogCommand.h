#pragma once
// A command that is one dialog, and ends with it.
#include "panels/QORDlgDialog.h"

class QORCommandStack;

namespace qor {
class DialogCommand : public QORCommand {
 public:
  explicit DialogCommand(const QORString& name, QORCommandMode = QORCommandBeside);
  int Activate(QORCommand*, QORNotification*) override;
  int Desactivate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;  // another command takes over

  // The commands of the document that it works on; null when it works on none.
  virtual const QORCommandStack* GetHome() const { return home; }

 protected:
  virtual QORDlgDialog* Build() = 0;  // null: there is nothing to show
  virtual bool Commit() = 0;          // OK and Apply; false: the dialog stays

  virtual void Refuse() {}  // Cancel and closing

  virtual bool HasApply() const { return false; }

  virtual void Closed() {}  // last of all

  void End();

  QORDlgDialog* GetDialog() const { return dialog; }

 private:
  void OnOK(QORCommand*, QORNotification*, void*);

  void OnApply(QORCommand*, QORNotification*, void*) { Commit(); }

  void OnRefusal(QORCommand*, QORNotification*, void*);
  void OnClosed(const char*, void* editor, QORNotification*, void*, long);  // its document goes, and it with it

  const QORCommandStack* home;  // it was begun among these
  Weak<QORDlgDialog> dialog;
  bool over = false;
};
}  // namespace qor
