#pragma once
// What went wrong while a document was opened or saved.
#include "system/errors.h"

class QORSaveLoadError : public QORInputError {
  QOR_CLASS(QORSaveLoadError, QORInputError)

  QORSaveLoadError(int severity, const char* key, const char* catalog)
      : QORInputError(key, catalog), severity(severity) {}

  int GetSeverity() const { return severity; }

  QORError* CloneSelf() override { return new QORSaveLoadError(*this); }

 private:
  int severity;
};
