#include "neighbours/assembly/losses.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "commands/history/turn.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "neighbours/kinematics/QORISiJoint.h"
#include "system/catalogs.h"

namespace {
struct Lost {
  QORISpecObject_var constraint;
  QORUnicodeString name;
  bool isAlong;  // with its component
  QORListValQORBaseUnknown_var joints;
};
}  // namespace

static void TellLosses(const std::vector<Lost>& all) {
  QORListValQORBaseUnknown_var joints;
  QORUnicodeString along, incomplete, text;
  auto add = [](QORUnicodeString& names, const QORUnicodeString& name) {
    names = names + (names.IsEmpty() ? "" : ", ") + name;
  };
  for (const Lost& lost : all) {
    if (LifeCycleObject_var(lost.constraint)) continue;
    if (lost.isAlong) add(along, lost.name);
    for (const auto& joint : lost.joints)
      if (!joint->IsNull()) joints.AppendOnce(joint);
  }
  for (const QORISpecObject_var joint : joints)  // in the list of its mechanism
    add(incomplete, qor::AliasOf(joint) + " of " + qor::AliasOf(joint->GetFather()->GetFather()));
  for (auto [key, names] : {std::pair("Gone", along), std::pair("Incomplete", incomplete)})
    if (!names.IsEmpty())
      text = text + (text.IsEmpty() ? "" : ". ") + QORMsgCatalog::BuildMessage("PRDWorkshop", key, &names, 1);
  if (!text.IsEmpty()) qor::TellUser(text);
}

void neighbours::NoteLoss(const QORISpecObject_var& constraint, bool isAlong) {
  static std::vector<Lost> all;
  auto known = std::ranges::find(all, constraint, &Lost::constraint);
  if (known != all.end()) return;
  if (all.empty()) qor::Turn::Get().AtEnd([] { TellLosses(std::exchange(all, {})); });
  Lost lost{constraint, qor::AliasOf(constraint), isAlong, {}};
  for (const auto& link : qor::LinksTo(constraint, QORISiJoint::ClassName(), "_constraints"))
    lost.joints.Append(link->GetOwner());
  all.push_back(lost);
}
