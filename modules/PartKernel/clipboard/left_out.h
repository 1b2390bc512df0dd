#pragma once
// What a paste leaves out, or puts where people would not look for it, is told by whoever talks to them.
#include <functional>

#include "system/text.h"

using LeftOut = std::function<void(const char* why, const QORUnicodeString& name)>;  // a text of "MechModNLS"
LeftOut& GetLeftOut();
