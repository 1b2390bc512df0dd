#include "PartKernel/errors/QORMfUpdateError.h"

#include "PartKernel/errors/QORMfErrUpdate.h"
#include "PartKernel/errors/trace.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"

static const char* const attributeName = "__UpdateError";

QORMfUpdateError::QORMfUpdateError(QORBaseUnknown* object) : feature(object ? object : qor::Unknown(this)) {}

void QORMfUpdateError::Notify(int errorSet) {
  if (QORIMMNotifier_var notifier = feature) notifier->NotifyUpdateError(&errorSet);
}

void QORMfUpdateError::MergeStoredInto(QORMfErrUpdate* error) {
  QORMfErrUpdate* old = QORIUpdateError_var(feature)->GetUpdateError();
  if (!old) return;
  error->SetDiagnostic(1, old->GetDiagnostic());
  error->RemoveSickFeature(old->GetAssociatedFeature());
  for (const QORISpecObject_var& sick : old->GetSickFeatures()) error->AddSickFeature(sick);
}

void QORMfUpdateError::SetUpdateError(QORMfErrUpdate* error) {
  QORISpecObject_var self = feature;
  QORIUpdateError_var errors = feature;
  errorTrace("");
  errorTrace("+++++ (QORMfUpdateError::SetUpdateError) sur le feature : ", self);
  bool present = errors->TestExistingUpdateError();
  QORMfErrUpdate* old = present ? errors->GetUpdateError() : nullptr;
  if (old && old->IsAKindOf(QORMfErrUpdateCycle::ClassName())) {
    errors->UnsetUpdateError();
    present = false;
    errorTrace("  +++++ (QORMfUpdateError::SetUpdateError) unset d une erreur de cycle");
  }
  bool store = true;
  if (present) {
    errorTrace("  +++++ (QORMfUpdateError::SetUpdateError) : this a deja une erreur d Update");
    if (old != error) {
      MergeStoredInto(error);
      errors->UnsetUpdateError();
    }
  } else {
    errorTrace("  +++++ (QORMfUpdateError::SetUpdateError) le feature n a pas d erreur d Update");
    if (error->GetAllSickFeatures().Locate(self)) {
      errorTrace("+++++ (QORMfUpdateError::SetUpdateError) on retrouve this dans les sick features en profondeur");
      errorTrace("  +++++ (QORMfUpdateError::SetUpdateError) : on ne cree pas d Erreur d Update");
      store = false;
    }
  }
  if (store) {
    errorTrace("  +++++ (QORMfUpdateError::SetUpdateError) : creation d une erreur d Update sur : ", self);
    QORISpecAttribute_var attribute = self->GetAttribute(attributeName);
    if (!attribute) attribute = self->AddAttribute(attributeName, tk_pointer, sp_NEUTRAL);
    error->SetAssociatedFeature(self);
    // What fails because of this feature is no reason for its own error: the error refuses it, now that it knows.
    for (const QORISpecObject_var& sick : error->GetSickFeatures()) error->AddSickFeature(sick);
    attribute->SetPointer(error);
    Notify(1);
    self->SetUpToDate(0);
  }
  errorTrace("+++++ (QORMfUpdateError::SetUpdateError) : sortie");
  errorTrace("");
}

void QORMfUpdateError::UnsetUpdateError() {
  QORISpecObject_var self = feature;
  errorTrace("+++++ (QORMfUpdateError::UnsetUpdateError) sur le feature : ", self);
  QORISpecAttribute_var attribute = self->GetAttribute(attributeName);
  if (!attribute) return;
  attribute->ClearValue();
  self->RemoveAttribute(attribute);
  Notify(0);
}

QORMfErrUpdate* QORMfUpdateError::GetUpdateError() {
  QORISpecObject_var self = feature;
  QORISpecAttribute_var attribute = self ? self->GetAttribute(attributeName) : nullptr;
  return attribute ? static_cast<QORMfErrUpdate*>(attribute->GetPointer()) : nullptr;
}

int QORMfUpdateError::TestExistingUpdateError() {
  QORISpecObject_var self = feature;
  return self && self->GetAttribute(attributeName) ? 1 : 0;
}

QORUnicodeString QORMfUpdateError::GetFullDiagnostic(int indent) {
  QORMfErrUpdate* error = GetUpdateError();
  return error ? error->GetFullDiagnostic(indent) : QORUnicodeString();
}
