#include "PartKernel/clipboard/unheld_constraints.h"

#include <utility>
#include <vector>

#include "PartKernel/clipboard/left_out.h"
#include "PartKernel/interfaces/QORICst.h"
#include "features/LifeCycleObject.h"
#include "features/QORIAlias.h"
#include "features/clipboard/cut_and_paste.h"
#include "system/errors.h"

struct UnheldConstraint {
  QORISpecObject_var copy;
  QORUnicodeString name;
};

static std::vector<UnheldConstraint> unheldConstraints;  // of the paste that runs

void NoteUnheldConstraint(const QORISpecObject_var& copy, const QORISpecObject_var& source) {
  const QORBaseUnknown_var original = qor::OriginalOf(source);  // gone when it was cut
  unheldConstraints.push_back({copy, qor::AliasOf(original && !original->IsNull() ? original : source)});
}

void ForgetUnheldConstraints() { unheldConstraints.clear(); }

QORListValQORBaseUnknown_var WithoutUnheldConstraints(const QORListValQORBaseUnknown_var& pasted) {
  const std::vector<UnheldConstraint> unheld = std::exchange(unheldConstraints, {});
  if (!unheld.empty() && int(unheld.size()) == pasted.Size())
    qor::Raise(new QORInputError("NeedsElements", "MechModNLS"));
  QORListValQORBaseUnknown_var arrived;
  for (const QORBaseUnknown_var& object : pasted) {
    QORICst_var constraint = object;
    if (constraint && !constraint->GetElements().Size())
      LifeCycleObject_var(object)->remove(0);
    else
      arrived.Append(object);
  }
  for (const auto& [copy, name] : unheld) GetLeftOut()("LeavesConstraints", name);
  return arrived;
}
