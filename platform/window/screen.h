#pragma once
#include "scene/images/screen.h"

namespace qor {
Screen& GetRealScreen();  // the one that the user looks at
}
