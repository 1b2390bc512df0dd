#include "scene/images/screen.h"

namespace qor {
static Screen* current = nullptr;

Screen* GetScreen() { return current; }

void SetScreen(Screen* screen) { current = screen; }
}  // namespace qor
