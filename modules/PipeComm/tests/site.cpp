#include "PipeComm/tests/site.h"

#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <deque>
#include <filesystem>
#include <fstream>

#include "system/files.h"
#include "system/sockets.h"

namespace sockets = qor::sockets;

Process::Process(const std::function<void()>& work) {
  std::fflush(nullptr);
  if ((number = fork())) return;
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  alarm(120);
  work();
  std::exit(testing::Test::HasFailure());
}

void Process::Join() {
  int status = 0;
  if (number) waitpid(std::exchange(number, 0), &status, 0);
  EXPECT_EQ(status, 0) << "a process failed";
}

void Process::Kill() {
  kill(number, SIGKILL);
  waitpid(std::exchange(number, 0), nullptr, 0);
}

Signal::Signal() { EXPECT_EQ(pipe(ends), 0); }

Signal::~Signal() {
  close(ends[0]);
  close(ends[1]);
}

void Signal::Give(int times) const { EXPECT_EQ(write(ends[1], std::string(times, '!').data(), times), times); }

void Signal::Await(int times) const {
  for (char one; times-- > 0;) ASSERT_EQ(read(ends[0], &one, 1), 1);
}

void OnOwnSite(void (*test)()) {
  std::string folder = "/tmp/test-site-XXXXXX";
  ASSERT_TRUE(mkdtemp(folder.data()));
  Process([&] {
    std::filesystem::current_path(folder);
    setenv("HOME", folder.c_str(), 1);
    setenv("zalvo_xc0_appli_416", "older", 1);
    unsetenv("zalvo_xc0_appli");
    test();
  }).Join();
  std::filesystem::remove_all(folder);
}

std::string Contents(const std::string& file) { return qor::ReadFile(file.c_str()); }

void EnableTraces() { std::ofstream("XCO_Debug.dbg"); }

// ---- the exported functions

int Declare(const char* name, int scope, const char* operation) { return Status(xcogdec, name, &scope, operation); }

int PortOf(const char* name) {
  int port = 0;
  return Status(xc0gport, name, &port) == 0 ? port : 0;
}

int Call(const char* name, int scope, int* where) {
  int ignored = 0;
  return Status(xcocall, name, &scope, where ? where : &ignored);
}

int Send(const char* application, const char* operation, const std::string& data, int mode, int continued) {
  int length = int(data.size());
  return Status(xcosnd, application, operation, data.data(), &length, &mode, &continued);
}

int Answer(const std::string& data, int continued) {
  int length = int(data.size());
  return Status(xcowri, data.data(), &length, &continued);
}

int Loop(int seconds, int limit) { return Status(xcoloop, &seconds, &limit); }

template <class Reader>
static Reading ReadWith(Reader reader) {
  int size = 0, length = 0;
  if (int status = reader(&size, nullptr, &length)) return {status, ""};
  std::string data(size = length, '?');
  int status = reader(&size, data.data(), &length);
  return {status, data.substr(0, length)};
}

Reading Read() {
  return ReadWith([](int* size, char* data, int* length) { return Status(xcorea, size, data, length); });
}

Reading Receive(const char* application) {
  return ReadWith(
      [&](int* size, char* data, int* length) { return Status(xcorcv, application, "ANY     ", size, data, length); });
}

std::string Ask(const char* application, const char* operation, const std::string& data) {
  int status = Send(application, operation, data, XcoSynchronous);
  return status ? std::to_string(status) : Receive(application).second;
}

static Texts events;

void On(const char* operation, std::function<void()> work) {
  static std::deque<std::function<void()>> works;
  auto callback = [](int* reason, const char* peer, const char* operation, std::intptr_t work) {
    events.push_back(std::to_string(*reason) + " " + std::string(peer, 8) + " " + std::string(operation, 8));
    (*reinterpret_cast<std::function<void()>*>(work))();
  };
  Status(xcodcb, operation, +callback, reinterpret_cast<std::intptr_t>(&works.emplace_back(work)));
}

void Echo() { Answer(Read().second); }

Texts TakeEvents() { return std::exchange(events, {}); }

// ---- the other end

std::string Piece(const std::string& body) {
  std::size_t size = body.size();
  return std::string{char(size >> 24), char(size >> 16), char(size >> 8), char(size)} + body;
}

std::string Segment(const std::string& kind, const std::string& operation, const std::string& data,
                    const std::string& trailer) {
  return Piece("V001" + kind) + Piece(operation) + (kind == "NO" ? "" : Piece(data) + Piece(trailer));
}

Wire Wire::To(int port) {
  int socket = sockets::Open();
  EXPECT_EQ(sockets::Connect(socket, sockets::ThisHost, port) | sockets::SendAtOnce(socket), 0);
  return Wire(socket);
}

Wire Wire::Accepted(const char* declared) {
  Wire wire = To(PortOf(declared));
  wire.Send(Greeting);
  EXPECT_EQ(Loop(5, 1), 1);
  TakeEvents();
  return wire;
}

Wire Wire::Called(const char* name) {
  Listener listener;
  EXPECT_EQ(Status(xc0cport, "$LOCAL", listener.port, name), 0);
  return listener.Accept();
}

void Wire::Send(const std::string& bytes) const { sockets::Send(socket, bytes.data(), bytes.size()); }

void Wire::EndSending() const { shutdown(socket, SHUT_WR); }

std::string Wire::Receive(std::size_t count) const {
  std::string bytes(count, 0);
  std::size_t done = 0;
  for (long got; done < count && !sockets::Wait({socket}, sockets::For::Reading, 5).empty(); done += got)
    if ((got = sockets::Receive(socket, &bytes[done], count - done)) <= 0) break;
  return bytes.substr(0, done);
}

std::string Wire::Waiting() const { return Receive(sockets::BytesWaiting(socket)); }

bool Wire::IsClosed() const {
  while (!sockets::Wait({socket}, sockets::For::Reading, 5).empty())
    if (sockets::Receive(socket, nullptr, 1 << 16) <= 0) return true;
  return false;
}

void Wire::Close() {
  if (socket >= 0) sockets::Close(std::exchange(socket, -1));
}

Listener::Listener() : socket(sockets::Open()) {
  EXPECT_EQ(sockets::Bind(socket, 0, sockets::ThisHost), 0);
  EXPECT_EQ(sockets::Listen(socket, 10), 0);
  port = sockets::BoundPort(socket);
}

Listener::~Listener() { sockets::Close(socket); }

Wire Listener::Accept() const {
  int accepted = sockets::Accept(socket);
  sockets::SendAtOnce(accepted);
  return Wire(accepted);
}
