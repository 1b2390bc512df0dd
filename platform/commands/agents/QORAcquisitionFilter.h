#pragma once
// Decides about each object offered to an agent, which shows it as its value meanwhile. Asked often: keep it cheap.
#include "commands/agents/QORAcquisitionAgent.h"

class QORPathElementAgent;

class QORAcquisitionFilter {
 public:
  virtual ~QORAcquisitionFilter() = default;
  virtual int GetStatus() = 0;  // 1 accepts, 0 refuses

  QORPathElementAgent* GetCommand() const { return agent; }

 private:
  friend class QORPathElementAgent;
  QORPathElementAgent* agent = nullptr;
};
