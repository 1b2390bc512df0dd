#pragma once
// A list with several columns.
#include "panels/QORDlgSelectorList.h"

class QORDlgMultiList : public QORDlgSelectorList {
 public:
  using QORDlgSelectorList::QORDlgSelectorList;

  void SetColumnTitle(int column, const QORUnicodeString& title) { Change(ColumnAt(column).title, title); }

  QORUnicodeString GetColumnTitle(int column) const { return HasColumn(column) ? columns[column].title : ""; }

  void SetColumnTextWidth(int column, int characters) { Change(ColumnAt(column).width, characters); }

  int GetColumnTextWidth(int column) const { return HasColumn(column) ? columns[column].width : 0; }

  int GetColumnCount() const { return int(columns.size()); }

  void SetColumnItem(int column, const QORUnicodeString& text, int line = -1, int mode = Append) {
    ColumnAt(column);
    SetItem(column, text, line, mode);
  }

  QORUnicodeString GetColumnItem(int column, int line) const { return GetItem(line, column); }

  // Both lists show the same lines from then on, when either is moved.
  void Synchronize(QORDlgMultiList* other) { firstLine = other->firstLine; }

 private:
  struct Column {
    QORUnicodeString title;
    int width = 0;
  };

  bool HasColumn(int column) const { return column >= 0 && column < GetColumnCount(); }

  Column& ColumnAt(int column) {
    if (!HasColumn(column)) columns.resize(column + 1);
    return columns[column];
  }

  std::vector<Column> columns;
};
