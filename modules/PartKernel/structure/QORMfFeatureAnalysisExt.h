#pragma once
// Finds the parents and the children of a feature. The four questions run the most specific Analyse of each feature
// that they meet: types whose attributes do not tell everything derive from this class and override it.
#include "PartKernel/features/auto_release_handles.h"
#include "PartKernel/structure/QORIMfAnalysisManager.h"
#include "PartKernel/structure/QORIMfInOutCycle.h"
#include "PartKernel/structure/QORIMfStructureAnalyse.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORIStructureAnalyse.h"

class QORMfFeatureAnalysisExt
    : public qor::Answers<qor::Object, QORIStructureAnalyse, QORIMfStructureAnalyse, QORIMfInOutCycle> {
  QOR_CLASS(QORMfFeatureAnalysisExt, QORBaseUnknown)
  void AnalyseParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  void AnalyseChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  void AnalyseDirectParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  void AnalyseDirectChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  void Analyse(const char* interfaceName, QORListValQORBaseUnknown_var& found, int& toChildren,
               int& directOnly) override;

  int DetectCycle() override;

  QORISpecObject_var GetPathNext() override { return next; }

  void SetPathNext(const QORISpecObject_var& feature) override { next = feature; }

  QORISpecObject_var GetPathPrevious() override { return previous; }

  void SetPathPrevious(const QORISpecObject_var& feature) override;

  int GetLevel() override { return level; }

  void ComputeLevel() override;
  void ResetLevel() override;
  void SetCycleDetectionMode(int mode) override;

  void UnsetCycleDetectionMode() override { cycleDetectionMode = 0; }

  int GetCycleDetectionMode() override { return cycleDetectionMode; }

 private:
  struct Question;
  void Ask(const Question& question, const char* interfaceName, QORListValQORBaseUnknown_var& found);

  QORISpecObject_ARH next, previous;
  int level = 3;
  bool levelComputed = false;
  int cycleDetectionMode = 0;
};
