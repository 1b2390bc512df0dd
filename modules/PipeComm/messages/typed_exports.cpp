// The functions of xco.h for typed messages, with the two tables that they work on.
#include <memory>
#include <new>

#include "PipeComm/BigEndian.h"
#include "PipeComm/events/Event.h"
#include "PipeComm/messages/TypedMessage.h"
#include "PipeComm/messages/messages.h"
#include "PipeComm/messages/wire.h"
#include "PipeComm/traces.h"

using namespace qor::xco;

namespace {
struct Typed {
  enum { Absent = -1, TooSmall = -4, Malformed = -5, NoKind = -20, NoMemory = -21 };
};

constexpr int FileNumber = -1, OtherTransport = 2;

struct Tables {
  OutgoingArguments outgoing;
  std::unique_ptr<char[]> received;
  TypedMessage incoming;
};

Tables& GetTables() {
  static auto* tables = new Tables;
  return *tables;
}

void TraceAccess(const char* what, const char* application, const char* operation, int number) {
  if (qor::xco::IsTracing())
    Trace("[%5d]%s : %.8s %.8s %d\n", qor::ProcessNumber(), what, Name::Padded(application).Text(),
          Name::Padded(operation).Text(), number);
}

int Put(const char* application, const char* operation, int number, int type, const char* nature, const void* value,
        int size) {
  TraceAccess("put_arg", application, operation, number);
  if (type == XcoInt) size = sizeof(int);
  if (size < 0 || size > LongestSegment) return Typed::Absent;
  GetTables().outgoing.Put({number, type, nature, {static_cast<const char*>(value), std::size_t(size)}});
  return 0;
}

int Send(int kind, const char* application, const char* operation) {
  if (kind < 0 || kind > 6) return Typed::NoKind;
  if (kind == 0) return 0;
  std::string message = GetTables().outgoing.Encode();
  TypedMessage(message).Dump("XT0MSG");
  Trace("Longueur totale du message : %d\n", int(message.size()));
  if (kind == XcoOfCallback) return zcowri(message, false);
  if (kind > XcoTypedAsynchronous) return 0;
  int ignored = 0;  // the send tells that there is no connection
  xcoucou(application, &ignored);
  return zcosnd(application, operation, message, kind == XcoTypedSynchronous ? XcoSynchronous : XcoAsynchronous, false);
}

int Receive(int kind, const char* application, int& highest) {
  if (kind < 1 || kind > 4) return Typed::NoKind;
  int length = 0;
  auto read = [&](std::span<char> buffer) {
    return kind == XcoOfCallback ? zcorea(buffer, length) : zcorcv(application, buffer, length);
  };
  if (int status = read({}); status != 0 || length < 1) return status;
  std::unique_ptr<char[]> bytes(new (std::nothrow) char[length]);
  if (!bytes) return Typed::NoMemory;
  if (int status = read({bytes.get(), std::size_t(length)})) return status;
  GetTables() = Tables();
  TypedMessage message({bytes.get(), std::size_t(length)});
  if (!message.IsSound()) {
    Abandon(kind == XcoOfCallback ? Event::Current().link : FindInterlocutor(application), WrongContent);
    return Typed::Malformed;
  }
  GetTables() = {{}, std::move(bytes), message};
  highest = message.HighestNumber();
  message.Dump("xt0gmsg message");
  return 0;
}
}  // namespace

int xt0ttk(const int* mode) { return *mode == OtherTransport ? -1 : 0; }

int xt0ini(int* windowMode, const int* mode, int* ier) {
  int starter = 0;  // with or without one, the library runs
  *ier = xt0ttk(mode);
  return *ier == 0 ? xcoini(windowMode, &starter) : 0;
}

int xt0end(int* ier) { return *ier = 0; }

int xt0adec(const char* name, XcoCallback callback, int* ier) { return xcodec(name, callback, ier); }

int xt0ddec(const void*, int* ier) { return *ier = 0; }

int xt0opr(const char* operation, XcoCallback callback, int* ier) {
  xcoopr(operation, callback, ier);
  return 0;
}

int xt0ans(const char* peer, const char* operation, const char* handler, int* ier) {
  return xcoans(peer, operation, handler, ier);
}

int xt0apui(const char* application, const char* operation, int number, int type, int, const char* nature,
            const void* value, int size) {
  int integer = int(reinterpret_cast<std::intptr_t>(value));
  return Put(application, operation, number, type, nature, type == XcoInt ? &integer : value, size);
}

int xt0aput(const char* application, const char* operation, const int* number, const int* type, const int*,
            const char* nature, const void* value, const int* size, int* ier) {
  *ier = Put(application, operation, *number, *type, nature, value, *size);
  return 0;
}

int xt0fpui(const char* application, const char* operation, const void* data, int size) {
  return Put(application, operation, FileNumber, XcoChar, "FILEFILE", data, size);
}

int xt0fput(const char* application, const char* operation, const void* data, const int* size, int* ier) {
  *ier = xt0fpui(application, operation, data, *size);
  return 0;
}

int xt0agei(const char* application, const char* operation, int number, int* type, const void*, char* nature,
            const void** value, int* size) {
  TraceAccess("get_arg", application, operation, number);
  std::optional<Argument> argument = GetTables().incoming.Find(number);
  if (!argument) {
    Trace("get_arg -> arg. not found !\n");
    return Typed::Absent;
  }
  if (type) *type = argument->type;
  if (nature) argument->nature.CopyTo(nature);
  *value = argument->value.data();
  *size = int(argument->value.size());
  return 0;
}

int xt0aget(const char* application, const char* operation, const int* number, int* type, const void*, char* nature,
            const int* bufferSize, void* buffer, int* size, int* ier) {
  const void* value = nullptr;
  int room = *bufferSize;  // callers pass one variable for both sizes
  *ier = xt0agei(application, operation, *number, type, nullptr, nature, &value, size);
  if (*ier != 0 || room == 0) return 0;
  if (room < *size) {
    *ier = Typed::TooSmall;
    return 0;
  }
  std::copy_n(static_cast<const char*>(value), *size, static_cast<char*>(buffer));
  return 0;
}

int xt0fgei(const char* application, const char* operation, const void** value, int* size) {
  return xt0agei(application, operation, FileNumber, nullptr, nullptr, nullptr, value, size);
}

int xt0fget(const char* application, const char* operation, const int* bufferSize, void* buffer, int* size, int* ier) {
  return xt0aget(application, operation, &FileNumber, nullptr, nullptr, nullptr, bufferSize, buffer, size, ier);
}

int xt0msg(const int* kind, const char* application, const char* operation, int* ier) {
  *ier = Send(*kind, application, operation);
  return 0;
}

int xt0gmsg(const int* kind, const char* application, const char*, int* highest, int* ier) {
  *ier = Receive(*kind, application, *highest);
  return 0;
}
