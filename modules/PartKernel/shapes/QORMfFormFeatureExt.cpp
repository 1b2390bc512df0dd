#include "PartKernel/shapes/QORMfFormFeatureExt.h"

#include "PartKernel/catalog/FeatureNames.h"
#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/features/kept_errors.h"
#include "PartKernel/traces/TraceLines.h"

static TraceLines formTrace("MMError", "QORMfStartup trace");

QOR_REGISTER(QORMfFormFeatureExt, DataExtension, "RidadudovaZavuzaz", "MechanicalFormFeature")
QOR_ANSWERS(QORMfFormFeatureExt, QORIUpdateError)
QOR_ANSWERS(QORMfFormFeatureExt, QORIGeometricalElement)

void QORMfFormFeatureExt::SetFormUpdateError(QORMfErrUpdate* error) {
  QORISpecObject_var self = GetImpl();
  formTrace("+++++ (QORMfFormFeatureExt::SetFormUpdateError) sur le feature : ", self);
  if (TestExistingUpdateError()) return;
  MfAssert(!GetFormUpdateError(), "0");
  formTrace("  +++++ (QORMfFormFeatureExt::SetFormUpdateError) : creation d une erreur d Update sur : ", self);
  AddAttribute(MaFormUpdateError, tk_pointer, sp_NEUTRAL)->SetPointer(error);
  error->SetAssociatedFeature(self);
  SetUpToDate(0);
}

// Also what an error left behind that was deleted meanwhile.
void QORMfFormFeatureExt::UnsetFormUpdateError() {
  formTrace("+++++ (QORMfFormFeatureExt::UnsetFormUpdateError) sur le feature : ", QORISpecObject_var(GetImpl()));
  QORMfErrUpdate* error = GetFormUpdateError();
  if (QORISpecAttribute_var stored = GetAttribute(MaFormUpdateError)) RemoveAttribute(stored);
  KeptErrors::Drop(error);
}

QORMfErrUpdate* QORMfFormFeatureExt::GetFormUpdateError() {
  QORISpecAttribute_var stored = GetAttribute(MaFormUpdateError);
  return stored ? static_cast<QORMfErrUpdate*>(stored->GetPointer()) : nullptr;
}
