#include "PipeComm/directory/search.h"

#include <cstring>

#include "PipeComm/transport/connections.h"
#include "system/environment.h"

namespace qor::xco {
static constexpr char Granted = 'X';

const Identity& Me() {
  static const auto* me = new Identity{Name::Padded(UserName().c_str()), HostName()};
  return *me;
}

namespace {
// The four kinds of caller, each with the right that lets it in.
struct Relation {
  bool sameUser, sameHost;
  char NameBlock::*right;
  XcoWhere where;

  bool IsWithin(int scope) const {
    return scope != XcoUnlisted && (sameUser || IsShared(scope)) && (sameHost || !IsLocal(scope));
  }
};

constexpr Relation relations[] = {{true, true, &NameBlock::LU, XcoHere},
                                  {true, false, &NameBlock::GU, XcoElsewhere},
                                  {false, true, &NameBlock::LO, XcoOtherUserHere},
                                  {false, false, &NameBlock::GO, XcoOtherUserElsewhere}};

const Relation& RelationOf(bool sameUser, bool sameHost) { return relations[2 * !sameUser + !sameHost]; }
}  // namespace

XcoWhere Where(bool sameUser, bool sameHost) { return RelationOf(sameUser, sameHost).where; }

std::optional<Place> xco_get_port(Pass& pass, const Name& name, int scope, const Identity& caller) {
  for (const LiveRecord& record : pass.Find(name, IsShared(scope) ? BothFiles : UserFile)) {
    bool sameUser = record.file == UserFile || record.names.user == caller.user;
    const Relation& relation = RelationOf(sameUser, record.host == caller.host);
    if (relation.IsWithin(scope) && record.names.*relation.right == Granted)
      return Place{record.host, record.port, record.file, relation.where};
  }
  return {};
}

std::optional<Place> xco_get_port(Pass& pass, const Name& name, const Wanted& wanted, const Identity& caller) {
  for (const auto& [names, host, port, file] : pass.Find(name, BothFiles)) {
    bool allowed = (names.user == caller.user || names.OD == 'M') && (host == caller.host || names.GD == 'G');
    bool fits = (wanted.host.empty() || host == wanted.host) && (wanted.user.IsBlank() || names.user == wanted.user);
    if (allowed && fits) return Place{host, port, file};
  }
  return {};
}

NameBlock BlockFor(const Name& name, int scope) {
  NameBlock block;
  std::memset(&block, ' ', sizeof block);
  name.CopyTo(block.name);
  Me().user.CopyTo(block.user);
  block.GD = IsLocal(scope) ? 'L' : 'G';
  block.OD = IsShared(scope) ? 'M' : 'm';
  for (const Relation& relation : relations)
    if (relation.IsWithin(scope)) block.*relation.right = Granted;
  std::memcpy(block.version, "V001", sizeof block.version);
  return block;
}

static void Yield(NameBlock& block, const LiveRecord& record, char NameBlock::*right) {
  if (record.names.*right == Granted) block.*right = ' ';
}

static void YieldToOtherUsers(Pass& pass, NameBlock& block, int scope) {
  for (const LiveRecord& record : pass.Find(block.name, SharedFile)) {
    bool mine = record.names.user == Me().user;
    if (scope == XcoLocalShared ? record.host == Me().host : mine) Yield(block, record, &NameBlock::LO);
    Yield(block, record, &NameBlock::GO);
    if (scope == XcoGlobalShared && mine && block.GO != Granted) break;
  }
}

bool ClaimRights(Pass& pass, NameBlock& block, int scope) {
  if (IsShared(scope)) YieldToOtherUsers(pass, block, scope);
  for (const LiveRecord& record : pass.Find(block.name, UserFile)) {
    Yield(block, record, &NameBlock::GU);
    if (record.host == Me().host) Yield(block, record, &NameBlock::LU);
  }
  return std::ranges::any_of(relations, [&](const Relation& relation) { return block.*relation.right == Granted; });
}
}  // namespace qor::xco
