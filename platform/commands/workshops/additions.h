#pragma once
// What libraries add to the workshops of others. They extend the late type "QORApplicationFrame" by a class that
// answers the interface which the workshop names for it.
#include <vector>

#include "system/component.h"

class QORCmdWorkshop;
class QORIWorkshop;

namespace qor {
// Commands with their toolbars, and whole workbenches. Answers those who made them: they may listen to events.
std::vector<QORBaseUnknown_var> AddToWorkshop(QORIWorkshop& workshop, QORCmdWorkshop& access);
}  // namespace qor
