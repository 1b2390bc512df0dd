#include "panels/QORDlgEditor.h"

void QORDlgEditor::SetText(const QORUnicodeString& given, int notify) {
  Change(text, given);
  if (notify) Tell<QORDlgModifyNotification>();
}

int QORDlgEditor::TakePress() {
  Tell<QORDlgActivateNotification>();
  return 1;
}

int QORDlgEditor::TakeText(const QORUnicodeString& given) {
  if (IsReadOnly() || (maximum && given.GetLengthInChar() > maximum)) return 0;
  QORUnicodeString entry = given;
  bool accepted = Accept(entry);
  Touch();  // a screen shows what was typed until it looks again
  if (accepted && !(entry == text)) SetText(entry, 1);
  return accepted;
}
