#include "PipeComm/registry/operations.h"

#include <map>

namespace qor::xco {
namespace {
struct Operation {
  XcoCallback callback = nullptr;
  std::intptr_t userValue = 0;
};

struct Tables {
  std::map<Name, Operation> operations;
  std::map<std::pair<Name, Name>, Name> routes;
};

Tables& GetTables() {
  static auto* tables = new Tables;
  return *tables;
}

Operation Find(const Name& name) {
  auto found = GetTables().operations.find(name);
  return found == GetTables().operations.end() ? Operation() : found->second;
}
}  // namespace

std::intptr_t Handler::UserValue() const {
  Operation found = Find(operation);
  return found.callback == callback ? found.userValue : 0;
}

Handler HandlerOf(const Name& operation) { return {operation, Find(operation).callback}; }

void SetCallback(const Name& operation, XcoCallback callback, std::intptr_t userValue) {
  if (callback)
    GetTables().operations[operation] = {callback, userValue};
  else
    GetTables().operations.erase(operation);
}

void RouteAnswers(const Name& peer, const Name& operation, const Name& handler) {
  GetTables().routes[{peer, operation}] = handler;
}

Handler HandlerOfAnswer(const Name& peer, const Name& operation) {
  auto found = GetTables().routes.find({peer, operation});
  return found == GetTables().routes.end() ? Handler() : HandlerOf(found->second);
}
}  // namespace qor::xco
