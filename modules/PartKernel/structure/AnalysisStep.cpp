#include "PartKernel/structure/AnalysisStep.h"

#include <memory>

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "PartKernel/structure/QORIMfStructureAnalyse.h"
#include "PartKernel/structure/QORIMfStructureHide.h"
#include "PartKernel/structure/RunningAnalysis.h"
#include "PartKernel/structure/favorite_sketches.h"
#include "features/QORIFederate.h"

TraceLines AnalysisStep::trace("MMAnalyse", "QORMfAnalyse trace");

template <class Attribute>
static bool Holds(TCKind kind, const Attribute& attribute) {
  TCKind held = attribute->GetType();
  return held == kind || (held == tk_list && attribute->GetElementType() == kind);
}

static bool Hides(const QORISpecObject_var& feature, const QORISpecAttrKey_var& key) {
  QORIMfStructureHide_var hide = feature;
  return hide && (hide->IsNotExposed(key) || hide->IsHidden(key));
}

AnalysisStep::AnalysisStep(QORBaseUnknown* feature, const char* interfaceName, QORListValQORBaseUnknown_var& found,
                           int& toChildren, int& directOnly)
    : feature(feature), interfaceName(interfaceName), found(found), toChildren(toChildren), directOnly(directOnly) {}

void AnalysisStep::DumpList(const char* action, const QORISpecObject_var& feature,
                            const QORListValQORBaseUnknown_var& list) {
  trace(Indent(feature), action, feature, [&] {
    QORUnicodeString lines = ": " + std::to_string(list.Size());
    for (const QORISpecObject_var element : list) lines += "\n" + (element ? element->GetName() : "");
    return lines;
  });
}

bool AnalysisStep::Begin() {
  Trace(toChildren ? " Entree => analyse des enfants dans le feature : "
                   : " Entree => analyse des parents dans le feature : ",
        feature);
  Trace(path->GetCycleDetectionMode() ? "-> mode d analyse : detection de cycle " : "-> tout mode d analyse ");

  QORIUpdateError_var errors = feature;
  QORMfErrUpdate* error = errors ? errors->GetUpdateError() : nullptr;
  if (error && error->IsCycleDetected()) {
    Trace(" le feature porte une erreur d update de Cycle ");
    qor::Raise(new QORMfErrInOutCycle);
  }

  if (manager->IsRecorded(feature)) return false;
  manager->RecordFeature(feature);
  if (int count = manager->GetAnalysisCount()) manager->SetAnalysisCount(count + 1);
  return true;
}

void AnalysisStep::RefuseCycle() {
  if (!path->DetectCycle()) return;
  Trace(" un cycle est detecte ");
  qor::Raise(new QORMfErrInOutCycle);
}

// --- To other features ---

// Ties a feature to the one that is analysed from there, and lets it go also when an error ends the analysis: a way
// that stays behind would look like a cycle to later ones.
namespace {
class Way {
 public:
  Way(const QORIMfInOutCycle_var& from, const QORISpecObject_var& to) : from(from), to(to) {
    from->SetPathPrevious(to);
    if (this->to && from->GetCycleDetectionMode()) this->to->SetCycleDetectionMode(1);
  }

  ~Way() {
    if (to) to->UnsetCycleDetectionMode();
    from->SetPathPrevious(nullptr);
  }

  Way(const Way&) = delete;

 private:
  QORIMfInOutCycle_var from, to;
};
}  // namespace

void AnalysisStep::Descend(const QORISpecObject_var& target) {
  QORIMfStructureAnalyse_var analysis = target;
  QORIMfAnalysisManager_var there = target->GetFeatContainer();
  if (!analysis || !there) return;
  RunningAnalysis running(there);
  Way way(path, target);
  trace(Indent(target), target, " -> relance de l analyse  ");
  analysis->Analyse(interfaceName, found, toChildren, directOnly);
  trace(Indent(target), target, ending);
}

void AnalysisStep::Append(const QORISpecObject_var& target) {
  if (path->GetCycleDetectionMode())
    Trace(" le feature :", target, " etudie pour la detection de cycle uniquement");
  else if (QORBaseUnknown_var answer = qor::Take(target->QueryInterface(interfaceName)))
    found.Append(answer);
}

void AnalysisStep::Follow(const QORISpecObject_var& target) {
  if (!directOnly) Descend(target);
  Append(target);
}

void AnalysisStep::FollowUnlessBelowRoot(const QORISpecObject_var& target) {
  if (!directOnly) Descend(target);
  if (!manager->IsRootDescendant(target)) Append(target);
}

// --- By attributes ---

