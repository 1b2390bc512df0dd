#pragma once
// What the applications files hold: arrays of records, one for each declared name. A record of zeros is free.
#include "PipeComm/BigEndian.h"

namespace qor::xco {
struct NameBlock {
  char name[8], user[8];
  char GD;  // 'G' reachable from other hosts, 'L' not
  char OD;  // 'M' reachable by other users, 'm' not
  // 'X' or blank: whether it takes the calls that come from another host (G) or from this one (L), of the same user (U)
  // or of another (O). Of several applications with one name, the first has the right.
  char GU, GO, LU, LO;
  char R1, R2;
  char version[4];
  char blanks[228];
};

using HostBlock = char[256];  // ends at a NUL

struct fcorec {
  NameBlock names;
  HostBlock host;
  char zeros[1024];
  BigEndian port;
  char moreZeros[12];
};

static_assert(sizeof(NameBlock) == 256 && sizeof(fcorec) == 1552);

// Of the older generation, whose shared file holds fcorec. In both its files the port is little-endian.
struct fcorec_416 {
  char name[8];
  HostBlock host;
  char port[4];
};

static_assert(sizeof(fcorec_416) == 268);
}  // namespace qor::xco
