#include "scripting/HandWork.h"

#include <algorithm>
#include <string_view>

#include "features/QORIAlias.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"
#include "features/records/Container.h"
#include "features/records/Feature.h"

namespace qor {
using features::Feature;
using features::Journal;

static bool IsWithin(const Feature* feature, const Feature* other) {
  while (feature && feature != other) feature = feature->father;
  return feature;
}

// As whether a constraint is switched on. Those that people make themselves stand in a set.
static bool IsValueOfFather(const QORISpecObject_var& feature) {
  return feature->IsSubTypeOf("Literal") && !feature->GetFather()->IsSubTypeOf("ParameterSet");
}

// The document of a part also holds what stands beside it and in no tree, such as its default values.
static bool IsInTree(const Feature& feature) {
  return feature.father || feature.container->IsA() != std::string_view("QORPrtCont") ||
         QORISpecObject_var(const_cast<Feature*>(&feature))->IsSubTypeOf("MechanicalPart");
}

// A formula that people gave to a length stands in a set that they may never see. They know it by that length.
static const Feature& ComputedBy(const Feature& relation) {
  const QORISpecObject_var found = const_cast<Feature*>(&relation);
  const QORISpecObject_var first = found->IsSubTypeOf("RelationSet") ? ChildrenOf(found).First() : found;
  const QORISpecAttribute_var outputs = first ? first->GetAttribute("Outputs") : nullptr;
  const QORISpecObject_var computed = outputs && outputs->Size() ? outputs->GetSpecObject(1) : nullptr;
  return computed ? *static_cast<const Feature*>(computed->GetImpl()) : relation;
}

// People know what stands in the bodies and sets of a part, and not what that consists of.
static const Feature& ShownFor(const Feature& changed) {
  const Feature& feature = ComputedBy(changed);
  std::vector<const Feature*> fathers;
  for (const Feature* f = &feature; f; f = f->father) fathers.push_back(f);
  constexpr std::size_t Levels = 3;  // part, body, shape
  if (fathers.size() > Levels) return *fathers[fathers.size() - Levels];
  return fathers.size() == Levels && IsValueOfFather(const_cast<Feature*>(&feature)) ? *feature.father : feature;
}

// An alias that is only the name may be a word of the program's own: some features are shown as something else.
static QORUnicodeString NameFor(const Feature& feature) {
  const Feature& known = ShownFor(feature);
  QORISpecObject_var shown = const_cast<Feature*>(&known);
  QORUnicodeString alias = AliasOf(shown);
  return alias.IsEmpty() || alias == known.name ? shown->GetDisplayName() : alias;
}

// Once for each transaction: people drag and turn a lot.
void HandWork::Hear(Feature& feature, Journal::Deed kind, bool isTold) {
  int transaction = Journal::Get().Current();
  for (auto deed = deeds.rbegin(); deed != deeds.rend() && deed->transaction == transaction; ++deed)
    if (deed->feature == &feature && deed->kind == kind) return;
  bool isRemoved = kind == Journal::Removed;
  isTold |= isRemoved && feature.father && Has(feature.father, Journal::Removed);  // it goes with what it is in
  QORUnicodeString name = !isRemoved ? "" : NameFor(feature) + (&ShownFor(feature) == &feature ? " (deleted)" : "");
  deeds.push_back({&feature, kind, transaction, name, isTold, false});
}

void HandWork::MarkUndone(int first, int last, bool back) {
  for (Deed& deed : deeds)
    if (deed.transaction >= first && deed.transaction <= last) deed.isUndone = back;
  for (int number = first; number <= std::min(last, before); ++number)
    back ? (void)undoneBefore.insert(number) : (void)undoneBefore.erase(number);
}

void HandWork::MarkThrownAway(const features::Document& document, const std::set<int>& transactions) {
  for (Deed& deed : deeds) {
    if (!transactions.contains(deed.transaction) || deed.feature->container->document != &document) continue;
    deed.isUndone = !deed.isUndone;
    deed.transaction = 0;  // nothing turns it any more
  }
  for (int number : transactions) undoneBefore.erase(number);
}

// With what was brought in for it, and stands beside it: a constraint of a sketch comes with the images of outer edges.
void HandWork::TellMade(const Feature& made) {
  std::vector<const Feature*> told{&made};
  for (const Deed& deed : deeds) {
    if (deed.kind != Journal::Made || !std::ranges::count(ListMadeUsers(deed.feature), &made)) continue;
    const Feature* beside = deed.feature;
    while (beside && beside->father != made.father) beside = beside->father;
    if (beside && made.father) told.push_back(beside);
  }
  for (Deed& deed : deeds)
    deed.isTold |= std::ranges::any_of(told, [&](const Feature* one) { return IsWithin(deed.feature, one); });
}

// Calls on a part or a product are not about all that it holds.
void HandWork::TellChanged(const Feature& changed, int transaction, bool isWhole) {
  isWhole &= changed.father != nullptr;
  for (Deed& deed : deeds) {
    const bool isOwn = deed.feature == &changed;
    const bool tells =
        deed.kind == Journal::Changed ? deed.transaction == transaction || (isWhole && isOwn) : isWhole && !isOwn;
    deed.isTold |= tells && (isOwn || (changed.father && IsWithin(deed.feature, &changed)));
  }
}

// Also in what it is in.
bool HandWork::Has(const Feature* feature, Journal::Deed kind) const {
  return std::ranges::any_of(
      deeds, [&](const Deed& deed) { return !deed.isUndone && deed.kind == kind && IsWithin(feature, deed.feature); });
}

bool HandWork::IsNew(const Feature& feature) const { return Has(&feature, Journal::Made); }

bool HandWork::HasMade(const Feature& feature) const {
  return std::ranges::any_of(deeds, [&](const Deed& deed) {
    return !deed.isUndone && !deed.isTold && deed.kind == Journal::Made && IsWithin(&feature, deed.feature);
  });
}

// What was made and deleted again is nothing to tell, nor what was done to something new or made in it. Where something
// comes or goes, others change by that.
bool HandWork::IsListed(const Deed& deed) const {
  if (deed.isUndone || deed.isTold) return false;
  const Feature* feature = deed.feature;
  if (deed.kind == Journal::Removed) return !HasMade(*feature);
  if (Has(feature, Journal::Removed) || !IsInTree(*feature)) return false;
  if (deed.kind == Journal::Made) return !feature->father || !HasMade(*feature->father);
  return !HasMade(*feature) && std::ranges::none_of(deeds, [&](const Deed& other) {
    return other.transaction == deed.transaction && other.kind != Journal::Changed;
  });
}

std::vector<const Feature*> HandWork::ListMadeUsers(const Feature* feature) const {
  std::vector<const Feature*> users;
  for (const Feature* user = nullptr; feature; feature = feature->father)
    for (const features::Link* link : feature->pointing)
      if (user = link->owner; user && !link->component && link->attribute == features::Itself &&
                              !IsWithin(user, feature) && HasMade(*user) && !Has(user, Journal::Removed))
        users.push_back(user);
  return users;
}

QORListValQORUnicodeString HandWork::GetNames() const {
  QORListValQORUnicodeString names;
  std::vector<const Deed*> listed;
  for (const Deed& deed : deeds) {
    // What is done to a thing and to what lies in it is one deed.
    auto covers = [&](const Deed* other) {
      return other->transaction == deed.transaction &&
             (IsWithin(deed.feature, other->feature) || IsWithin(other->feature, deed.feature));
    };
    if (!IsListed(deed) || std::ranges::any_of(listed, covers)) continue;
    listed.push_back(&deed);
    names.AppendOnce(deed.kind == Journal::Removed ? deed.name : NameFor(*deed.feature));
  }
  if (!undoneBefore.empty()) names.Append("the undoing of older steps");
  return names;
}
}  // namespace qor
