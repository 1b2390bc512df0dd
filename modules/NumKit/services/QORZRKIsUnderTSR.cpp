#include "NumKit/services/QORZRKIsUnderTSR.h"

#include <cctype>
#include <cstring>
#include <fstream>
#include <memory>

#include "NumKit/services/QORZRKOutput.h"
#include "system/environment.h"
#include "system/files.h"

int QORZRKIsUnderTSR::_FirstTime = -1;
int QORZRKIsUnderTSR::_QORJW_SOON = 0;
char* QORZRKIsUnderTSR::_OutputName = nullptr;

void QORZRKIsUnderTSR::InitIfNecessary() {
  if (!_FirstTime) return;
  _FirstTime = 0;
  const char *name = QORGetEnv("TSR_LOG_NAME"), *folder = QORGetEnv("BXL_TSR_OUT");
  if (name && folder && QORFileAccess(folder, QORFileWritable) == 0)
    _OutputName = strdup((std::string(folder) + "\\" + name + ".").c_str());
  _QORJW_SOON = QORGetEnv("QORJW_SOON") != nullptr;
}

const char* QORZRKIsUnderTSR::GetOutput() {
  InitIfNecessary();
  return _OutputName;
}

int QORZRKIsUnderTSR::QORJW_SOON() {
  InitIfNecessary();
  return _QORJW_SOON;
}

void QORZRKIsUnderTSR::CleanAtExitIfNecessary() {
  free(_OutputName);
  _OutputName = nullptr;
}

bool numkit::SameName(const std::string& a, const std::string& b) {
  return a.size() == b.size() && std::equal(a.begin(), a.end(), b.begin(),
                                            [](unsigned char x, unsigned char y) { return toupper(x) == toupper(y); });
}

// A list of the run's input folder; closed when there is none.
static std::ifstream OpenList(const std::string& fileName) {
  const char* folder = QORGetEnv("BXL_TSR_IN");
  return folder ? std::ifstream(qor::NativePath((std::string(folder) + "/" + fileName).c_str())) : std::ifstream();
}

int numkit::NumberInList(const char* fileName) {
  std::ifstream list = OpenList(fileName);
  if (!list.is_open()) return -1;
  const char* name = QORGetEnv("TSR_LOG_NAME");
  std::string word;
  for (int number = 0; name && list >> word >> number;)
    if (SameName(word, name)) return number;
  return 0;
}

unsigned char QORZRKIsAuthorized::HardTreatment(const char* listName) {
  const char* name = QORGetEnv("TSR_LOG_NAME");
  if (!QORZRKIsUnderTSR::GetOutput() || !name || !*name) return 0;
  std::ifstream list = OpenList(std::string("Authorized.") + listName);
  if (!list.is_open()) return 0;
  for (std::string word; list >> word;)
    if (numkit::SameName(word, name)) return 0;
  return 1;
}

void QORZRKMethodLog(const char* sourcePath) {
  static const std::unique_ptr<QORZRKOutput> output(
      QORZRKIsUnderTSR::GetOutput()
          ? new QORZRKOutput(
                QORZRKOutput::File,
                qor::NativePath((QORZRKIsUnderTSR::GetOutput() + std::string("ZRKTSRIMPACT")).c_str()).c_str())
          : nullptr);
  if (!output) return;
  const char* tail = sourcePath + std::strlen(sourcePath);
  for (int separators = 0; tail > sourcePath && (tail[-1] != '\\' || ++separators < 4);) --tail;
  *output << tail << "\n";
}
