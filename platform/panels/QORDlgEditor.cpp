#include "panels/QORDlgEditor.h"

#include <algorithm>

#include "commands/history/turn.h"
#include "panels/QORDlgDialog.h"
#include "panels/entries.h"

void QORDlgEditor::Put(const QORUnicodeString& given, int notify, bool isTyped) {
  typed = isTyped;
  Change(text, given);
  if (isTyped && tellsEntries) Tell<QORDlgTypeNotification>();
  if (notify) Tell<QORDlgModifyNotification>();
}

int QORDlgEditor::TakePress() {
  Tell<QORDlgActivateNotification>();
  return 1;
}

// The program may have set a longer text, which people can change in its place.
bool QORDlgEditor::Fits(const QORUnicodeString& entry) const {
  return !maximum || CountCharacters(entry) <= std::max(maximum, CountCharacters(text));
}

int QORDlgEditor::TakeText(const QORUnicodeString& given) {
  if (IsReadOnly() || !Fits(given)) return 0;
  qor::KeepEntry(*this);
  Touch();  // a screen shows what was typed until it looks again
  Put(given, !(given == text), true);
  return 1;
}

void QORDlgEditor::UserBegin() {
  if (tellsEntries) qor::Turn::Get().Input([this] { Tell<QORDlgTypeNotification>(); });
}

int QORDlgEditor::UserEnter() {
  QORDialog* window = this;
  while (window && !window->IsWindow()) window = window->GetParent();
  qor::Weak<QORDlgDialog> dialog = dynamic_cast<QORDlgDialog*>(window);
  bool own = takesEnter;
  int done = UserPress();
  return !own && dialog ? dialog->UserEnter() : done;
}
