#include "PartVerbs/relations/QORMcoRelationsAnalyse.h"

#include <unordered_map>
#include <vector>

#include "PartVerbs/interfaces/QORICCPable.h"
#include "PartVerbs/interfaces/object_sets.h"
#include "PartVerbs/services/QORMcoPerfTimer.h"
#include "PartVerbs/services/traces.h"
#include "features/QORIFederate.h"
#include "features/QORISpecObject.h"
#include "features/QORIStructureAnalyse.h"

using Objects = QORListValQORBaseUnknown_var;

static void Append(const QORBaseUnknown_var& object, void (QORIStructureAnalyse::*relation)(const char*, Objects&),
                   Objects& list) {
  if (QORIStructureAnalyse_var structure = object) (structure->*relation)("QORBaseUnknown", list);
}

static Objects ParentsOf(const QORBaseUnknown_var& object) {
  Objects parents;
  QORMcoRelationsAnalyse(object).InList(parents);
  return parents;
}

// Without an opinion an object may be deleted.
static bool MayGo(const QORICCPable_var& object) {
  int ok = 1;
  QORUnicodeString reason;
  if (object) object->CanBeDeleted({}, ok, reason);
  return ok;
}

// Climbs from parent to parent, one way to its end before the next. The visit of a parent tells whether to go on to its
// own parents. Long chains of features are common, so the ways wait in a list and not in calls.
template <class Visit>
static void Climb(const QORBaseUnknown_var& object, Visit&& visit) {
  struct Way {
    Objects parents;
    int at = 0;
  };

  std::vector<Way> ways{{ParentsOf(object)}};
  while (!ways.empty()) {
    Way& way = ways.back();
    if (way.at == way.parents.Size()) {
      ways.pop_back();
      continue;
    }
    QORBaseUnknown_var parent = way.parents[++way.at];
    if (visit(parent)) ways.push_back({ParentsOf(parent)});
  }
}

// ---- relations of one object

HRESULT QORMcoRelationsAnalyse::InList(Objects& parents) const {
  if (!object) return E_FAIL;
  QORMcoTraceLine(mecComTrace, "QORMcoRelationsAnalyse::InList sur ", QORMcoNameOf(object));
  Append(object, &QORIStructureAnalyse::AnalyseDirectParents, parents);
  return S_OK;
}

HRESULT QORMcoRelationsAnalyse::InverseInList(Objects& children) const {
  if (!object) return E_FAIL;
  QORMcoTraceLine(mecComTrace, "QORMcoRelationsAnalyse::InverseInList sur ", QORMcoNameOf(object));
  Append(object, &QORIStructureAnalyse::AnalyseDirectChildren, children);
  return S_OK;
}

HRESULT QORMcoRelationsAnalyse::ListChildren(Objects& children, int mode) const {
  if (!object) return E_FAIL;
  if (mode == AllLevels)
    Append(object, &QORIStructureAnalyse::AnalyseChildren, children);
  else
    InverseInList(children);
  children = QORMcoWithout(children, {});
  return S_OK;
}

HRESULT QORMcoRelationsAnalyse::ListDeletableParents(Objects& parents) const {
  Objects direct;
  if (InList(direct) != S_OK) return E_FAIL;
  for (const QORICCPable_var parent : direct)
    if (parent && MayGo(parent)) parents.Append(parent->GetImpl());
  return S_OK;
}

HRESULT QORMcoRelationsAnalyse::FindRepresentative(QORBaseUnknown_var& representative) const {
  if (!object) return E_FAIL;
  representative = object;
  for (QORISpecObject_var feature = object; feature;) {
    QORISpecObject_var father = feature->GetFather();
    if (QORIFederate_var(father)) {
      representative = feature->GetImpl();
      break;
    }
    feature = father;
  }
  return S_OK;
}

// ---- parents that nobody else uses

namespace {
// The parents found are kept as a set, too, and the children of each parent are asked for once: a plane may carry
// hundreds of sketches, and each of them asks about it.
class UnsharedParents {
 public:
  UnsharedParents(const Objects& stop, Objects& found, int mode)
      : stop(stop), found(found), members(found), mode(mode) {}

  void AddFrom(const QORBaseUnknown_var& object) {
    Climb(object, [this](const QORBaseUnknown_var& parent) { return Visit(parent); });
  }

