#include "PartDesk/services/QORMMUITimer.h"

#include "PartDesk/services/MMUITrace.h"

static int depth = 0;

static void Write(const char* arrow, const QORString& name, const QORString& text, const std::string& end) {
  std::string line = std::string(depth - 1, ' ') + arrow + name.Characters() + " " + text.Characters() + end;
  timerTrace(line.c_str());
}

QORMMUITimer::QORMMUITimer(const QORString& name, const QORString& text) : name(name), text(text) {
  ++depth;
  if (!timerTrace.IsActive()) return;
  timer = std::make_unique<QORTimer>();
  timer->Start();
  Write("-->", name, text, "");
}

QORMMUITimer::~QORMMUITimer() {
  if (timer) Write("<--", name, text, " " + std::to_string(timer->GetElapsedTime()) + "ms");
  --depth;
}
