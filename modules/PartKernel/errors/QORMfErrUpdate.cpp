#include "PartKernel/errors/QORMfErrUpdate.h"

#include "PartKernel/errors/trace.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"

QORMfErrUpdate::QORMfErrUpdate() : QORMfError(0x20001, "MfErrUpdate", "MechModError") {
  errorTrace("+++++ (QORMfErrUpdate::QORMfErrUpdate) constructeur sans argument");
}

QORMfErrUpdate::QORMfErrUpdate(const QORUnicodeString& text) : QORMfError(0x20001, "MfErrUpdate", "MechModError") {
  errorTrace("+++++ (QORMfErrUpdate::QORMfErrUpdate) constructeur avec chaine de debug : ", text);
  SetErrorString(text);
}

QORMfErrUpdate::QORMfErrUpdate(const QORListValQORISpecObject_var& features)
    : QORMfError(0x20001, "MfErrUpdate", "MechModError"), sick(features) {
  errorTrace("+++++ (QORMfErrUpdate::QORMfErrUpdate) constructeur avec liste de features sicks");
  for (int i = 1; i <= sick.Size(); ++i)
    errorTrace("  +++++ (QORMfErrUpdate::QORMfErrUpdate) feature sick ", i, " : ", sick[i]);
}

QORMfErrUpdate::QORMfErrUpdate(unsigned id) : QORMfError(id) {}

QORMfErrUpdate::QORMfErrUpdate(unsigned id, const char* key, const char* catalog) : QORMfError(id, key, catalog) {}

QORMfErrUpdate::QORMfErrUpdate(const QORMfErrUpdate&) = default;
QORMfErrUpdate& QORMfErrUpdate::operator=(const QORMfErrUpdate&) = default;

// Forgets this error where the feature still refers to it. The attribute stays: the feature is known to have failed. A
// newer error, or the one this is a copy of, is not touched.
QORMfErrUpdate::~QORMfErrUpdate() {
  errorTrace("+++++ (QORMfErrUpdate::~QORMfErrUpdate) destructeur");
  if (!associated) return;
  for (const char* name : {"__FormUpdateError", "__UpdateError"}) {
    QORISpecAttribute_var attribute = associated->GetAttribute(name);
    if (attribute && attribute->GetPointer() == this) attribute->ClearValue();
  }
}

QORISpecObject_var QORMfErrUpdate::GetAssociatedFeature() const { return associated; }

void QORMfErrUpdate::SetAssociatedFeature(const QORISpecObject_var& feature) {
  if (!feature) {
    errorTrace("+++++ (QORMfErrUpdate::SetAssociatedFeature) : feature specifie NULL_var");
    return;
  }
  errorTrace("+++++ (QORMfErrUpdate::SetAssociatedFeature) : ", feature);
  associated = feature;
}

// The error that a feature carries, null when it has none.
static QORMfErrUpdate* ErrorOf(const QORISpecObject_var& feature) {
  QORIUpdateError_var errors = feature;
  return errors && errors->TestExistingUpdateError() ? errors->GetUpdateError() : nullptr;
}

QORListValQORISpecObject_var QORMfErrUpdate::GetSickFeatures() const { return sick; }

QORListValQORISpecObject_var QORMfErrUpdate::GetAllSickFeatures() const {
  QORListValQORISpecObject_var all = sick;
  for (const QORISpecObject_var& feature : sick)
    if (QORMfErrUpdate* error = ErrorOf(feature)) all.Append(error->GetAllSickFeatures());
  return all;
}

void QORMfErrUpdate::AddSickFeature(const QORISpecObject_var& feature) {
  if (!feature) {
    errorTrace("+++++ (QORMfErrUpdate::AddSickFeature) : feature malade a ajouter NULL_var");
    return;
  }
  if (!sick.Locate(feature)) {
    sick.Append(feature);
    errorTrace("+++++ (QORMfErrUpdate::AddSickFeature) on ajoute : ", feature);
  }
  const char* refusal = nullptr;
  if (associated && associated == feature) {
    refusal = " car il est deja associe a l'erreur";
  } else if (QORMfErrUpdate* error = ErrorOf(feature)) {
    QORListValQORISpecObject_var deeper = error->GetAllSickFeatures();
    if ((associated && deeper.Locate(associated)) || deeper.Locate(feature))
      refusal = " car il est deja dans les sick features en profondeur";
  }
  if (!refusal) return;
  sick.RemoveValue(feature);
  errorTrace("  +++++ (QORMfErrUpdate::AddSickFeature) on retire : ", feature, refusal);
}

void QORMfErrUpdate::RemoveSickFeature(const QORISpecObject_var& feature) {
  errorTrace("+++++ (QORMfErrUpdate::RemoveSickFeature) on retire : ", feature);
  sick.RemoveValue(feature);
}

// Lines that only say "Update Error" leave nothing but their separator.
QORUnicodeString QORMfErrUpdate::GetDiagnostic() const {
  QORUnicodeString text;
  for (int i = 1; i <= diagnostic.Size(); ++i) {
    if (!(diagnostic[i] == "Update Error")) text += diagnostic[i];
    if (i < diagnostic.Size()) text += " / ";
  }
  return text;
}

QORUnicodeString QORMfErrUpdate::GetFullDiagnostic(int indent) const {
  QORUnicodeString text = "\n" + std::string(std::max(indent, 0), '\t');
  for (const QORISpecObject_var& feature : sick)
    if (ErrorOf(feature)) text += QORIUpdateError_var(feature)->GetFullDiagnostic(indent);
  return text;
}

QORMfErrBRepUpdate::QORMfErrBRepUpdate(const QORListValQORISpecObject_var& features) : QORMfErrBRepUpdate() {
  for (const QORISpecObject_var& feature : features) AddSickFeature(feature);
}
