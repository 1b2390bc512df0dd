// Messages between two processes over the loopback address, against plain sockets that carry the same bytes with one
// call for each message. A stream is notices one after the other; an exchange is a request and its answer.
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <string>

#include "PipeComm/xco.h"
#include "system/places.h"
#include "system/sockets.h"

namespace sockets = qor::sockets;

// Both send the data from the same place in a whole segment: how fast a processor copies depends on the addresses.
static std::string segment;
static char* data;

static void MakeSegment(std::size_t size) {
  constexpr int Before = 26, After = 8;
  segment.assign(Before + size + After, 'x');
  data = &segment[Before];
}

// Lasts until the peer has read all and ended.
template <class Serve, class Connect, class Step, class Close>
static void Measure(benchmark::State& state, Serve serve, Connect connect, Step step, Close close) {
  int server = fork();
  if (server == 0) {
    serve();
    _exit(0);
  }
  connect();
  for (auto left = state.max_iterations; auto _ : state) {
    benchmark::DoNotOptimize(_);
    if (!step()) state.SkipWithError("a message was lost");
    if (--left == 0) {
      close();
      waitpid(server, nullptr, 0);
    }
  }
  state.SetItemsProcessed(state.iterations());
  state.SetBytesProcessed(state.iterations() * state.range(0));
}

static void Library(benchmark::State& state, int mode) {
  static int size, length, ier;
  static const int last = 0, forever = -1;
  MakeSegment(size = int(state.range(0)));
  setenv("zalvo_xc0_appli", (qor::UserFolder("bench") + "/applications").c_str(), 1);
  XcoCallback onData = [](int* reason, const char*, const char*, std::intptr_t) {
    xcorea(&size, data, &length, &ier);
    if (*reason == XcoMessage) xcowri(data, &size, &last, &ier);
  };
  XcoCallback onEnd = [](int* reason, const char*, const char*, std::intptr_t) {
    if (*reason == XcoClosed) _exit(0);
  };
  auto serve = [&] {
    xcoopr("DATA    ", onData, &ier);
    xcodec("SERVER  ", onEnd, &ier);
    xcoloop(&forever, &forever, &ier);
  };
  auto connect = [] {
    for (xcoucou("SERVER  ", &ier); ier != 0; xcoucou("SERVER  ", &ier)) usleep(1000);
  };
  auto step = [&] {
    xcosnd("SERVER  ", "DATA    ", data, &size, &mode, &last, &ier);
    if (mode == XcoSynchronous) xcorcv("SERVER  ", "DATA    ", &size, data, &length, &ier);
    return ier == 0;
  };
  Measure(state, serve, connect, step, [] { xcoclo("SERVER"); });
}

static void Plain(benchmark::State& state, int mode) {
  MakeSegment(state.range(0));
  int listening = sockets::Open(), socket = -1;
  sockets::Bind(listening, 0, sockets::ThisHost);
  sockets::Listen(listening, 1);
  auto sendOne = [&] { return send(socket, segment.data(), segment.size(), 0) == long(segment.size()); };
  auto receiveOne = [&] { return recv(socket, segment.data(), segment.size(), MSG_WAITALL) == long(segment.size()); };
  auto serve = [&] {
    sockets::SendAtOnce(socket = sockets::Accept(listening));
    while (receiveOne())
      if (mode == XcoSynchronous) sendOne();
  };
  auto connect = [&] {
    sockets::SendAtOnce(socket = sockets::Open());
    sockets::Connect(socket, sockets::ThisHost, sockets::BoundPort(listening));
  };
  auto step = [&] { return sendOne() && (mode != XcoSynchronous || receiveOne()); };
  Measure(state, serve, connect, step, [&] {
    close(socket);
    close(listening);
  });
}

static void Sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->Arg(64)->Arg(1'000'000)->UseRealTime()->MinTime(0.3)->Repetitions(7)->ReportAggregatesOnly();
}

BENCHMARK_CAPTURE(Library, Stream, XcoAsNotice)->Apply(Sizes);
BENCHMARK_CAPTURE(Plain, Stream, XcoAsNotice)->Apply(Sizes);
BENCHMARK_CAPTURE(Library, Exchange, XcoSynchronous)->Apply(Sizes);
BENCHMARK_CAPTURE(Plain, Exchange, XcoSynchronous)->Apply(Sizes);
