#pragma once
// Decides about each object offered to an agent, which shows it as its value meanwhile. Asked often: keep it cheap.
#include "commands/QORAcquisitionAgent.h"

class QORAcquisitionFilter {
 public:
  virtual ~QORAcquisitionFilter() = default;
  virtual int GetStatus() = 0;  // 1 accepts, 0 refuses
  QORAcquisitionAgent* GetCommand() const { return agent; }

 private:
  friend class QORPathElementAgent;
  QORAcquisitionAgent* agent = nullptr;
};
