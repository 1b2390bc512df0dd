#pragma once
// Programs started from here, functions of libraries found by name, time and the numeric locale.
#include <chrono>
#include <optional>
#include <string>

enum QORLibStatus { QORLibSuccess = 0, QORLibError = 1 };

// Starts a program without a shell; the arguments begin with its name and end with null. With wait, the exit status is
// that of the ended program (128 + the signal that killed it). A missing program is an error.
QORLibStatus QORStartProcess(const char* program, char* const* arguments, int wait, int* process, int* exitStatus);

namespace qor {
int ProcessNumber();
// Of a program that was started without wait and has ended, or ends within the milliseconds. It is told once.
std::optional<int> TakeExitStatus(int process, int milliseconds = 0);

// Libraries that can be unloaded again, named "X" or "X.dll"; null when missing.
void* OpenLibrary(const char* library);
void* FindEntry(void* library, const char* entry);
int CloseLibrary(void* library);  // 0 when done
}  // namespace qor

// The function of a library named "X" or "X.dll", null when one of both is missing. The library stays loaded.
void* QORGetEntryPoint(const char* library, const char* entry, const char* path = nullptr, int = 1, int = 1);

void QORSleep(int milliseconds);

class QORTimer {
 public:
  void Start();
  void Stop();
  double GetElapsedTime() const;  // milliseconds from start to stop, or to now while it runs

 private:
  using Clock = std::chrono::steady_clock;
  Clock::time_point start, end;
  bool running = false;
};

namespace qor {
// While this lives, numbers in texts have a decimal point, whatever the user's locale.
class EnglishNumbers {
 public:
  EnglishNumbers();
  ~EnglishNumbers();
  EnglishNumbers(const EnglishNumbers&) = delete;
  EnglishNumbers& operator=(const EnglishNumbers&) = delete;

 private:
  std::string before;
};
}  // namespace qor
