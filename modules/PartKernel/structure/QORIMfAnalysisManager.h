#pragma once
// The analysis of the structure that runs on a container: one at a time.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfAnalysisManager : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfAnalysisManager, QORBaseUnknown, "58ced0ca-c805-11d2-99b0-0004ac9617e5", "RidadudovaZavuzaz")
  virtual void SetAnalysisCount(int count) = 0;  // 0: none runs, and nothing is recorded
  virtual int GetAnalysisCount() = 0;
  virtual void RecordFeature(const QORISpecObject_var& feature) = 0;  // it was analysed
  virtual int IsRecorded(const QORISpecObject_var& feature) = 0;      // its place in that order from 1 on, else 0
  virtual void ClearAnalysis() = 0;                                   // forgets those, and what lies below the root
  virtual void GetRootFeature(QORBaseUnknown_var& root) = 0;
  virtual void SetRootFeature(const QORISpecObject_var& root) = 0;  // and what lies below it, but for its own sketches
  virtual int IsRootDescendant(const QORISpecObject_var& feature) = 0;
  virtual int GetRecordedCount() = 0;

  // The B-Rep features of the container, between collecting and clearing.
  virtual void AppendBRepFeatures(QORListValQORISpecObject_var& features) = 0;
  virtual void CollectBRepFeatures() = 0;
  virtual void ClearBRepFeatures() = 0;
};
QOR_HANDLE(QORIMfAnalysisManager)
