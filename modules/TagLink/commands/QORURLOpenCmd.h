#pragma once
// Opens the hyperlinks of an object: the only one at once, else those that the user chooses from a list.
#include "TagLink/commands/AddressList.h"
#include "TagLink/commands/HyperlinkCommand.h"
#include "panels/QORFrmDialog.h"

class QORURLOpenDialog : public QORFrmDialog {
 public:
  QORURLOpenDialog();

  void SetLines(const QORListValQORUnicodeString& addresses) { list->SetLines(addresses); }

  QORListValQORUnicodeString GetSelectedTexts() const { return list->GetSelectedTexts(); }

  void ClearSelection() { list->ClearSelect(); }

  QORURLInteractor GetCancelInteractor() { return {this, GetCancelNotification()}; }

  QORURLInteractor GetCloseInteractor() { return {this, GetWindowCloseNotification()}; }

  QORURLInteractor GetOkInteractor() { return {this, GetOKNotification()}; }

  QORURLInteractor GetActivateInteractor() { return {list, list->GetActivateNotification()}; }

 private:
  AddressList* list;
};

class QORURLOpenCmd : public HyperlinkCommand {
  QOR_CLASS(QORURLOpenCmd, QORStateCommand)
  explicit QORURLOpenCmd(const QORIURLLinkable_var& object = nullptr);  // empty: the user picks it
  ~QORURLOpenCmd() override;
  void BuildGraph() override;
  int Cancel(QORCommand* from, QORNotification* notification) override;

 protected:
  QORIURLLinkable_var GetGiven() const override;

 private:
  bool LeadsOn(const QORIURLLinkable_var& given) const;
  int HasURL(QORDialogAgent*, void*);  // which objects can be picked
  int OpenDialog(void*);
  int TheMonoLinkEnd(void*);
  int TheOKEnd(void*);
  int TheCancelEnd(void*);
  void Open(const QORUnicodeString& address) const;

  const QORIURLLinkable_var object;
  const int replay;
  qor::Weak<QORURLOpenDialog> dialog;
  QORDialogAgent* monoLink = nullptr;
};
