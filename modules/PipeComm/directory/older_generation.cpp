#include "PipeComm/directory/older_generation.h"

#include "system/environment.h"

namespace qor::xco {
// These records have no rights. In the shared file this before the host says that it is for that host alone.
static constexpr std::string_view ThisHostOnly = "GLOBALMU:";

Compatibility GetCompatibility() {
  static const Compatibility mode = [] {
    std::string_view text = TextIn(QORGetEnv("zalvo_xc0_416mode"), 16);
    using enum Compatibility;
    return text == "on" ? On : text == "exclusive" ? Exclusive : text == "client" ? Client : Off;
  }();
  return mode;
}

static std::string HostFor(int scope) { return std::string(scope == XcoLocalShared ? ThisHostOnly : "") + Me().host; }

static int FileFor(int scope) { return IsShared(scope) ? SharedFile : UserFile; }

static bool IsHere(const LiveRecord& record) {
  return record.host == Me().host || record.host == HostFor(XcoLocalShared);
}

static Place PlaceOf(const LiveRecord& record) {
  bool here = IsHere(record);
  return {here ? Me().host : record.host, record.port, record.file, Where(record.file == UserFile, here)};
}

std::optional<Place> xco_gprt_416(Pass& pass, const Name& name) {
  std::vector<LiveRecord> here, elsewhere;
  for (const LiveRecord& record : pass.Find(name, BothFiles))
    if (IsHere(record) || !record.host.starts_with(ThisHostOnly)) (IsHere(record) ? here : elsewhere).push_back(record);
  if (!here.empty()) return PlaceOf(here[here.size() > 1]);  // older programs prefer the second too
  if (!elsewhere.empty()) return PlaceOf(elsewhere[0]);
  return {};
}

std::optional<Place> xco_gprt_416(Pass& pass, const Name& name, int scope) {
  for (const LiveRecord& record : pass.Find(name, FileFor(scope)))
    if (!IsLocal(scope) || record.host == HostFor(scope)) return PlaceOf(record);
  return {};
}

bool WriteOlderRecord(Pass& pass, const Name& name, int scope, int port) {
  pass.Erase(FileFor(scope), port, HostFor(scope));
  return pass.Write(FileFor(scope), BlockFor(name, scope), HostFor(scope), port, IsShared(scope) ? 2 : 1);
}
}  // namespace qor::xco
