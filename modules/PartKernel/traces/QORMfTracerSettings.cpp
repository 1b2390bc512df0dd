#include "PartKernel/traces/QORMfTracerSettings.h"

#include <cstdlib>
#include <sstream>

#include "PartKernel/traces/QORMfTracer.h"
#include "system/environment.h"

static constexpr struct {
  const char* text;
  int mode;
} MODES[] = {{"profiling", QORMfTracer::Profiled},
             {"enter", QORMfTracer::EnterLines},
             {">", QORMfTracer::EnterLines},
             {"leave", QORMfTracer::LeaveLines},
             {"<", QORMfTracer::LeaveLines}};

static QORString Variable(const char* name, const char* otherwise) {
  const char* value = QORGetEnv(name);
  return value ? value : otherwise;
}

// Never destroyed: the report at exit needs them.
const QORMfTracerSettings& QORMfTracerSettings::Get() {
  static const auto* settings = new QORMfTracerSettings;
  return *settings;
}

QORMfTracerSettings::QORMfTracerSettings()
    : channelLevel(QORGetEnv("QORMfTracer") != nullptr),
      pattern(Variable("QORMfTracer", "")),
      symbols(Variable("WSROOT", ".") + "/" + Variable("QORMfTracerSymbols", "Symbols")) {
  for (auto& choice : MODES)
    if (pattern == choice.text) mode = choice.mode;
  if (mode) pattern = "";
  if (mode == QORMfTracer::Profiled) std::atexit(QORMfTracer::TestCoverage);

  std::istringstream path(Variable("QORMfTracerPath", "").Characters());
  for (std::string folder; std::getline(path, folder, ':');)
    if (!folder.empty()) folders.push_back(folder);
}
