#include "TolSurf/association/QORTTRSTraces.h"

#include <string>

#include "system/traces.h"

static QORTrace ttrsChannel("TTRS", "TolSurf", 0, "STDERR", 1024);
static int ttrsSwitch = 1;  // 0 silences the lines whatever the channel says
static int ttrsLevel = 0;   // operations under way

static void TraceTTRSPrint(const char* text, int mode) {
  if (!ttrsChannel.IsActive() || !ttrsSwitch) return;
  if (mode >= 0) ++ttrsLevel;
  std::string line(ttrsLevel > 0 ? 3 * ttrsLevel - 3 : 0, ' ');
  line += mode > 0 ? "IN  " : mode < 0 ? "OUT " : "    ";
  traput(ttrsChannel.GetHandle(), 2, (line + text + "\n").c_str());
  if (mode <= 0) --ttrsLevel;
}

void QORTTRSTraces::TraceTTRS(const char* text, int mode) { TraceTTRSPrint(text, mode); }

void QORTTRSTraces::TraceTTRS(const char* text, int number, int mode) {
  if (ttrsChannel.IsActive()) TraceTTRSPrint((std::string(text) + " " + std::to_string(number)).c_str(), mode);
}

void QORTTRSTraces::TraceTTRS(const char* text, QORUnicodeString value, int mode) {
  if (ttrsChannel.IsActive()) TraceTTRSPrint((std::string(text) + " " + value.ToUtf8()).c_str(), mode);
}

QORString QORTTRSTraces::GetTraceName(QORISpecObject_var) { return {}; }
