// Enters the interfaces of this folder into the dictionary at load, so that they are found by name.
#include "FrameSet/interfaces/QORIMf3DAxisSystem.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystemFactory.h"
#include "FrameSet/interfaces/QORIMf3DAxisSystemManager.h"
#include "system/at_load.h"

QOR_AT_LOAD {
  QORIMf3DAxisSystem::MetaObject();
  QORIMf3DAxisSystemFactory::MetaObject();
  QORIMf3DAxisSystemManager::MetaObject();
};
