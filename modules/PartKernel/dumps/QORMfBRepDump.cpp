#include "PartKernel/dumps/QORMfBRepDump.h"

#include "features/QORISpecObject.h"
#include "system/errors.h"

static QORUnicodeString ShownName(const QORISpecObject_var& feature) {
  QORUnicodeString name = feature->GetDisplayName();
  return name.IsEmpty() ? feature->GetName() : name;
}

QORUnicodeString QORMfBRepDump::GetFeatureFullName(const QORISpecObject_var& feature) {
  QORUnicodeString name;
  if (!feature) return name;
  Flush(qor::Guard([&] {
    name = ShownName(feature);
    for (QORISpecObject_var father = feature->GetFather(); father; father = father->GetFather())
      name = ShownName(father) + "/" + name;
  }));
  return name;
}
