#pragma once
// The panel of an object's hyperlinks: their name, a line for a new address, and the list of addresses.
#include "TagLink/commands/AddressList.h"
#include "TagLink/commands/QORURLInteractor.h"
#include "panels/QORDlgEditor.h"
#include "panels/QORFrmDialog.h"

class QORURLInsertDialog : public QORFrmDialog {
 public:
  QORURLInsertDialog();

  void SetLines(const QORListValQORUnicodeString& addresses) { list->SetLines(addresses); }

  void AppendLine(const QORUnicodeString& address) { list->SetLine(address); }

  QORListValQORUnicodeString GetSelectedTexts() const { return list->GetSelectedTexts(); }

  void DeleteSelectedLines();

  void ClearSelection() { list->ClearSelect(); }

  void SetAliasText(const QORUnicodeString& text) { alias->SetText(text); }

  const QORUnicodeString& GetAliasText() const { return alias->GetText(); }

  const QORUnicodeString& GetUrlText() const { return url->GetText(); }

  void EmptyUrlText() { url->SetText(""); }

  void SetButtonSensitivity(int on);  // of the buttons for selected lines

  QORURLInteractor GetCancelInteractor() { return {this, GetCancelNotification()}; }

  QORURLInteractor GetCloseInteractor() { return {this, GetWindowCloseNotification()}; }

  QORURLInteractor GetOkInteractor() { return {this, GetOKNotification()}; }

  QORURLInteractor GetBrowseInteractor() { return {browse, browse->GetActivateNotification()}; }

  QORURLInteractor GetTestInteractor() { return {test, test->GetActivateNotification()}; }

  QORURLInteractor GetRemoveInteractor() { return {remove, remove->GetActivateNotification()}; }

  QORURLInteractor GetActivateInteractor() { return {list, list->GetActivateNotification()}; }

  QORURLInteractor GetSelectInteractor() { return {list, list->GetSelectNotification()}; }

  QORURLInteractor GetUrlInteractor() { return {url, url->GetModifyNotification()}; }

  QORURLInteractor GetAliasInteractor() { return {alias, alias->GetModifyNotification()}; }

 private:
  QORDlgEditor *alias, *url;
  QORDlgPushButton *browse, *test, *remove;
  AddressList* list;
};
