#pragma once
// Tells developers which objects of a class are left at the end of the process.
#include <map>

#include "system/component.h"
#include "system/text.h"

class QORMMUIInstanceCounter {
 public:
  explicit QORMMUIInstanceCounter(const QORString& className);
  ~QORMMUIInstanceCounter();
  QORMMUIInstanceCounter(const QORMMUIInstanceCounter&) = delete;
  void Add(QORBaseUnknown* instance);
  void Remove(QORBaseUnknown* instance);

  int GetLiveCount() const { return int(alive.size()); }

 private:
  QORString className;
  int total = 0;
  std::map<QORBaseUnknown*, int> alive;  // with their numbers
};
