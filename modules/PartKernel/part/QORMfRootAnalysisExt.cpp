#include "PartKernel/part/QORMfRootAnalysisExt.h"

#include "PartKernel/catalog/QORKeySetMechMod.h"
#include "PartKernel/features/kept_errors.h"
#include "features/QORIAlias.h"
#include "features/QORISpecAttrAccess.h"

QOR_REGISTER(QORMfRootAnalysisExt, DataExtension, "RidadudovaZavuzaz", "MechanicalRoot")
QOR_ANSWERS(QORMfRootAnalysisExt, QORIMechanicalFeature)

void QORMfRootAnalysisExt::SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) {
  QORISpecAttrAccess_var self = GetImpl();
  if (QORIAlias_var(self)->GetAlias() == name) return found.Append(self);
  QORISpecAttrKey* children = QORKeySetMechMod::GetKeyMechanicalFeature_FtrList(self);
  for (int i = 1; i <= self->Size(children); ++i)
    if (QORIMechanicalFeature_var child = self->GetSpecObject(children, i)) child->SearchByName(name, found);
}

void QORMfRootAnalysisExt::DependOnChildren() {
  if (ActiveUpdate()) return;
  QORISpecAttrAccess_var self = GetImpl();
  QORISpecAttrKey* children = QORKeySetMechMod::GetKeyMechanicalFeature_FtrList(self);
  if (self->GetQuality(children) != sp_IN) self->SetQuality(children, sp_IN);
}

QORMfErrUpdate* QORMfRootAnalysisExt::Repeat(const QORMfErrUpdate& cause) {
  auto* error = new QORMfErrUpdate;
  error->SetDiagnostic(1, cause.GetDiagnostic());
  error->AddSickFeature(cause.GetAssociatedFeature());
  SetUpdateError(error);
  error->AddRef();
  KeptErrors::Keep(error);
  return error;
}

void QORMfRootAnalysisExt::PassOn(QORMfErrUpdate* cause) {
  QORMfErrUpdate* error = Repeat(*cause);
  KeptErrors::Keep(cause);
  qor::Raise(error);
}
