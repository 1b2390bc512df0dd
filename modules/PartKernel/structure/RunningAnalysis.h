#pragma once
// An analysis runs on a container from here to the end of the block, also when an error ends it. One that comes from
// another container runs here too, as long as it stays.
#include "PartKernel/structure/QORIMfAnalysisManager.h"
#include "features/QORISpecObject.h"

class RunningAnalysis {
 public:
  explicit RunningAnalysis(const QORIMfAnalysisManager_var& manager)
      : started(manager->GetAnalysisCount() ? nullptr : manager) {
    if (!started) return;
    started->SetAnalysisCount(1);
    started->ClearAnalysis();
  }

  ~RunningAnalysis() {
    if (!started) return;
    started->SetAnalysisCount(0);
    started->SetRootFeature(nullptr);  // the container would keep it alive, and with it itself
    started->ClearAnalysis();
    started->ClearBRepFeatures();
  }

  RunningAnalysis(const RunningAnalysis&) = delete;

 private:
  QORIMfAnalysisManager_var started;
};