 private:
  bool Visit(const QORBaseUnknown_var& parent) {
    if (!stop.Has(parent) && (members.Has(parent) || !MayGo(parent) || IsShared(parent))) return false;
    found.Append(parent);
    members.Add(parent);
    return mode == QORMcoRelationsAnalyse::AllLevels && !stop.Has(parent);
  }

  // Members only come, so each child is looked at until it is one, and never again.
  bool IsShared(const QORBaseUnknown_var& parent) {
    auto [known, isNew] = askedParents.try_emplace(parent->GetImpl());
    Asked& asked = known->second;
    if (isNew) QORMcoRelationsAnalyse(parent).InverseInList(asked.children);
    while (asked.members < asked.children.Size() && members.Has(asked.children[asked.members + 1])) ++asked.members;
    return asked.members < asked.children.Size();
  }

  struct Asked {
    Objects children;
    int members = 0;  // the first ones
  };

  QORMcoObjectSet stop;
  Objects& found;
  QORMcoObjectSet members;
  std::unordered_map<const QORBaseUnknown*, Asked> askedParents;
  int mode;
};
}  // namespace

HRESULT QORMcoRelationsAnalyse::AddUnsharedParents(const Objects& stop, Objects& list, int mode) const {
  if (!object) return E_FAIL;
  UnsharedParents(stop, list, mode).AddFrom(object);
  return S_OK;
}

int QORMcoRelationsAnalyse::ComputeUnsharedParents(Objects& selection, Objects& result, int mode) {
  QORMcoPerfTimer timer("Recherche des parents non partages");
  result.Append(selection);
  UnsharedParents parents({}, result, mode);
  for (const QORBaseUnknown_var& object : selection) parents.AddFrom(object);
  result = QORMcoWithout(result, QORMcoObjectSet(selection));
  return 0;
}

// ---- branches between members of a selection

// Ways up often meet again in one parent, so their number can double with each level: what was seen once is left out,
// which also ends the search where parents form a cycle.
HRESULT QORMcoRelationsAnalyse::FindBeginEndNodes(const Objects& set, QORBaseUnknown_var origin, Objects& begins,
                                                  Objects& ends) const {
  if (!object) return E_FAIL;
  QORMcoPerfTimer timer("Recherche des noeuds Begin et End ");
  if (set.Size() == 1) {
    begins.Append(set[1]);
    ends.RemoveAll();
    return S_OK;
  }
  QORMcoObjectSet members(set), seen;
  seen.Add(object);
  Climb(object, [&](const QORBaseUnknown_var& parent) {
    if (!members.Has(parent)) return seen.Add(parent);
    begins.Append(origin);
    ends.Append(parent);
    return false;
  });
  return S_OK;
}

int QORMcoRelationsAnalyse::ComputeBranchParents(Objects& selection, Objects& result, int mode) {
  QORMcoPerfTimer timer("Recherche des parents non partages");
  Objects begins, ends;
  for (const QORBaseUnknown_var& object : selection)
    QORMcoRelationsAnalyse(object).FindBeginEndNodes(selection, object, begins, ends);
  QORMcoObjectSet beginSet(begins), endSet(ends);
  Objects bottoms = QORMcoWithout(begins, endSet);
  Objects isolated = QORMcoWithout(QORMcoWithout(selection, beginSet), endSet);
  bottoms.Append(isolated);
  Objects tops = QORMcoWithout(ends, beginSet);

  result.Append(bottoms);
  UnsharedParents parents(tops, result, mode);
  for (const QORBaseUnknown_var& bottom : bottoms) {
    const std::string line(47, '*');
    QORMcoTraceLine(mecComTrace, line, "\n**  Calcul de la branche de ", QORMcoNameOf(bottom), "\n", line);
    parents.AddFrom(bottom);
  }
  result = QORMcoWithout(result, QORMcoObjectSet(selection));
  return 0;
}

int QORMcoRelationsAnalyse::ComputeChildren(Objects& selection, Objects& result, int mode) {
  QORMcoPerfTimer timer("Recherche des enfants ");
  for (const QORBaseUnknown_var& object : selection) {
    Objects children;
    QORMcoRelationsAnalyse(object).ListChildren(children, mode);
    result.Append(children);
  }
  result = QORMcoWithout(result, {});
  return 0;
}
