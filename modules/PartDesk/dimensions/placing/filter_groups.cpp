#include "PartDesk/dimensions/placing/filter_groups.h"

#include <algorithm>

#include "PartPrefs/settings/QORVisuCstSettings.h"

namespace qor {
namespace {
struct FilterGroup {
  QORString name;
  bool shown;
};

QORSettingRepository* Repository() { return QORVisuCstSettings::GetVisuCstSettings()->GetRepository(); }

FilterGroup ReadGroup(const QORString& name) {
  int shown = 1;
  Repository()->ReadSetting(name, &shown);
  return {name, shown != 0};
}

std::vector<FilterGroup>& Groups() {
  static std::vector<FilterGroup> groups = [] {
    std::vector<FilterGroup> known;
    for (const char* name :
         {"Filter_Distance", "Filter_Angle", "Filter_FixedAngle", "Filter_Tangency", "Filter_Coincidence",
          "Filter_Equality", "Filter_Fixity", "Filter_Concentric", "Filter_Chamfer"})
      known.push_back(ReadGroup(name));
    return known;
  }();
  return groups;
}

bool HasGroup(int group) { return group >= 0 && group < int(Groups().size()); }
}  // namespace

int FindFilterGroup(const QORString& name) {
  auto& groups = Groups();
  auto found = std::ranges::find_if(groups, [&](auto& group) { return group.name == name; });
  int place = int(found - groups.begin());
  if (found == groups.end()) groups.push_back(ReadGroup(name));
  return place;
}

std::vector<QORString> GetFilterGroups() {
  std::vector<QORString> names;
  for (auto& group : Groups()) names.push_back(group.name);
  return names;
}

bool IsFilterGroupShown(int group) { return !HasGroup(group) || Groups()[std::size_t(group)].shown; }

void ShowFilterGroup(int group, bool shown) {
  if (HasGroup(group)) Groups()[std::size_t(group)].shown = shown;
}

void SaveFilterGroups() {
  for (auto& [name, shown] : Groups()) {
    int value = shown;
    Repository()->WriteSetting(name, &value);
  }
  Repository()->SaveRepository();
}
}  // namespace qor
