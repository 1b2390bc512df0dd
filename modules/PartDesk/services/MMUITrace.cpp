#include "PartDesk/services/MMUITrace.h"

void MMUITrace::DumpNow(std::ostringstream& message) {
  std::string text = message.str() + "\n";
  message.str("");
  Put(text.c_str());
}
