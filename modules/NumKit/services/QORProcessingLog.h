#pragma once
// Tells what a batch migration of older models did, as records between tags. There is one log at a time.
#include "system/text.h"

class QORProcessingLog {
 public:
  virtual ~QORProcessingLog() = default;
  // Tags are numbers from 0 to 29; the text becomes the first line of the record.
  virtual void OpenTag(int tag, const char* text) = 0;
  virtual void CloseTag(int tag, const char* text) = 0;
  virtual void WriteElement(int tag, const QORString& message) = 0;  // a tag around one line
  virtual void AddMessage(const QORString& message) = 0;             // to the record written last
  virtual void PrintAll() = 0;
};

// Writes into the directory of the test run, or to standard output when the file cannot be opened.
QORProcessingLog* CreateProcessingLog(const char* name, const char* fileName);
QORProcessingLog* GetProcessingLog();  // null while there is none
void RemoveProcessingLog();
