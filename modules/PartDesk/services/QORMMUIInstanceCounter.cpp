#include "PartDesk/services/QORMMUIInstanceCounter.h"

#include "system/traces.h"

static QORTrace& Trace() {  // counters report when the process ends
  static auto* trace = new QORTrace("MMUIcount", "Objects of the part workbench");
  return *trace;
}

static void Write(const std::string& line) { Trace().Put((line + "\n").c_str()); }

static int counters = 0;  // objects may go after them

QORMMUIInstanceCounter::QORMMUIInstanceCounter(const QORString& className) : className(className) { ++counters; }

void QORMMUIInstanceCounter::Add(QORBaseUnknown* instance) { alive[instance] = ++total; }

void QORMMUIInstanceCounter::Remove(QORBaseUnknown* instance) {
  if (counters)
    alive.erase(instance);
  else
    Write("an object goes after the counters");
}

QORMMUIInstanceCounter::~QORMMUIInstanceCounter() {
  --counters;
  if (!Trace().IsActive()) return;
  Write(className.Characters() + ": " + std::to_string(alive.size()) + " of " + std::to_string(total) + " left");
  for (auto& [instance, number] : alive) {
    instance->AddRef();
    Write(std::to_string(number) + ": " + instance->IsA() + ", " + std::to_string(instance->Release()) + " references");
  }
}
