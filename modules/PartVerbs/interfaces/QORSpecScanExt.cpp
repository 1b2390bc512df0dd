#include "PartVerbs/interfaces/QORSpecScanExt.h"

#include <memory>

#include "PartVerbs/interfaces/object_sets.h"
#include "features/QORIDescendants.h"
#include "features/QORISpecAttrAccess.h"

QOR_REGISTER(QORSpecScanExt, DataExtension, "MechanicalCommands", "QORSpecObject")
QOR_ANSWERS(QORSpecScanExt, QORISpecScan)

using Features = QORListValQORISpecObject_var;
using Attributes = QORListValQORISpecAttribute_var;

// The caller's own list; none in place of an empty one.
template <class List>
static List* Give(const List& found) {
  return found.Size() ? new List(found) : nullptr;
}

// What another feature answers, as a value.
template <class List, class... Given>
static List Ask(const QORISpecObject_var& feature, List* (QORISpecScan::*question)(Given...), Given... given) {
  QORISpecScan_var scan = feature;
  std::unique_ptr<List> answer(scan ? (scan->*question)(given...) : nullptr);
  return answer ? *answer : List();
}

// ---- up and down the tree

Features* QORSpecScanExt::ListComponents() { return Give(QORISpecObject_var(GetImpl())->ListComponents()); }

int QORSpecScanExt::ListAllComponents(Features*& list) {
  for (const QORISpecObject_var& component : QORISpecObject_var(GetImpl())->ListComponents()) {
    if (!list) list = new Features;
    list->Append(component);
    if (QORISpecScan_var scan = component) scan->ListAllComponents(list);
  }
  return 0;
}

QORISpecObject* QORSpecScanExt::GetFather() {
  QORISpecObject_var father = QORISpecObject_var(GetImpl())->GetFather();
  if (father) father->AddRef();
  return father;
}

Features* QORSpecScanExt::ListAncestors() {
  Features ancestors;
  for (auto at = QORISpecObject_var(GetImpl())->GetFather(); at; at = at->GetFather()) ancestors.Append(at);
  return Give(ancestors);
}

int QORSpecScanExt::IsUnder(const QORBaseUnknown_var& root) { return qor::IsWithin(GetImpl(), root); }

static Features Components(const QORISpecScan_var& feature) {
  Features* components = nullptr;
  feature->ListAllComponents(components);
  std::unique_ptr<Features> owned(components);
  return owned ? *owned : Features();
}

// The feature and everything below it.
static Features Family(const QORBaseUnknown_var& feature) {
  Features family{feature};
  family.Append(Components(feature));
  return family;
}

static QORMcoObjectSet SetOf(const Features& features) {
  QORMcoObjectSet set;
  for (const QORISpecObject_var& feature : features) set.Add(feature);
  return set;
}

// ---- own attributes

static Attributes* AttributesOf(const QORISpecObject_var& feature, QORAttrInOut quality) {
  Attributes chosen;
  for (const QORISpecAttribute_var& attribute : feature->ListAttributes())
    if (attribute->GetQuality() == quality) chosen.Append(attribute);
  return Give(chosen);
}

Attributes* QORSpecScanExt::ListInputAttributes() { return AttributesOf(GetImpl(), sp_IN); }

Attributes* QORSpecScanExt::ListOutputAttributes() { return AttributesOf(GetImpl(), sp_OUT); }

Attributes* QORSpecScanExt::ListNeutralAttributes() { return AttributesOf(GetImpl(), sp_NEUTRAL); }

static bool HoldsFeature(TCKind kind) { return kind == tk_specobject || kind == tk_component; }

// An input that follows an output of another feature means that feature, not the value which it puts out.
static QORISpecObject_var FindComputing(const QORISpecAttrAccess_var& access, const QORISpecAttrKey_var& key) {
  QORISpecObject_var owner;
  QORISpecAttrKey_var referred = access->GetReferred(key, owner);
  if (!referred || !owner || owner == access) return nullptr;
  return QORISpecAttrAccess_var(owner)->GetQuality(referred) == sp_OUT ? owner : nullptr;
}

static Features* ReferencedFeatures(const QORBaseUnknown_var& feature, QORAttrInOut quality) {
  QORISpecAttrAccess_var access = feature;
  Features found;
  auto append = [&](const QORISpecObject_var& one) {
    if (one) found.Append(one);
  };
  for (const QORISpecAttrKey_var& key : access->ListKeys()) {
    if (access->GetQuality(key) != quality || !access->TestAttributeValue(key)) continue;
    if (HoldsFeature(key->GetType())) {
      QORISpecObject_var computing = quality == sp_IN ? FindComputing(access, key) : nullptr;
      append(computing ? computing : access->GetSpecObject(key));
    } else if (key->GetType() == tk_list && HoldsFeature(key->GetElementType())) {
      for (int i = 1; i <= access->Size(key); ++i) append(access->GetSpecObject(key, i));
    }
  }
  return Give(found);
}

