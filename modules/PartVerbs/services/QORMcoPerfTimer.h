#pragma once
// Tells on the channel "McoPerfo" how long a scope takes, indented by the scopes around it.
#include <memory>
#include <string>

#include "system/processes.h"

class QORMcoPerfTimer {
 public:
  explicit QORMcoPerfTimer(const char* label);

  ~QORMcoPerfTimer() { Stop(); }

  QORMcoPerfTimer(const QORMcoPerfTimer&) = delete;

  int Stop();  // 0; a second call does nothing

 private:
  std::unique_ptr<QORTimer> timer;  // only while the channel is on
  std::string label, indentation;
};
