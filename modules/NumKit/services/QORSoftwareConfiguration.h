#pragma once
// Algorithms change from one level of the software to the next. What was computed at an earlier level can be computed
// the same way again: it remembers a configuration, that is the modifications known by then and their levels.
#include <vector>

#include "system/component.h"

// One change of an algorithm; its owner keeps it in a static object.
class QORSoftwareModification {
 public:
  QORSoftwareModification(const GUID& identifier, short currentLevel);
  static const QORSoftwareModification* GetModification(const GUID& identifier);  // null when it is not known

  const GUID* GetModificationId() const { return &identifier; }

  short GetCurrentLevel() const { return currentLevel; }

 private:
  GUID identifier;
  short currentLevel;
};

class QORSoftwareConfiguration {
 public:
  QORSoftwareConfiguration() = default;  // of the running software: gathers the modifications that are used
  QORSoftwareConfiguration(const char* data, int length, int);  // a stored one

  void AddModification(const QORSoftwareModification& modification);  // a stored one stays as it is

  int GetModificationNb() const { return int(records.size()); }

  short GetModificationLevel(const QORSoftwareModification& modification) const;  // 0 when it was not known
  int IsSupported() const;                           // this software knows all of it, at that level or a later one
  void Stream(char*& data, int& length, int) const;  // a new array for the caller, null when there are no modifications

 private:
  struct Record {
    GUID identifier;
    short level;
  };

  const Record* Find(const GUID& identifier) const;

  bool current = true;
  std::vector<Record> records;
};

// The modification of the geometric kernel itself.
const QORSoftwareModification* GetZRKSoftwareModification();
void QORZRKUpdateConfiguration(QORSoftwareConfiguration* configuration, char* = nullptr);
short GetZRKLevel(QORSoftwareConfiguration* configuration, char* = nullptr);
