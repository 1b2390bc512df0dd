#include "PipeComm/directory/remote_search.h"

#include <cstring>

#include "PipeComm/messages/messages.h"
#include "PipeComm/registry/peers.h"
#include "PipeComm/starting/starting.h"
#include "PipeComm/transport/connections.h"
#include "system/environment.h"

namespace qor::xco {
namespace {
struct SearchRequest {
  int number;
  char kind[4];  // "CALL" by scope, "FIND" by host and user
  BigEndian scope, two;
  char name[8], userWanted[8], user[8];
  HostBlock hostWanted;
  char zero;
  HostBlock host;
  char zeros[7];
};

struct SearchAnswer {
  int number;
  BigEndian status, port, two;
  HostBlock host;
  char zeros[8];
};

static_assert(sizeof(SearchRequest) == XcoSearchSize && sizeof(SearchAnswer) == XcoFoundSize);

constexpr Name SearchOperation = "XCOFCOLI";

std::string HostIn(const HostBlock& block) { return std::string(TextIn(block, sizeof block)); }

// ---- asking

SearchRequest RequestFor(const char* kind, const Name& name) {
  static int last = 0;
  SearchRequest request{};
  request.number = ++last;
  std::memcpy(request.kind, kind, sizeof request.kind);
  request.two = 2;
  name.CopyTo(request.name);
  Me().user.CopyTo(request.user);
  Me().host.copy(request.host, sizeof request.host);
  return request;
}

bool StartDirectory(const std::string& path) {
  const char *host = QORGetEnv("zalvo_xc0_rem_host"), *environment = QORGetEnv("zalvo_xc0_rem_env");
  std::string_view user = Me().user.Bytes();
  Program program{path, {"QK9XYCOM", std::string(user.substr(0, user.find(' ')))}};
  if (environment) program.arguments.push_back(std::string("ENV=") + environment);
  Name name = DirectoryName;
  zcoclo(name);  // one that answers no more
  return zcoexe(host ? host : LocalHost, program, 40, name, {}) == 0;
}

std::optional<Place> Ask(const SearchRequest& request) {
  const char* program = QORGetEnv("zalvo_xc0_rem_disp");
  auto send = [&] { return SendAndWait(DirectoryName, SearchOperation, BytesOf(request)) == 0; };
  if (!program || !(send() || (StartDirectory(program) && send()))) return {};
  SearchAnswer answer;
  int length = 0, status = zcorcv(DirectoryName, {reinterpret_cast<char*>(&answer), sizeof answer}, length);
  if (status != 0 || length != sizeof answer) {
    zcoclo(DirectoryName);
    return std::nullopt;
  }
  if (answer.status != 0) return {};
  return Place{HostIn(answer.host), answer.port};
}

// ---- answering

std::optional<Place> Search(const SearchRequest& request) {
  Pass pass;
  Identity caller{request.user, HostIn(request.host)};
  std::string_view kind(request.kind, sizeof request.kind);
  if (kind == "FIND") return xco_get_port(pass, request.name, {HostIn(request.hostWanted), request.userWanted}, caller);
  if (kind == "CALL" && IsScope(request.scope)) return xco_get_port(pass, request.name, request.scope, caller);
  return {};
}
}  // namespace

std::optional<Place> AskDirectory(const Name& name, int scope) {
  SearchRequest request = RequestFor("CALL", name);
  request.scope = scope;
  return Ask(request);
}

std::optional<Place> AskDirectory(const Name& name, const Wanted& wanted) {
  SearchRequest request = RequestFor("FIND", name);
  if (!wanted.user.IsBlank()) wanted.user.CopyTo(request.userWanted);
  wanted.host.copy(request.hostWanted, sizeof request.hostWanted);
  return Ask(request);
}

extern "C" int zcoFindAppl(void* requestBytes, void* answerBytes) {
  SearchRequest request;
  std::memcpy(&request, requestBytes, sizeof request);
  int scope = request.scope;  // the caller finds it in the order of this machine afterwards
  std::memcpy(static_cast<char*>(requestBytes) + offsetof(SearchRequest, scope), &scope, sizeof scope);
  std::optional<Place> found = Search(request);
  SearchAnswer answer{request.number, found ? 0 : -1, found ? found->port : -1, 2, {}, {}};
  if (found) found->host.copy(answer.host, sizeof answer.host);
  std::memcpy(answerBytes, &answer, sizeof answer);
  return 0;
}
}  // namespace qor::xco
