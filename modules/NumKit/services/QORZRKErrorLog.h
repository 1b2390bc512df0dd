#pragma once
// Collects the errors that operators throw, for a later dump.
#include <memory>
#include <string>
#include <vector>

#include "NumKit/services/QORZRKOutput.h"
#include "system/errors.h"

class QORZRKErrorLog {
 public:
  static void Open();
  static void Close();

  static QORZRKErrorLog* Get() { return _Log; }  // null while there is none

  virtual ~QORZRKErrorLog();
  void Log(const char* operatorName, QORError* error);  // keeps a copy of the error, which may be null
  void Print(QORZRKOutput& output) const;               // newest first

 private:
  struct Entry {
    std::string name;
    QORError* error;
  };

  std::vector<Entry> entries;
  static QORZRKErrorLog* _Log;
};

// Tells the place and raises an error of the maths.
[[noreturn]] void QORThrowOnNullPointer(const char* file, int line);
