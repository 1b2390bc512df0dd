#pragma once
// Groups of dimension types that a person hides and shows together. Whether a group is shown lasts in the settings of
// the constraint display, under its name.
#include <vector>

#include "system/text.h"

namespace qor {
int FindFilterGroup(const QORString& name);  // made when there is none
std::vector<QORString> GetFilterGroups();    // by index
bool IsFilterGroupShown(int group);
void ShowFilterGroup(int group, bool shown);
void SaveFilterGroups();
}  // namespace qor
