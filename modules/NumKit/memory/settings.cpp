// What the environment says about the pools: read once, before the first block.
#include <cctype>
#include <cstdlib>
#include <cstring>
#include <string>

#include "NumKit/memory/QORCGAMEM.h"
#include "NumKit/services/QORZRKIsUnderTSR.h"
#include "NumKit/services/QORZRKOutput.h"
#include "system/environment.h"

QORCGAMEM_INIT* QORCGAMEM_INIT::TheMemoryManagement = nullptr;

// An address "0x…", a numbered object such as "32QORJWBody", or "w…" for working-set lines. Answers the code it asks
// for.
static int ReadFollow() {
  const char* value = QORGetEnv("QORJW_FOLLOW");
  if (!value) return 0;
  if (std::strlen(value) > 2 && !std::strncmp(value, "0x", 2)) {
    QORCGAMEM::followAdress = reinterpret_cast<void*>(std::strtoull(value, nullptr, 16));
    return 77;
  }
  if (std::isdigit(static_cast<unsigned char>(*value))) {
    char* name = nullptr;
    long number = std::strtol(value, &name, 10);
    if (*name) {
      QORCGAMEM::followClassInstance = int(number);
      QORCGAMEM::followClassName = strndup(name, 31);
    }
    return 77;
  }
  if (std::tolower(*value) == 'w') QORCGAMEM::WorkingSetStatistics = 1;
  return 0;
}

static void Apply(int code, bool testRun) {
  switch (code) {
    case 0:
      QORCGAMEM::InitAndExitValue = testRun;
      break;
    case 33:
      QORCGAMEM::DetectUseCountStillUsedAtDelete = 1;
      break;
    case 66:
      QORCGAMEM::strategy = QORMemoryDirect;
      break;
    case 77:
      QORCGAMEM::ShowObjectByNumberInClass = 1;
      break;
    case 666:
      QORCGAMEM::strategy = QORMemoryDirect;
      QORCGAMEM::allocationByNew = 1;
      QORCGAMEM::InitAndExitValue = 1;
      break;
    case 4096:
      QORCGAMEM::ArrayOnPage = 1;
      break;
    default:
      QORZRKOutput::_std_out << " <<** Current Value for QORJW_MEMORY is not Taken into Account : " << code << " **>> "
                             << "\n";
  }
}

static void ReadEnvironment(bool testRun) {
  int code = ReadFollow();
  if (const char* value = QORGetEnv("QORJW_MEMORY")) code = std::atoi(value);
  const char* debugger = QORGetEnv("debuggerMode");
  if (testRun && (QORGetEnv("ReplayPurify") || (debugger && !std::strcmp(debugger, "purify")))) {
    QORCGAMEM::ExecutionUnderPurify = 1;
    code = 66;
  }
  Apply(code, testRun);
  QORCGAMEM::needfollow =
      QORCGAMEM::DetectUseCountStillUsedAtDelete || QORCGAMEM::ShowObjectByNumberInClass || QORCGAMEM::InitAndExitValue;
}

void QORCGAMEM::ReadSettings() {
  if (MemoryManagementIsDefined) return;
  MemoryManagementIsDefined = 1;
  const char* output = QORZRKIsUnderTSR::GetOutput();
  if (output) {
    AvailableLog = strdup((output + std::string("QORJW_MEMORY")).c_str());
    MemoryLog = AvailableLog;
    if (const char* quota = QORGetEnv("QORJW_QUOTA")) QORJW_QUOTA64bits = std::atoll(quota);
  }
  if (auto* application = QORCGAMEM_INIT::TheMemoryManagement) {
    application->configure(&strategy, &allocationByNew, &InitAndExitValue, &needfollow, &ArrayOnPage,
                           &DetectUseCountStillUsedAtDelete, &ShowObjectByNumberInClass, &WorkingSetStatistics,
                           &ExecutionUnderPurify, &InitialValue, &FinalValue);
  } else {
    ReadEnvironment(output);
  }

  static struct AtUnload {
    ~AtUnload() { QORCGAMEM::exit(); }
  } atUnload;
}

int QORCGAMEM::IsExecutedUnderPurify() {
  ReadSettings();
  return ExecutionUnderPurify;
}
