#include "panels/QORDlgScrollBar.h"

#include <algorithm>
#include <charconv>

void QORDlgScrollBar::SetRange(int from, int to) {
  Change(range, std::pair(from, std::max(from, to)));
  SetPosition(position);
}

void QORDlgScrollBar::SetPosition(int given, int notify) {
  Change(position, std::clamp(given, range.first, range.second));
  if (notify) Tell<QORDlgModifyNotification>();
}

int QORDlgScrollBar::TakeText(const QORUnicodeString& number) {
  std::string text = number.ToUtf8();
  int given = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), given);
  if (error != std::errc() || *end || given < range.first || given > range.second) return 0;
  if (given != position) SetPosition(given, 1);
  return 1;
}
