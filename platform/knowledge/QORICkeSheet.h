#pragma once
// Cells of a design table. Row 1 holds the names of the columns; rows and columns count from 1. A plain number counts
// in metres, radians and kilograms, as parameters hold it: a length of "0.04" is 40 mm. Other units are written:
// "40mm".
#include "system/component.h"
#include "system/text.h"

class QORICkeSheet : public QORBaseUnknown {
  QOR_INTERFACE(QORICkeSheet, QORBaseUnknown, "093dbeeb-10a6-5bac-9486-32170b2bcbb8", "KnowledgeItf")
  virtual void SetFile(const QORUnicodeString& path) = 0;
  virtual QORUnicodeString File() = 0;
  virtual int RowCount() = 0;
  virtual int ColumnCount() = 0;
  virtual QORUnicodeString Cell(int row, int column) = 0;
  virtual void SetCell(int row, int column, const QORUnicodeString& text) = 0;
  virtual HRESULT Load() = 0;
  virtual HRESULT Save() = 0;
};
QOR_HANDLE(QORICkeSheet)
