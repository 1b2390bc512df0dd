#pragma once
// A command that is one dialog, and ends with it.
#include "features/QORISpecObject.h"
#include "panels/QORDlgDialog.h"

class QORCommandStack;

namespace qor {
class DialogCommand : public QORCommand {
 public:
  explicit DialogCommand(const QORString& name, QORCommandMode = QORCommandBeside);
  int Activate(QORCommand*, QORNotification*) override;
  int Desactivate(QORCommand*, QORNotification*) override;
  int Cancel(QORCommand*, QORNotification*) override;  // another command takes over

  // The first one of a kind whose dialog is open; null without one.
  template <class Command>
  static Command* FindOpen() {
    for (QORDlgDialog* dialog : QORDlgDialog::GetShownDialogs())
      if (auto* command = dynamic_cast<Command*>(dialog->GetFather())) return command;
    return nullptr;
  }

  // The commands of the document that it works on; null when it works on none.
  virtual const QORCommandStack* GetHome() const { return home; }

 protected:
  virtual QORDlgDialog* Build() = 0;  // null: there is nothing to show
  virtual bool Commit() = 0;          // OK and Apply; false: the dialog stays

  virtual void Refuse() {}  // Cancel and closing

  virtual bool HasApply() const { return false; }

  virtual bool HasCancel() const { return true; }  // else what people enter is done at once, and closing keeps it

  virtual bool StandsBeside() const { return true; }  // what it does is no work of the state command that runs

  virtual void Closed() {}  // last of all

  // It closes by itself when this is no more: deleted, moved to another place, or taken back. An object, or a path with
  // all that it leads through. What people work in when it begins is such a path.
  void EndWith(const QORBaseUnknown_var& subject);

  QORDlgDialog* GetDialog() const { return dialog; }

 private:
  void OnOK(QORCommand*, QORNotification*, void*);
  void OnApply(QORCommand*, QORNotification*, void*);
  void OnRefusal(QORCommand*, QORNotification*, void*);
  void OnClosed(const char*, void* editor, QORNotification*, void*, long);  // its document goes, and it with it
  void OnChange(const char*, void*, QORNotification*, void*, long);         // of the document that the subjects lie in
  void End();
  void EndWithFeature(const QORISpecObject_var&);

  const QORCommandStack* home;  // it was begun among these
  Weak<QORDlgDialog> dialog;
  QORListValQORISpecObject_var subjects;  // empty handles as soon as they are no more
  bool over = false;
};
}  // namespace qor