void AnalysisStep::FollowAttributes() {
  QORListValQORISpecAttrKey_var composing, referring;
  for (const QORISpecAttrKey_var& key : attributes->ListKeys())
    (Holds(tk_component, key) ? composing : referring).Append(key);
  Trace(" -- ++ -- nb attributs composition : ", composing.Size());
  Trace(" -- ++ -- nb attributs restant     : ", referring.Size());

  FollowComponents(composing);
  if (toChildren) FollowPointing(SameContainer);
  FollowReferences(referring);
  Trace(" Sortie => analyse des parents dans le feature : ", feature);
}

QORListValQORISpecAttribute_var AnalysisStep::LinksTo(const QORISpecObject_var& target, const QORUnicodeString& name) {
  return qor::LinksTo(target, QORISpecObject::ClassName(), name);
}

QORListValQORISpecObject_var AnalysisStep::Values(const QORISpecAttrAccess_var& attributes,
                                                  const QORISpecAttrKey_var& key) {
  std::unique_ptr<QORListValQORBaseUnknown_var> values(attributes->ListValues(key, QORISpecObject::ClassName()));
  QORListValQORISpecObject_var features;
  for (const QORBaseUnknown_var& value : *values) features.Append(value);
  return features;
}

void AnalysisStep::FollowComponents(const QORListValQORISpecAttrKey_var& keys) {
  Trace(" -> etape 1 : traitement des composants ");
  ending = " - > analyse terminee ";
  for (const QORISpecAttrKey_var& key : keys)
    for (const QORISpecObject_var& component : Values(attributes, key)) {
      if (IsComponentToKeep(component)) Descend(component);
      components.Append(component);
    }
}

bool AnalysisStep::IsComponentToKeep(const QORISpecObject_var& component) const {
  if (FavoriteSketches(feature).Locate(component)) return false;
  QORAttrInOut wanted = toChildren ? sp_OUT : sp_IN;
  int links = 0;
  bool isHeldSo = false, isUsedSo = false;
  for (const QORISpecAttribute_var& link : LinksTo(component)) {
    QORISpecObject_var owner = link->GetOwner();
    if (!(owner == feature) && !manager->IsRootDescendant(owner)) continue;
    ++links;
    (Holds(tk_component, link) ? isHeldSo : isUsedSo) |= link->GetQuality() == wanted;
  }
  if (!isUsedSo && !(isHeldSo && links == 1)) return false;
  Trace(component, "composant a conserver pour", feature);
  return true;
}

void AnalysisStep::FollowPointing(Place place) {
  ending = " - > analyse terminee ";
  QORBaseUnknown_var root;
  manager->GetRootFeature(root);
  for (const QORISpecAttribute_var& link : LinksTo(feature)) {
    QORISpecObject_var owner = link->GetOwner();
    if (place == SameContainer && !(owner->GetFeatContainer() == feature->GetFeatContainer())) continue;
    if (owner == feature || owner == root || components.Locate(owner) || QORIFederate_var(owner)) continue;
    if (link->GetQuality() != sp_IN || Hides(owner, QORISpecAttrAccess_var(owner)->GetKey(link->GetName()))) continue;
    Trace(" attribut inverse a prendre en compte : ", link->GetName());
    Trace(" appartenant a                        : ", owner);
    FollowUnlessBelowRoot(owner);
  }
  DumpList(" -> apres exploitation des attributs inverses ", feature, found);
}

void AnalysisStep::FollowReferences(const QORListValQORISpecAttrKey_var& keys) {
  Trace(" -> etape 2 : traitement des attributs referencants ");
  QORAttrInOut wanted = toChildren ? sp_OUT : sp_IN;
  for (const QORISpecAttrKey_var& key : keys) {
    Trace(" - > attribut etudie :", key->GetName());
    if (!Holds(tk_specobject, key) || key->GetQuality() != wanted || Hides(feature, key)) continue;
    QORListValQORISpecObject_var targets;
    if (key->GetType() == tk_list) {
      ending = " - > analyse terminee ";
      targets = Values(attributes, key);
    } else {
      ending = " -> analyse terminee      ";
      targets.Append(TargetOf(key));
    }
    for (const QORISpecObject_var& target : targets)
      if (target && !components.Locate(target)) FollowUnlessBelowRoot(target);
  }
}

// What takes the value of another feature's attribute depends on that feature.
QORISpecObject_var AnalysisStep::TargetOf(const QORISpecAttrKey_var& key) const {
  QORISpecObject_var owner;
  QORISpecAttrKey_var pointed = attributes->GetReferred(key, owner);
  if (!pointed) return attributes->GetSpecObject(key);
  Trace(" nom du owner:", owner);
  return QORIFederate_var(owner) || owner == feature || Hides(owner, pointed) ? nullptr : owner;
}
