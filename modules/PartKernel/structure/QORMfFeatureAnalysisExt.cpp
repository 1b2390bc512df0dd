#include "PartKernel/structure/QORMfFeatureAnalysisExt.h"

#include <unordered_set>

#include "PartKernel/interfaces/QORIMfPublicFeature.h"
#include "PartKernel/structure/AnalysisStep.h"
#include "PartKernel/structure/QORIMfInternalFeature.h"
#include "PartKernel/structure/RunningAnalysis.h"
#include "features/clipboard/cut_and_paste.h"
#include "system/environment.h"

QOR_REGISTER(QORMfFeatureAnalysisExt, DataExtension, "RidadudovaZavuzaz", "MechanicalFeature")
QOR_ANSWERS(QORMfFeatureAnalysisExt, QORIStructureAnalyse)
QOR_ANSWERS(QORMfFeatureAnalysisExt, QORIMfStructureAnalyse)
QOR_ANSWERS(QORMfFeatureAnalysisExt, QORIMfInOutCycle)

void QORMfFeatureAnalysisExt::Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
                                      int& directOnly) {
  AnalysisStep step(GetImpl(), interfaceName, found, toChildren, directOnly);
  if (step.Begin())
    step.FollowAttributes();
  else
    step.RefuseCycle();
}

// --- The four questions ---

struct QORMfFeatureAnalysisExt::Question {
  const char *title, *label;
  int toChildren, directOnly;
};

void QORMfFeatureAnalysisExt::AnalyseParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask({" Analyse parents :", "Parents", 0, 0}, interfaceName, found);
}

void QORMfFeatureAnalysisExt::AnalyseDirectParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask({" Analyse direct parents :", " Direct Parents ", 0, 1}, interfaceName, found);
}

void QORMfFeatureAnalysisExt::AnalyseChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask({" Analyse children :", " Children ", 1, 0}, interfaceName, found);
}

void QORMfFeatureAnalysisExt::AnalyseDirectChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) {
  Ask({" Analyse direct children :", " Direct children ", 1, 1}, interfaceName, found);
}

static void RemoveDuplicates(QORListValQORBaseUnknown_var& list) {
  std::unordered_set<QORBaseUnknown*> seen;
  QORListValQORBaseUnknown_var kept;
  for (const QORBaseUnknown_var& object : list)
    if (seen.insert(object->GetImpl()).second) kept.Append(object);
  list = kept;
}

// People only know public features: each other one is replaced by the public feature around it, if there is one. Copies
// in the clipboard are nobody's relatives.
static void KeepPublicFeatures(QORListValQORBaseUnknown_var& found, const QORISpecObject_var& root) {
  AnalysisStep::trace(" entree dans la Methode ClearList resultat");
  RemoveDuplicates(found);
  QORListValQORBaseUnknown_var kept, outer;
  const bool clipboard = qor::IsInClipboard(root);
  for (const QORBaseUnknown_var& object : found) {
    if (qor::IsInClipboard(object) != clipboard) continue;
    if (QORIMfPublicFeature_var(object)) {
      if (!(object == root)) kept.Append(object);
      continue;
    }
    QORIMfInternalFeature_var internal = object;
    if (!internal) continue;
    QORISpecObject_var feature = object, around = internal->GetPublicFeature(root);
    AnalysisStep::trace(feature, "non public est supprime de la liste");
    if (!around) {
      AnalysisStep::trace(
          " -* !! *- attention ; le feature n est aggrege par personne : config non supporte par MecMod ");
    } else if (!(around == root)) {
      AnalysisStep::trace(feature, "non public est remplace par ", around);
      outer.Append(around);
    }
  }
  found = kept;
  found.Append(outer);
  RemoveDuplicates(found);
  AnalysisStep::trace(" sortie de la Methode ClearList ");
}

