#pragma once
// Who may reach whom: the rights that a declaration gets, and the record that a caller may use.
#include <optional>

#include "PipeComm/directory/Pass.h"
#include "PipeComm/xco.h"

namespace qor::xco {
inline bool IsScope(int scope) { return scope >= XcoGlobal && scope <= XcoGlobalShared; }

inline bool IsLocal(int scope) { return scope == XcoLocal || scope == XcoLocalShared; }

inline bool IsShared(int scope) { return scope == XcoLocalShared || scope == XcoGlobalShared; }

struct Identity {
  Name user;
  std::string host;
};

const Identity& Me();

struct Place {
  std::string host;
  int port;
  int file = BothFiles;  // that tells of it
  int where = XcoElsewhere;
};

XcoWhere Where(bool sameUser, bool sameHost);

struct Wanted {
  std::string host;  // empty: any
  Name user;         // blank: any
};

std::optional<Place> xco_get_port(Pass&, const Name&, int scope, const Identity& caller);
std::optional<Place> xco_get_port(Pass&, const Name&, const Wanted&, const Identity& caller);

// The block of a declaration by this process, with all rights that its scope asks for.
NameBlock BlockFor(const Name&, int scope);
// Takes from it what live records have already; false when no right is left.
bool ClaimRights(Pass&, NameBlock&, int scope);
}  // namespace qor::xco
