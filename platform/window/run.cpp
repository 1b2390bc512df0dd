#include "window/run.h"

#include "window/Desk.h"

int RunWindows() { return qor::Desk().Run(); }
