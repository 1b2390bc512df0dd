#pragma once
// Traces how long a scope takes: a line at its beginning and one at its end, indented by the scopes around it.
#include <memory>

#include "system/processes.h"
#include "system/text.h"

class QORMMUITimer {
 public:
  explicit QORMMUITimer(const QORString& name, const QORString& text = {});
  ~QORMMUITimer();
  QORMMUITimer(const QORMMUITimer&) = delete;

 private:
  QORString name, text;
  std::unique_ptr<QORTimer> timer;  // only while the trace is on
};
