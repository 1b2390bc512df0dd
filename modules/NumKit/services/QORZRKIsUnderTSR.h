#pragma once
// Test runs: whether the process belongs to one, where its files go, and what its lists allow. The variable
// "TSR_LOG_NAME" names the run, "BXL_TSR_IN" and "BXL_TSR_OUT" its folders.
#include <string>

class QORZRKIsUnderTSR {
 public:
  static const char* GetOutput();  // what the names of the run's files begin with, null outside a run
  static int QORJW_SOON();
  static void CleanAtExitIfNecessary();

 private:
  static void InitIfNecessary();
  static int _FirstTime, _QORJW_SOON;
  static char* _OutputName;
};

class QORZRKIsAuthorized {
 public:
  // 1 when the run has such a list and is not on it.
  static unsigned char HardTreatment(const char* listName);
};

// Notes the source file in the run's list of what it exercised.
void QORZRKMethodLog(const char* sourcePath);

namespace numkit {
// The number behind the run's name in a list of the input folder: 0 when it is not listed, -1 without a list.
int NumberInList(const char* fileName);
bool SameName(const std::string& a, const std::string& b);  // upper and lower case alike
}  // namespace numkit