void QORMfFeatureAnalysisExt::Ask(const Question& question, const char* interfaceName,
                                  QORListValQORBaseUnknown_var& found) {
  QORISpecObject_var self = GetImpl();
  QORIMfAnalysisManager_var manager = self->GetFeatContainer();
  if (!manager) return;
  AnalysisStep::trace(question.title, self);
  {
    RunningAnalysis running(manager);
    manager->SetRootFeature(self);
    if (question.toChildren) manager->CollectBRepFeatures();
    int toChildren = question.toChildren, directOnly = question.directOnly;
    QORIMfStructureAnalyse_var(self)->Analyse(interfaceName, found, toChildren, directOnly);
  }
  auto dump = [&](const char* state) {
    AnalysisStep::DumpList((std::string(question.label) + state).c_str(), self, found);
  };
  dump(" -> avant simplification de la liste ");
  KeepPublicFeatures(found, self);
  dump(" -> apres simplification de la liste ");
}

// --- The way ---

void QORMfFeatureAnalysisExt::SetPathPrevious(const QORISpecObject_var& feature) {
  QORISpecObject_var self = GetImpl();
  if (QORIMfInOutCycle_var tied = feature) {
    tied->SetPathNext(self);
    tied->ComputeLevel();
  } else if (QORIMfInOutCycle_var untied = feature ? nullptr : GetPathPrevious()) {
    untied->SetPathNext(nullptr);
    untied->ResetLevel();
  }
  previous = feature;

  auto indent = AnalysisStep::Indent(self);
  AnalysisStep::trace(indent, " -> Chemin d acces pour le feature :", self,
                      " a l issue de l action  // Chainage mise en place  // ");
  auto onwards = [&] { return !!previous ? "-- >> va      : " + GetPathPrevious()->GetName() : QORUnicodeString(); };
  if (!!next) AnalysisStep::trace(indent, " -- >> vient de: ", GetPathNext(), onwards);
  if (!!previous) AnalysisStep::trace(indent, " -- >> va      : ", GetPathPrevious());
  AnalysisStep::trace(indent, " -> Chemin d acces pour le feature :", self, " termine ");
}

void QORMfFeatureAnalysisExt::ComputeLevel() {
  if (levelComputed) return;
  QORIMfInOutCycle_var from = GetPathNext();
  level = from ? from->GetLevel() + 3 : 3;
  levelComputed = true;
}

void QORMfFeatureAnalysisExt::ResetLevel() {
  level = 3;
  levelComputed = false;
}

int QORMfFeatureAnalysisExt::DetectCycle() {
  static const bool isOff = QORGetEnv("NO_CYCLE_DETECTION");
  if (isOff) return 0;
  QORISpecObject_var self = GetImpl();
  auto behind = [](const QORISpecObject_var& feature) {
    QORIMfInOutCycle_var path = feature;
    return path ? path->GetPathNext() : nullptr;
  };
  QORISpecObject_var at = GetPathNext(), slower = at;
  for (int steps = 1; at && !(at == self); ++steps) {
    at = behind(at);
    if (steps % 2 == 0) slower = behind(slower);
    if (at == slower) return 0;  // a loop that does not come by here
  }

  auto indent = AnalysisStep::Indent(self);
  if (!at) {
    AnalysisStep::trace(indent, " -> pour le feature :", self, " pas de cycle");
    return 0;
  }
  AnalysisStep::trace(indent, " -> Attention : pour le feature :", self, " un cycle detecte");
  AnalysisStep::trace(indent, "  ++ Affichage du chemin ");
  AnalysisStep::trace(indent, " -- > ", [&] {
    auto place = [](const QORISpecObject_var& feature) {
      QORISpecObject_var father = feature->GetFather();
      return " -- " + feature->GetName() + (father ? " < " + father->GetName() : "");
    };
    QORUnicodeString way = place(self);
    for (at = GetPathNext(); !(at == self); at = behind(at)) way += place(at);
    return way + place(self);
  });
  AnalysisStep::trace(" ");
  return 1;
}

void QORMfFeatureAnalysisExt::SetCycleDetectionMode(int mode) {
  QORISpecObject_var self = GetImpl();
  if (mode == 1) AnalysisStep::trace(AnalysisStep::Indent(self), "->", self, " mode d analyse detection de cycle ");
  cycleDetectionMode = mode;
}
