#include "neighbours/assembly/losses.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "commands/history/turn.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "neighbours/kinematics/mechanisms.h"
#include "products/QORIConnector.h"
#include "system/catalogs.h"

namespace {
struct Lost {
  QORISpecObject_var constraint;
  QORUnicodeString name;
  bool isAlong;  // with its component
  QORListValQORBaseUnknown_var joints;
};

struct Losses {
  std::vector<Lost> constraints;
  QORListValQORBaseUnknown_var joints;  // that led to a component
};
}  // namespace

// A joint that has constraints lacks these, too: one reason is enough.
static QORUnicodeString Describe(const Losses& losses) {
  QORListValQORBaseUnknown_var incomplete, apart;
  QORUnicodeString along, text;
  for (const Lost& lost : losses.constraints) {
    if (LifeCycleObject_var(lost.constraint)) continue;
    if (lost.isAlong) qor::AddToList(along, lost.name);
    for (const auto& joint : lost.joints)
      if (!joint->IsNull()) incomplete.AppendOnce(joint);
  }
  for (const QORISiJoint_var joint : losses.joints)
    if (joint && !joint->IsNull() && !(joint->GetPart1() && joint->GetPart2()) && !incomplete.Locate(joint))
      apart.AppendOnce(joint);
  for (auto [key, names] : {std::pair("Gone", along), std::pair("Incomplete", NameJoints(incomplete)),
                            std::pair("Apart", NameJoints(apart))})
    if (!names.IsEmpty())
      text += (text.IsEmpty() ? "" : ". ") + QORMsgCatalog::BuildMessage("PRDWorkshop", key, &names, 1);
  return text;
}

// Of this step.
static Losses& Noted() {
  static Losses all;
  if (all.constraints.empty() && !all.joints.Size()) qor::TellTogether([] { return Describe(std::exchange(all, {})); });
  return all;
}

void neighbours::NoteLoss(const QORISpecObject_var& constraint, bool isAlong) {
  std::vector<Lost>& known = Noted().constraints;
  if (std::ranges::find(known, constraint, &Lost::constraint) != known.end()) return;
  Lost lost{constraint, qor::AliasOf(constraint), isAlong, {}};
  for (const auto& link : qor::LinksTo(constraint, QORISiJoint::ClassName(), "_constraints"))
    lost.joints.Append(link->GetOwner());
  known.push_back(lost);
}

void neighbours::NoteJointsOf(const QORISpecObject_var& component) {
  for (const QORBaseUnknown_var& joint : ListLeadingTo(component, QORISiJoint::ClassName()))
    Noted().joints.AppendOnce(joint);
}

QORListValQORBaseUnknown_var neighbours::ListLeadingTo(const QORISpecObject_var& component, const char* kind) {
  QORListValQORBaseUnknown_var leading;
  for (const auto& way : qor::LinksTo(component, QORIConnector::ClassName(), "Path"))
    for (const auto& link : qor::LinksTo(way->GetOwner(), kind)) leading.AppendOnce(link->GetOwner());
  return leading;
}
