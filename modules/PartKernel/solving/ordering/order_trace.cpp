#include "PartKernel/solving/ordering/order_trace.h"

#include "features/QORISpecObject.h"
#include "system/environment.h"
#include "system/files.h"

static std::string Variable(const char* name) {
  const char* value = QORGetEnv(name);
  return value ? value : "";
}

bool OrderTrace::IsOn() { return Variable("SOLVER_TRACE_ON").starts_with("yes"); }

OrderTrace::OrderTrace(const char* name, const char* suffix) {
  std::string path = Variable("SOLVER_TRACE_FILE") + suffix;
  if (path == suffix) {
    QORString folder;
    QORGetTempDirectory(folder);
    path = std::string(folder) + "/" + name;
  }
  file.open(path, Variable("SOLVER_OUT_CONC") == "yes" ? std::ios::app : std::ios::trunc);
}

std::string OrderTrace::NameOf(const QORBaseUnknown_var& object) {
  constexpr std::size_t longest = 45;
  if (!object) return "NULL_var";
  QORISpecObject_var feature = object;
  std::string name = feature ? feature->GetName().ToUtf8() : std::string("Instance of a ") + object->GetImpl()->IsA();
  return name.substr(0, longest);
}
