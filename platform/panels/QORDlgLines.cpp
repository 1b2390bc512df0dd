#include "panels/QORDlgLines.h"

#include <algorithm>

#include "panels/QORDlgCombo.h"

int QORDlgLines::GetLineCount() const {
  size_t count = 0;
  for (const auto& column : columns) count = std::max(count, column.size());
  return int(count);
}

void QORDlgLines::SetItem(int column, const QORUnicodeString& text, int line, int mode) {
  if (column < 0 || (mode == Replace && line < 0)) return;
  if (size_t(column) >= columns.size()) columns.resize(column + 1);
  auto& cells = columns[column];
  size_t at = mode == Replace ? line : cells.size();
  if (at >= cells.size()) cells.resize(at + 1);
  Change(cells[at], text);
}

QORUnicodeString QORDlgLines::GetItem(int line, int column) const {
  bool known = line >= 0 && column >= 0 && size_t(column) < columns.size() && size_t(line) < columns[column].size();
  return known ? columns[column][line] : QORUnicodeString();
}

void QORDlgLines::SetLineIcon(int line, const QORUnicodeString& icon) {
  if (!HasLine(line)) return;
  if (size_t(line) >= icons.size()) icons.resize(line + 1);
  Change(icons[line], icon);
}

QORUnicodeString QORDlgLines::GetLineIcon(int line) const {
  return line >= 0 && size_t(line) < icons.size() ? icons[line] : QORUnicodeString();
}

void QORDlgLines::DeleteLine(int line) {
  if (!HasLine(line)) return;
  auto erase = [line](auto& cells) {
    if (size_t(line) < cells.size()) cells.erase(cells.begin() + line);
  };
  for (auto& column : columns) erase(column);
  erase(icons);
  std::erase(selected, line);
  for (int& one : selected) one -= one > line;
  Touch();
}

void QORDlgLines::ClearLines() {
  for (auto& column : columns) column.clear();
  icons.clear();
  selected.clear();
  Touch();
}

void QORDlgLines::SetSelect(const int* lines, int count, int notify) {
  selected.clear();
  for (int i = 0; i < count; ++i)
    if (HasLine(lines[i]) && std::find(selected.begin(), selected.end(), lines[i]) == selected.end())
      selected.push_back(lines[i]);
  Touch();
  if (notify) TellSelect();
}

int QORDlgLines::TakeLines(const std::vector<int>& lines) {
  if (!std::all_of(lines.begin(), lines.end(), [this](int line) { return HasLine(line); })) return 0;
  SetSelect(lines.data(), int(lines.size()), 1);
  return 1;
}

std::vector<QORUnicodeString> QORDlgLines::GetChoices() const {
  std::vector<QORUnicodeString> choices;
  for (int line = 0; line < GetLineCount(); ++line) choices.push_back(GetLine(line));
  return choices;
}

QORUnicodeString QORDlgLines::GetShownValue() const {
  QORUnicodeString text;
  for (int line : selected) text += (text.IsEmpty() ? "" : " | ") + GetLine(line);
  return text;
}

void QORDlgCombo::TellSelect() {
  qor::Weak<QORDlgCombo> self(this);
  Tell<QORDlgSelectNotification>();
  if (self) Tell<QORDlgModifyNotification>();
}
