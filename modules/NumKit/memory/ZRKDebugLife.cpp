#include "NumKit/memory/ZRKDebugLife.h"

#include <iostream>
#include <map>

#include "NumKit/memory/QORCGAMEM.h"

int ZRKDebugLife::_DebugUseCountStatus = -1;

namespace {
struct Use {
  int count;
  const void *pointed, *pointing;  // interfaces
};

// Objects are deleted until the very end of the process: these outlive them.
auto& uses = *new std::map<std::pair<const void*, const void*>, Use>;  // by pointed and pointing object
auto& interfaces = *new std::map<const void*, int>;                    // uses in which they take part

void Complain(const char* what) {
  std::cout << "**qorjwdel** " << what << " " << std::endl;
  qorjwdel();
}

void Leave(const void* anInterface, const char* complaint) {
  auto found = interfaces.find(anInterface);
  if (found == interfaces.end()) return Complain(complaint);
  if (--found->second == 0) interfaces.erase(found);
}
}  // namespace

int ZRKDebugLife::GetDebugStatus() {
  if (_DebugUseCountStatus < 0) {
    QORCGAMEM::ReadSettings();
    _DebugUseCountStatus = QORCGAMEM::DetectUseCountStillUsedAtDelete;
  }
  return _DebugUseCountStatus;
}

bool ZRKDebugLife::IsInterfaceUsed(const void* address) { return interfaces.count(address) != 0; }

void ZRKDebugLife::AddReference(QORZRKObject* pointed, QORIZRKObject* pointedInterface, QORZRKObject* pointing,
                                QORIZRKObject* pointingInterface) {
  if (GetDebugStatus() != 1) return;
  auto [use, fresh] = uses.try_emplace({pointed, pointing}, Use{0, pointedInterface, pointingInterface});
  if (fresh) {
    ++interfaces[pointedInterface];
    ++interfaces[pointingInterface];
  }
  ++use->second.count;
}

int ZRKDebugLife::ReleaseReference(QORZRKObject* pointed, QORIZRKObject* pointedInterface, QORZRKObject* pointing,
                                   QORIZRKObject* pointingInterface) {
  if (GetDebugStatus() != 1) return 0;
  auto use = uses.find({pointed, pointing});
  if (use == uses.end()) {
    Complain("ZRKDebugLife::ReleaseReference does not match AddReference");
    return 1;
  }
  if (!IsInterfaceUsed(pointedInterface)) Complain("ZRKDebugLife::ReleaseReference INTERFACE Pointed inconsistency");
  if (!IsInterfaceUsed(pointingInterface)) Complain("ZRKDebugLife::ReleaseReference INTERFACE Pointing inconsistency");
  if (--use->second.count) return 0;
  Use gone = use->second;
  uses.erase(use);
  Leave(gone.pointed, "DebugInterface::Remove Pointed INTERFACE inconsistency");
  Leave(gone.pointing, "DebugInterface::Remove Pointing INTERFACE inconsistency");
  return 0;
}
