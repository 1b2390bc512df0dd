#pragma once
// Waits for all sockets of the library and has their events treated. Results are told in xco.h.
#include <sys/select.h>

namespace qor::xco {
int zconext(int seconds);
int zcodis();
int zcoloop(int seconds, int limit);
fd_set* xco_find_fdes(int& highest);
}  // namespace qor::xco
