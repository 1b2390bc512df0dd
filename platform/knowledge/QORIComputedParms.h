#pragma once
// A feature whose parameters follow the model only when somebody asks for them.
#include "system/component.h"

class QORIComputedParms : public QORBaseUnknown {
  QOR_INTERFACE(QORIComputedParms, QORBaseUnknown, "f81aca7b-6032-4b24-af62-d3f26d451d6a", "KnowledgeItf")
  virtual void ComputeParameters() = 0;
};
QOR_HANDLE(QORIComputedParms)
