#include "PartVerbs/services/QORMcoPerfTimer.h"

#include "PartVerbs/services/traces.h"

static int runningTimers = 0;

QORMcoPerfTimer::QORMcoPerfTimer(const char* label) {
  if (!mcoPerfoTrace.IsActive()) return;
  this->label = label;
  indentation.assign(runningTimers++, ' ');
  QORMcoTraceLine(mcoPerfoTrace, indentation, "--->", label, " : Start");
  timer = std::make_unique<QORTimer>();
  timer->Start();
}

int QORMcoPerfTimer::Stop() {
  if (!timer) return 0;
  --runningTimers;
  QORMcoTraceLine(mcoPerfoTrace, indentation, "<---", label, " : Elapsed time : ", timer->GetElapsedTime(), " ms");
  timer.reset();
  return 0;
}
