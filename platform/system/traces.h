#pragma once
// Trace channels for developers. Channels of one name share one switch; the variable "QORTraces" lists the names that
// are on from the start, e.g. "MFTRACE,MMUI", or "all".
#include <functional>
#include <string>

enum QORTraMode { QORTraModeDefault = 0 };

namespace qor {
// Everything that channels write passes the sink when there is one, instead of standard error or a file.
using TraceSink = std::function<void(const char* channel, const char* text)>;
void SetTraceSink(TraceSink);
}  // namespace qor

class QORTrace {
 public:
  QORTrace(const char* name, const char* description = "", int mode = 0, const char* output = "STDERR",
           int size = 1024);

  int IsActive() const { return *active; }

  void Activate() { *active = 1; }

  void Unactivate() { *active = 0; }

  void Put(const char* text);  // writes when the channel is on

  // What traput takes and what copies of the channel share.
  int GetHandle() const { return handle; }

  int GetLevel() const { return level; }

 protected:
  int handle;
  int level;
  int* active;
};

// Opens a channel: the holder receives the address of its switch. Answers the handle for traput.
int traopen(const char* name, int level, int** holder, const char* output, int mode, const char* description);
// Writes the text, whatever the switch says: callers test it before they compose a text.
void traput(int handle, int level, const char* text);
// The same with a number behind the text: a whole one, one in hexadecimal, a broken one. The end character follows.
void _traputl(int handle, int level, const char* text, int value, char end);
void _traputx(int handle, int level, const char* text, long value, char end);
void _traputf(int handle, int level, const char* text, float value, char end);

// 1 when this runs at a developer's, that is with the variable "QORDevelopment" set.
int QORDevelopmentStage(int);
