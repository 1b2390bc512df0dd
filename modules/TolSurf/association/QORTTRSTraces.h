#pragma once
// The developers' trace of the tolerancing surfaces, on the channel "TTRS". Lines are indented by the operations that
// are under way.
#include "features/QORISpecObject.h"

class QORTTRSTraces {
 public:
  // A positive mode opens a level, a negative one closes it, 0 writes a plain line.
  static void TraceTTRS(const char* text, int mode);
  static void TraceTTRS(const char* text, int number, int mode);
  static void TraceTTRS(const char* text, QORUnicodeString value, int mode);
  static QORString GetTraceName(QORISpecObject_var feature);  // empty
};
