#pragma once
// Connecting to an application, which then is an interlocutor under its name. Results are told in xco.h.
#include "PipeComm/directory/search.h"

namespace qor::xco {
int zcocall(const Name&, int scope, int& where);
int zcofind(const Name&, const Wanted&, Name& knownAs);
int zcocport(const std::string& host, int port, const Name&);
}  // namespace qor::xco
