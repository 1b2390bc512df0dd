#pragma once
// Knows which objects of the kernel hold references on the interfaces of others, while the allocator checks that.

class QORZRKObject;
class QORIZRKObject;

class ZRKDebugLife {
 public:
  static int GetDebugStatus();  // decided once
  static void AddReference(QORZRKObject* pointed, QORIZRKObject* pointedInterface, QORZRKObject* pointing,
                           QORIZRKObject* pointingInterface);
  static int ReleaseReference(QORZRKObject* pointed, QORIZRKObject* pointedInterface, QORZRKObject* pointing,
                              QORIZRKObject* pointingInterface);  // 1: there was no such reference
  static bool IsInterfaceUsed(const void* interfaceAddress);

 private:
  static int _DebugUseCountStatus;
};
