#include "LinkageSim/checks/SimuTrace.h"

#include <string>

#include "system/traces.h"

static QORTrace always("SIMUTRACE1", "Traces activated at all time", 0, "STDOUT", 1024);
static QORTrace onDemand("SIMUTRACE2", "Traces are unactivated and on the STDERR", 0, "STDERR", 1024);

SimuTrace::SimuTrace(const char* type, const char* operation) {
  if (onDemand.IsActive()) onDemand.Put(("\n" + std::string(type) + "::" + operation + " --> debut").c_str());
}

SimuTrace::~SimuTrace() {
  if (onDemand.IsActive()) onDemand.Put("--> fin");
}
