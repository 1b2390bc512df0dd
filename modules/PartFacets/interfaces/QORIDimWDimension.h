#pragma once
// Writes a stored style.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIDimWDimension : public QORBaseUnknown {
  QOR_INTERFACE(QORIDimWDimension, QORBaseUnknown, "81df1996-a27b-1020-8679-08006909900e", "MecModInterfaces")
  virtual void AttachTo(const QORISpecObject_var& feature) = 0;
  virtual void SetVerticalOffset(double offset) = 0;
  virtual void SetTextOffsets(double center, double verticalCallout) = 0;
  virtual void ReservedStyleOperation() = 0;
};
QOR_HANDLE(QORIDimWDimension)
