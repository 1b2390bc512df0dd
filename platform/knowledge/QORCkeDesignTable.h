#pragma once
// A design table. It keeps the path of its sheet; the cells are read from there when they are first needed.
#include "knowledge/QORCkeRelation.h"
#include "knowledge/QORICkeDesignTable.h"

class QORCkeDesignTable : public qor::Answers<QORCkeRelation, QORICkeDesignTable> {
  QOR_CLASS(QORCkeDesignTable, QORCkeRelation)

  ~QORCkeDesignTable() override { Show(nullptr); }

  void SetSheet(const QORICkeSheet_var& sheet) override;
  QORICkeSheet_var Sheet() override;
  void ResetColumns() override;
  HRESULT Associate(const QORUnicodeString& column, const QORICkeParm_var& parameter) override;

  QORListValQORBaseUnknown_var Parameters() override { return Outputs(); }

  int ConfigurationCount() override;
  int AddConfiguration() override;
  int Current() override;
  HRESULT SetCurrent(int configuration) override;
  QORICkeInst_var Value(const QORICkeParm_var& parameter, int configuration) override;

 protected:
  void Compute() override;

 private:
  int ColumnOf(const QORBaseUnknown_var& parameter);  // in the sheet, 0 when it has none
  void Show(const QORICkeSheet_var& next);
  void KeepFile();
  std::string FindFile(const QORUnicodeString& stored);

  QORICkeSheet_var sheet;
  QORUnicodeString shown;  // the stored path that the sheet stands for; undo may bring another one
};
