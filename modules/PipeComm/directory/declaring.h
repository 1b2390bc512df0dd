#pragma once
// Declaring a name: the process listens for it and says so in the applications file. Results are told in xco.h.
#include "PipeComm/registry/operations.h"

namespace qor::xco {
int zcodec(const Name&, XcoCallback);
int zcogdec(const Name&, int scope, const Name& operation);
int zcodport(const Name&, const Name& operation, int port, bool record, int scope);

// Erases the records of this process, and all stale ones. Runs at its exit.
void xco_clean_fco();
}  // namespace qor::xco
