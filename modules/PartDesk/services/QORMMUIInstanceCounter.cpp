#include "PartDesk/services/QORMMUIInstanceCounter.h"

#include "PartDesk/services/MMUITrace.h"

static int counters = 0;  // objects may go after them

QORMMUIInstanceCounter::QORMMUIInstanceCounter(const QORString& className) : className(className) { ++counters; }

void QORMMUIInstanceCounter::Add(QORBaseUnknown* instance) { alive[instance] = ++total; }

void QORMMUIInstanceCounter::Remove(QORBaseUnknown* instance) {
  if (counters)
    alive.erase(instance);
  else
    countTrace("an object goes after the counters");
}

QORMMUIInstanceCounter::~QORMMUIInstanceCounter() {
  --counters;
  if (!countTrace.IsActive()) return;
  countTrace(className.Characters().c_str(), ": ", GetLiveCount(), " of ", total, " left");
  for (auto& [instance, number] : alive) {
    instance->AddRef();
    int references = int(instance->Release());
    countTrace(number, ": ", references, " references, ", instance->IsA());
  }
}
