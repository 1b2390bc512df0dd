#pragma once
// Meeting programs that know only the older applications files. "zalvo_xc0_416mode" says how far this process does.
#include "PipeComm/directory/search.h"

namespace qor::xco {
enum class Compatibility {
  Off,
  On,         // "on": declares in the files of both generations, and searches the older ones first
  Exclusive,  // "exclusive": the older files alone
  Client      // "client": only searches them, first
};
Compatibility GetCompatibility();

// The application to call: one on this host, else one anywhere.
std::optional<Place> xco_gprt_416(Pass&, const Name&);
// The live declaration that one of this scope would meet.
std::optional<Place> xco_gprt_416(Pass&, const Name&, int scope);
bool WriteOlderRecord(Pass&, const Name&, int scope, int port);
}  // namespace qor::xco
