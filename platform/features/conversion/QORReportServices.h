#pragma once
// The report of a migration: a text file that tells where the elements came from and what became of each. While
// converters run they find the report that they have to fill by GetStaticSpaceReport.
#include <vector>

#include "system/text.h"

class QORReportServices {
 public:
  void InitStatusTable(const std::vector<QORUnicodeString>& statuses);  // converters tell them by position, from 0
  void InitializeRpt(const QORUnicodeString& model, const QORUnicodeString& path, const QORUnicodeString& document);
  void InfoRpt(const QORUnicodeString& key, const QORUnicodeString& value);
  void SetStatus(const QORUnicodeString& element, int status);
  int WriteRpt() const;  // "<model>.rpt" in the directory of temporary files; 0 when done

 private:
  std::vector<QORUnicodeString> statuses, lines;
  QORUnicodeString model;
};

// The report of the process, borrowed; null while none is written.
void SetStaticSpaceReport(QORReportServices*);
QORReportServices* GetStaticSpaceReport();
void CleanStaticSpaceReport();
