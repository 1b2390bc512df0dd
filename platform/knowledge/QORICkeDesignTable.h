#pragma once
// A relation that writes one row of a sheet, its current configuration, into parameters.
#include "knowledge/QORICkeRelation.h"

QOR_DECLARE(QORICkeInst)
QOR_DECLARE(QORICkeSheet)

class QORICkeDesignTable : public virtual QORICkeRelation {
  QOR_INTERFACE(QORICkeDesignTable, QORICkeRelation, "9fc98b07-3a7c-54eb-aa4f-d501bbdfbb14", "KnowledgeItf")
  virtual void SetSheet(const QORICkeSheet_var& sheet) = 0;
  virtual QORICkeSheet_var Sheet() = 0;
  virtual void ResetColumns() = 0;  // no column writes a parameter any more
  virtual HRESULT Associate(const QORUnicodeString& column, const QORICkeParm_var& parameter) = 0;
  virtual QORListValQORBaseUnknown_var Parameters() = 0;  // in the order of the columns
  virtual int ConfigurationCount() = 0;
  virtual int AddConfiguration() = 0;  // a new row with the present values; its number, from 1
  virtual int Current() = 0;           // 0: none
  virtual HRESULT SetCurrent(int configuration) = 0;
  virtual QORICkeInst_var Value(const QORICkeParm_var& parameter, int configuration) = 0;
};
QOR_HANDLE(QORICkeDesignTable)
