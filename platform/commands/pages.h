#pragma once
// Which pages of properties and options the frame offers, found through the factories that extend its editor managers.
#include <vector>

#include "commands/QORIEditProperties.h"
#include "commands/QORIUserSettings.h"
#include "system/lists.h"

namespace qor {
struct PropertyPage {
  QORIEditProperties_var editor;
  QORListValQORBaseUnknown_var extracted;  // what of the selection it edits
};
// In the order the selected object names them; editors that extract nothing are left out.
std::vector<PropertyPage> FindPropertyPages(const QORListValQORBaseUnknown_var& selection);

// All editors that answer QORIUserSettings.
std::vector<QORIUserSettings_var> FindOptionPages();
}  // namespace qor
