#pragma once
// The state of the library is that of its process, so every test and every application in it is a process of its own.
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <vector>

#include "PipeComm/xco.h"

using namespace std::string_literals;
using Texts = std::vector<std::string>;

// Fails the test when its work does, or does not end. Must be made before this process uses the library.
class Process {
 public:
  explicit Process(const std::function<void()>& work);

  Process(Process&& other) : number(std::exchange(other.number, 0)) {}

  ~Process() { Join(); }

  void Join();
  void Kill();

 private:
  int number;
};

// Given by one process, awaited by another.
class Signal {
 public:
  Signal();
  ~Signal();
  void Give(int times = 1) const;
  void Await(int times = 1) const;

 private:
  int ends[2];
};

// Runs in a process whose working directory and home are a new folder, with all applications files in it.
void OnOwnSite(void (*test)());
#define SITE_TEST(suite, name)                  \
  static void suite##name();                    \
  TEST(suite, name) { OnOwnSite(suite##name); } \
  static void suite##name()

std::string Contents(const std::string& file);
void EnableTraces();

// ---- the exported functions, answering their status

template <class Function, class... Argument>
int Status(Function function, Argument... arguments) {
  int ier = 12345;
  function(arguments..., &ier);
  return ier;
}

int Declare(const char* name, int scope = XcoGlobal, const char* operation = nullptr);
int PortOf(const char* name);
int Call(const char* name, int scope = XcoGlobal, int* where = nullptr);
int Send(const char* application, const char* operation, const std::string& data, int mode, int continued = 0);
int Answer(const std::string& data, int continued = 0);
int Loop(int seconds = 0, int limit = -1);

using Reading = std::pair<int, std::string>;  // status and data
Reading Read();
Reading Receive(const char* application);
std::string Ask(const char* application, const char* operation, const std::string& data);  // or the status of a failure

// Registers the work as callback of the operation. Each call is also noted in Events, as "reason peer operation".
void On(
    const char* operation, std::function<void()> work = [] {});
void Echo();
Texts TakeEvents();

// ---- the other end, byte by byte

std::string Piece(const std::string& body);
std::string Segment(const std::string& kind, const std::string& operation, const std::string& data,
                    const std::string& trailer = "FINM");
inline const std::string Greeting =
    "\0\0\0\x0c"s
    "EXTERNE     ";

class Wire {
 public:
  explicit Wire(int socket) : socket(socket) {}

  Wire(Wire&& other) : socket(std::exchange(other.socket, -1)) {}

  ~Wire() { Close(); }

  static Wire To(int port);
  static Wire Accepted(const char* declared);  // has greeted, and the library has accepted it
  static Wire Called(const char* name);        // by the library, which knows it under the name

  void Send(const std::string& bytes) const;
  void EndSending() const;
  std::string Receive(std::size_t count) const;  // fewer when they do not come
  std::string Waiting() const;
  bool IsClosed() const;  // by the library, after whatever it sent
  void Close();

 private:
  int socket;
};

struct Listener {
  Listener();
  ~Listener();
  Wire Accept() const;
  int socket, port;
};
