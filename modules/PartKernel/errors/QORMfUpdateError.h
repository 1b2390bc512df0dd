#pragma once
// Keeps the update error of one feature in the feature's attribute "__UpdateError", which holds its address.
#include "PartKernel/interfaces/QORIUpdateError.h"

class QORMfUpdateError : public qor::Answers<qor::Object, QORIUpdateError> {
 public:
  explicit QORMfUpdateError(QORBaseUnknown* feature = nullptr);

  // Replaces the feature's error: a cycle error is dropped, any other is merged into the new one.
  void SetUpdateError(QORMfErrUpdate* error) override;
  void UnsetUpdateError() override;
  QORMfErrUpdate* GetUpdateError() override;
  int TestExistingUpdateError() override;  // 1 also when the stored error is gone by now
  QORUnicodeString GetFullDiagnostic(int indent) override;

  // Form features have errors of their own; others do not.
  void SetFormUpdateError(QORMfErrUpdate*) override {}

  void UnsetFormUpdateError() override {}

  QORMfErrUpdate* GetFormUpdateError() override { return nullptr; }

  void BuildErrorRep() override {}

  void UnreferenceErrorRep() override {}

 private:
  void MergeStoredInto(QORMfErrUpdate* error);
  void Notify(int errorSet);

  QORBaseUnknown* feature;
};
