#include "neighbours/assembly/left_behind.h"

#include <utility>
#include <vector>

#include "commands/history/turn.h"
#include "features/QORIAlias.h"
#include "features/QORISpecObject.h"
#include "features/records/attributes.h"
#include "features/records/copy.h"
#include "products/QORIPrdContextInput.h"
#include "system/catalogs.h"

namespace {
struct Left {
  QORBaseUnknown_var copy;  // gone when the paste failed after all
  std::function<QORListValQORBaseUnknown_var()> list;
};
}  // namespace

QORListValQORBaseUnknown_var neighbours::ListBehind(products::Feature& way) {
  QORListValQORBaseUnknown_var behind;
  for (const auto& link : qor::LinksTo(QORISpecObject_var(&way), QORIPrdContextInput::ClassName()))
    behind.AppendOnce(link->GetOwner()->GetFather()->GetFather());
  for (products::Feature* input : features::Components(way))
    if (products::Feature* connector = features::ReadExternal(*input, products::Attribute().connector, 0))
      if (products::Feature* source = products::ReadPath(*connector)) behind.AppendOnce(&products::Behind(*source));
  return behind;
}

QORUnicodeString neighbours::ListNames(const QORListValQORBaseUnknown_var& objects) {
  QORUnicodeString names;
  for (const auto& object : objects) qor::AddToList(names, qor::AliasOf(object));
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
  if (all.empty()) qor::TellTogether([] { return Describe(std::exchange(all, {})); });
  all.push_back({copy, std::move(listLost)});
}
