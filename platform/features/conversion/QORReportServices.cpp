#include "features/conversion/QORReportServices.h"

#include <cstdio>

#include "system/files.h"

static QORReportServices* current = nullptr;

void SetStaticSpaceReport(QORReportServices* report) { current = report; }

QORReportServices* GetStaticSpaceReport() { return current; }

void CleanStaticSpaceReport() { current = nullptr; }

void QORReportServices::InitStatusTable(const std::vector<QORUnicodeString>& table) { statuses = table; }

void QORReportServices::InitializeRpt(const QORUnicodeString& name, const QORUnicodeString& path,
                                      const QORUnicodeString& document) {
  model = name;
  lines = {"Model: " + name, "Path: " + path, "Document: " + document};
}

void QORReportServices::InfoRpt(const QORUnicodeString& key, const QORUnicodeString& value) {
  lines.push_back(key + ": " + value);
}

void QORReportServices::SetStatus(const QORUnicodeString& element, int status) {
  bool isKnown = status >= 0 && status < int(statuses.size());
  lines.push_back(element + ": " + (isKnown ? statuses[status] : QORUnicodeString(std::to_string(status))));
}

int QORReportServices::WriteRpt() const {
  QORString directory, path;
  if (QORGetTempDirectory(directory) || QORMakePath(directory.CastToCharPtr(), (model.ToUtf8() + ".rpt").c_str(), path))
    return -1;
  std::FILE* file = qor::OpenFile(path.CastToCharPtr(), "w");
  if (!file) return -1;
  for (const QORUnicodeString& line : lines) std::fprintf(file, "%s\n", line.ToUtf8().c_str());
  return std::fclose(file) ? -1 : 0;
}
