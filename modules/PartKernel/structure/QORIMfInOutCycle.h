#pragma once
// A feature's place on the way of an analysis. "Next" leads back towards the feature that was asked, "previous" on to
// the one that is being analysed.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfInOutCycle : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfInOutCycle, QORBaseUnknown, "123d49b4-e2ce-11d2-bde0-0004ac9617e5", "RidadudovaZavuzaz")
  virtual int DetectCycle() = 0;  // 1: the way back from this feature leads to it again
  virtual QORISpecObject_var GetPathNext() = 0;
  virtual void SetPathNext(const QORISpecObject_var& feature) = 0;
  virtual QORISpecObject_var GetPathPrevious() = 0;
  virtual void SetPathPrevious(const QORISpecObject_var& feature) = 0;  // ties or, empty, unties that feature too

  // Indentation of trace lines.
  virtual int GetLevel() = 0;
  virtual void ComputeLevel() = 0;
  virtual void ResetLevel() = 0;

  // 1: the feature is only searched for cycles and does not appear in the result.
  virtual void SetCycleDetectionMode(int mode) = 0;
  virtual void UnsetCycleDetectionMode() = 0;
  virtual int GetCycleDetectionMode() = 0;
};
QOR_HANDLE(QORIMfInOutCycle)
