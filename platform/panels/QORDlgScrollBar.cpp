#include "panels/QORDlgScrollBar.h"

#include "system/numbers.h"

#include <algorithm>

void QORDlgScrollBar::SetRange(int from, int to) {
  Change(range, std::pair(from, std::max(from, to)));
  SetPosition(position);
}

void QORDlgScrollBar::SetPosition(int given, int notify) {
  Change(position, std::clamp(given, range.first, range.second));
  if (notify) Tell<QORDlgModifyNotification>();
}

int QORDlgScrollBar::TakeText(const QORUnicodeString& number) {
  int given = 0;
  if (!qor::ReadNumber(number.ToUtf8(), given) || given < range.first || given > range.second) return 0;
  if (given != position) SetPosition(given, 1);
  return 1;
}
