#include "PartKernel/features/CycleMark.h"

#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORIContainer.h"
#include "features/QORISpecEvents.h"
#include "features/QORISpecObject.h"
#include "features/QORSpecContStream.h"
#include "system/catalogs.h"

CycleMark::CycleMark() { SetDiagnostic(1, QORMsgCatalog::BuildMessage("MechModError", "MfErrUpdateCycle")); }

void CycleMark::StoreOn(const QORISpecObject_var& feature) {
  QORIUpdateError_var errors = feature;
  if (errors) errors->SetUpdateError(this);
  if (!errors || errors->GetUpdateError() != this) return LetGo();
  AddCallback(this, feature->GetImpl(), QORISpecEvents_var(feature)->GetDestructionEventName(), &CycleMark::OnGone);
  AddCallback(this, feature->GetFeatContainer()->GetImpl(), QORSpecContStream::EvtRemoveContainer(),
              &CycleMark::OnGone);
}
void CycleMark::LetGo() {
  if (std::exchange(kept, false)) Release();
}
