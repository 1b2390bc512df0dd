#include "commands/history/QORRecord.h"

QORRecord* QORRecord::GetMain() {
  static QORRecord record;
  return &record;
}
