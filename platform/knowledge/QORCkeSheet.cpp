#include "knowledge/QORCkeSheet.h"

#include <algorithm>
#include <fstream>
#include <sstream>

#include "system/files.h"
#include "system/whole_files.h"

QOR_REGISTER(QORCkeSheet, Implementation, "KnowledgeItf")
QOR_ANSWERS(QORCkeSheet, QORICkeSheet)

QORUnicodeString QORCkeSheet::Cell(int row, int column) {
  if (row < 1 || row > RowCount() || column < 1 || column > int(rows[row - 1].size())) return "";
  return rows[row - 1][column - 1];
}

void QORCkeSheet::SetCell(int row, int column, const QORUnicodeString& text) {
  if (row < 1 || column < 1) return;
  if (RowCount() < row) rows.resize(row);
  auto& cells = rows[row - 1];
  if (int(cells.size()) < column) cells.resize(column);
  std::string& cell = cells[column - 1];
  cell = text.ToUtf8();
  std::replace_if(
      cell.begin(), cell.end(), [](char c) { return c == '\t' || c == '\n' || c == '\r'; }, ' ');
}

HRESULT QORCkeSheet::Load() {
  std::ifstream text(qor::NativePath(file));
  if (!text) return E_FAIL;
  rows.clear();
  for (std::string line; std::getline(text, line);) {
    if (!line.empty() && line.back() == '\r') line.pop_back();
    std::istringstream cells(line);
    rows.emplace_back();
    for (std::string cell; std::getline(cells, cell, '\t');) rows.back().push_back(cell);
  }
  return S_OK;
}

HRESULT QORCkeSheet::Save() {
  std::string text;
  for (auto& cells : rows) {
    const char* between = "";
    for (auto& cell : cells) text += std::exchange(between, "\t") + cell;
    text += '\n';
  }
  return qor::ReplaceFile(qor::NativePath(file), {text}) ? S_OK : E_FAIL;
}
