#pragma once
// What resolving and recording names may throw.
#include "system/errors.h"
#include "system/lists.h"

// Key and catalog of the message that a lost selection shows.
inline constexpr const char* nlsReportConnexityError = "nlsReportConnexityError";
inline constexpr const char* nlsGenericNamingErrorCatalog = "nlsGenericNamingErrorCatalog";

// The selection is not there any more, or names more than one thing. The one failure that callers expect.
class QORReportConnexityError : public QORError {
  QOR_ERROR(QORReportConnexityError, QORError)

  explicit QORReportConnexityError(unsigned id = 0x20002, const char* key = nlsReportConnexityError,
                                   const char* catalog = nlsGenericNamingErrorCatalog)
      : QORError(id, key, catalog) {}

  QORReportConnexityError* PutList(const QORListValQORBaseUnknown_var& concerned = {}) {
    list = concerned;
    return this;
  }

  const QORListValQORBaseUnknown_var& GetList() const { return list; }  // cells or nodes, may be empty

 private:
  QORListValQORBaseUnknown_var list;
};

// A scope that was deleted, or that belongs to no graph.
class QORReportGNGraphError : public QORError {
  QOR_ERROR(QORReportGNGraphError, QORError)

  explicit QORReportGNGraphError(unsigned id = 0x20003, const char* key = "nlsReportGNGraphError",
                                 const char* catalog = nlsGenericNamingErrorCatalog)
      : QORError(id, key, catalog) {}
};

// A contradiction in labels, lists or stored data.
class QORReportInternalError : public QORError {
  QOR_ERROR(QORReportInternalError, QORError)

  explicit QORReportInternalError(const char* text = "") : QORError(0x20004) { SetParameters(1, text); }
};
