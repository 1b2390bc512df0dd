#include "commands/QORRecord.h"

QORRecord* QORRecord::GetMain() {
  static QORRecord record;
  return &record;
}
