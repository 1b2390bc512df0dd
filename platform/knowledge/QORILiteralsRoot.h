#pragma once
// Tells where the parameters of a container are listed.
#include "system/component.h"
#include "system/text.h"

QOR_DECLARE(QORIDescendants)

class QORILiteralsRoot : public QORBaseUnknown {
  QOR_INTERFACE(QORILiteralsRoot, QORBaseUnknown, "07ca3515-51a8-5004-9c43-f8ecd64afe41", "KnowledgeItf")
  virtual QORIDescendants_var GetLiteralsRoot() = 0;
  virtual QORString GetContextName() = 0;
};
QOR_HANDLE(QORILiteralsRoot)
