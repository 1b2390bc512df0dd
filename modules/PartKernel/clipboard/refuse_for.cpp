#include "PartKernel/clipboard/refuse_for.h"

#include "features/QORIAlias.h"
#include "system/errors.h"

void RefuseFor(const char* reason, const QORISpecObject_var& shape) {
  auto* refusal = new QORInputError(reason, "MechModNLS");
  QORUnicodeString name = qor::AliasOf(shape);
  refusal->SetNLSParameters(1, &name);
  qor::Raise(refusal);
}
