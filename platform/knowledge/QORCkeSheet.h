#pragma once
// Cells in memory, written to and read from tab-separated text.
#include <functional>
#include <string>
#include <vector>

#include "knowledge/QORICkeSheet.h"

class QORCkeSheet : public qor::Answers<qor::Object, QORICkeSheet> {
  QOR_CLASS(QORCkeSheet, QORBaseUnknown)

  void SetFile(const QORUnicodeString& path) override {
    file = path;
    if (renamed) renamed();
  }

  std::function<void()> renamed;  // the table that shows the sheet keeps the path of its file

  QORUnicodeString File() override { return file; }

  int RowCount() override { return int(rows.size()); }

  int ColumnCount() override { return rows.empty() ? 0 : int(rows[0].size()); }

  QORUnicodeString Cell(int row, int column) override;
  void SetCell(int row, int column, const QORUnicodeString& text) override;
  HRESULT Load() override;
  HRESULT Save() override;

 private:
  QORUnicodeString file;
  std::vector<std::vector<std::string>> rows;
};
