#pragma once
// Leads from a selection to the feature that tells of its changes.
#include "system/component.h"

QOR_DECLARE(QORIModelEvents)

class QORIAccessReferenceObject : public QORBaseUnknown {
  QOR_INTERFACE(QORIAccessReferenceObject, QORBaseUnknown, "beff3527-250f-4188-b2af-a215da49c2e2", "SysKernel")
  virtual QORIModelEvents_var GetReferenceObject() = 0;
};
QOR_HANDLE(QORIAccessReferenceObject)
