#pragma once
// Which pages of properties and options the frame offers, found through the factories that extend its editor managers.
#include <vector>

#include "commands/frame/QORIEditProperties.h"
#include "commands/frame/QORIUserSettings.h"
#include "system/lists.h"

namespace qor {
struct PropertyPage {
  QORIEditProperties_var editor;
  QORListValQORBaseUnknown_var extracted;  // what of the selection it edits
};

// Whether the first selected object names any. Quick, for headers that follow the selection.
bool HasPropertyPages(const QORListValQORBaseUnknown_var& selection);

// In the order the selected object names them; editors that extract nothing are left out.
std::vector<PropertyPage> FindPropertyPages(const QORListValQORBaseUnknown_var& selection);

// New editors from all factories, by the interface that they answer.
std::vector<QORIEditProperties_var> FindPropertyEditors();
std::vector<QORIUserSettings_var> FindOptionPages();
}  // namespace qor
