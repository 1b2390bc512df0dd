#pragma once
#include "scene/screen.h"

namespace qor {
Screen& GetRealScreen();  // the one that the user looks at
}
