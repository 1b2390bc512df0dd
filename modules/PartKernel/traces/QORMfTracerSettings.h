#pragma once
// What the environment asks of the developer tracer, read on first use.
#include <vector>

#include "system/text.h"

struct QORMfTracerSettings {
  static const QORMfTracerSettings& Get();

  int channelLevel = 0;
  int mode = 0;                    // of every trace point
  QORString pattern;               // selects trace points while the mode is 0
  QORString symbols;               // where symbols files are written
  std::vector<QORString> folders;  // where sources are searched

 private:
  QORMfTracerSettings();
};