Features* QORSpecScanExt::ListInputFeatures() { return ReferencedFeatures(GetImpl(), sp_IN); }

Features* QORSpecScanExt::ListOutputFeatures() { return ReferencedFeatures(GetImpl(), sp_OUT); }

// ---- links out of the family

static bool LeadsOut(const QORISpecAttribute_var& attribute, const QORMcoObjectSet& family) {
  auto isOutside = [&](const QORISpecObject_var& feature) { return feature && !family.Has(feature); };
  if (attribute->GetType() == tk_specobject) return isOutside(attribute->GetSpecObject());
  if (attribute->GetType() != tk_list || attribute->GetElementType() != tk_specobject) return false;
  for (int i = 1; i <= attribute->Size(); ++i)
    if (isOutside(attribute->GetSpecObject(i))) return true;
  return false;
}

Attributes* QORSpecScanExt::ListExternalLinks(const Features* given) {
  Features scope = given ? *given : Components(GetImpl());
  scope.Append(GetImpl());

  QORMcoObjectSet family = SetOf(scope), seen;
  Attributes links;
  for (const QORISpecObject_var& member : scope) {
    if (!seen.Add(member)) continue;
    for (const QORISpecAttribute_var& attribute : Ask(member, &QORISpecScan::ListInputAttributes))
      if (LeadsOut(attribute, family)) links.Append(attribute);
  }
  return Give(links);
}

Features* QORSpecScanExt::ListExternalInputFeatures() {
  Features family = Family(GetImpl()), inputs;
  QORMcoObjectSet known = SetOf(family);
  for (const QORISpecObject_var& member : family)
    for (const QORISpecObject_var& input : Ask(member, &QORISpecScan::ListInputFeatures))
      if (known.Add(input)) inputs.Append(input);
  return Give(inputs);
}

// ---- links into the family

Attributes* QORSpecScanExt::ListExternalPointingAttributes() {
  Features family = Family(GetImpl());
  QORMcoObjectSet members = SetOf(family);
  Attributes found;
  auto append = [&](Attributes* pointing) {
    std::unique_ptr<Attributes> owned(pointing);
    if (!owned) return;
    for (const QORISpecAttribute_var& attribute : *owned) {
      QORISpecObject_var owner = attribute->GetOwner();
      if (attribute->GetQuality() == sp_IN && owner && !members.Has(owner)) found.Append(attribute);
    }
  };
  for (const QORISpecObject_var& member : family) {
    append(member->InverseAttrLink(QORISpecObject::ClassName(), QORUnicodeString()));
    for (const QORISpecAttribute_var& attribute : member->ListAttributes())
      append(attribute->InverseAttrLink(QORISpecObject::ClassName(), QORUnicodeString()));
  }
  return Give(found);
}

Features* QORSpecScanExt::ListExternalPointingFeatures() {
  std::unique_ptr<Attributes> attributes(ListExternalPointingAttributes());
  if (!attributes) return nullptr;
  Features owners;
  QORMcoObjectSet seen;
  for (const QORISpecAttribute_var& attribute : *attributes)
    if (QORISpecObject_var owner = attribute->GetOwner(); seen.Add(owner)) owners.Append(owner);
  return Give(owners);
}

int QORSpecScanExt::CountExternalPointingFeatures() {
  return CountExternalPointingFeaturesUnder(nullptr);  // wherever they stand
}

// The root itself does not count. A feature without father does: nobody knows where it belongs.
int QORSpecScanExt::CountExternalPointingFeaturesUnder(const QORBaseUnknown_var& root) {
  std::unique_ptr<Features> pointing(ListExternalPointingFeatures());
  if (!pointing) return 0;
  return int(std::ranges::count_if(*pointing, [&](const QORISpecObject_var& feature) {
    if (!root) return true;
    QORISpecScan_var scan = feature;
    return !(feature == root) && (!scan || !feature->GetFather() || scan->IsUnder(root));
  }));
}

Features* QORSpecScanExt::ListFreeComponents() {
  Features free;
  for (const QORISpecObject_var& component : QORISpecObject_var(GetImpl())->ListComponents()) {
    QORISpecScan_var scan = component;
    if (scan && !scan->CountExternalPointingFeaturesUnder(GetImpl())) free.Append(component);
  }
  return Give(free);
}
