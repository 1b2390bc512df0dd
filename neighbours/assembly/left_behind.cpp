#include "neighbours/assembly/left_behind.h"

#include <utility>
#include <vector>

#include "features/QORIAlias.h"
#include "neighbours/shapes/idle_shapes.h"
#include "system/catalogs.h"

namespace {
struct Left {
  QORBaseUnknown_var copy;  // gone when the paste failed after all
  std::function<QORListValQORBaseUnknown_var()> list;
};
}  // namespace

QORUnicodeString neighbours::ListNames(const QORListValQORBaseUnknown_var& objects) {
  QORUnicodeString names;
  for (const auto& object : objects) names = names + (names.IsEmpty() ? "" : ", ") + qor::AliasOf(object);
  return names;
}

static QORUnicodeString Describe(const std::vector<Left>& all) {
  QORListValQORBaseUnknown_var lost;
  for (const Left& left : all)
    if (!left.copy->IsNull()) lost.Append(left.list());
  lost.RemoveDuplicates();
  const QORUnicodeString names = neighbours::ListNames(lost);
  return names.IsEmpty() ? names : QORMsgCatalog::BuildMessage("PRDWorkshop", "Move.Lost", &names, 1);
}

void neighbours::TellLost(const QORBaseUnknown_var& copy, std::function<QORListValQORBaseUnknown_var()> listLost) {
  static std::vector<Left> all;
  if (all.empty()) TellTogether([] { return Describe(std::exchange(all, {})); });
  all.push_back({copy, std::move(listLost)});
}
