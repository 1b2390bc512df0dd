#pragma once
// What all mechanical features have in common: their update and its errors, their place among fathers and neighbours,
// their part. The extensions of more specific types derive from this one and replace what differs.
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfRestore.h"
#include "PartKernel/interfaces/QORIUpdateError.h"
#include "features/records/QORSpecObjectExt.h"

class QORError;

class QORMfMechanicalFeature
    : public qor::Answers<QORSpecObjectExt, QORIMechanicalFeature, QORIUpdateError, QORIMfRestore> {
  QOR_CLASS(QORMfMechanicalFeature, QORSpecObjectExt)
  // Clears an old cycle error first. The loop's last member turns the cycle into errors on all its public members;
  // every other error passes unchanged and is stored nowhere.
  int Update(QORIDomain_var domain) override;

  // The neighbours in its chain join hands, and people who worked on it go on at that place.
  void remove(int closing) override;

  int RestoreDelegatedInterfaces() override { return 0; }

  // Neighbours in the father's list of features.
  QORIMechanicalFeature_var GetNext() override;
  QORIMechanicalFeature_var GetPrevious() override;
  void InsertAfter(QORIMechanicalFeature_var target) override;

  QORIMechanicalFeature_var GetMechanicalFather() override;
  QORListValQORISpecObject_var ListMechanicalFathers() override;  // nearest first
  void ChangeMechanicalFather(QORIMechanicalFeature_var father) override;

  void SearchByName(const QORUnicodeString&, QORListValQORISpecObject_var&) override {}  // geometry and parts search

  void Analyse(const char*, QORListValQORBaseUnknown_var&, int, int) override {}

  void Analyse(const char*, QORListValQORBaseUnknown_var&, int) override {}

  // Through the structure analysis, which new code asks itself.
  void AnalyseParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  void AnalyseChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  void AnalyseDirectParents(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  void AnalyseDirectChildren(const char* interfaceName, QORListValQORBaseUnknown_var& found) override;
  QORListValQORISpecObject_var* GetLastParents(const char* interfaceName,
                                               const QORListValQORBaseUnknown_var& features) override;
  QORListValQORISpecObject_var* GetFirstChildren(const char* interfaceName,
                                                 const QORListValQORBaseUnknown_var& features) override;
  QORListValQORISpecObject_var ListParents() override;
  QORListValQORISpecObject_var ListChildren() override;

  void SetUpdateError(QORMfErrUpdate* error) override;
  void UnsetUpdateError() override;
  QORMfErrUpdate* GetUpdateError() override;

  void SetFormUpdateError(QORMfErrUpdate*) override {}  // form features have errors of their form, too

  void UnsetFormUpdateError() override {}

  QORMfErrUpdate* GetFormUpdateError() override { return nullptr; }

  QORUnicodeString GetFullDiagnostic(int indent) override;
  int TestExistingUpdateError() override;

  void BuildErrorRep() override {}

  void UnreferenceErrorRep() override {}

  void GetFamily(QORListValQORISpecObject_var& family) override;  // all descendants, each after its own

  // What the feature uses from outside of its family; resetting deletes that.
  void GetExternalSpecifications(QORListValQORISpecObject_var&, QORListValQORISpecObject_var&) override {}

  void ResetAllExternalSpecifications(QORListValQORISpecObject_var& family) override;

  int UnsetImplementationValue() override { return 0; }

  int TestImplementationValue() { return 1; }

  // The path from the part down to this feature, with the context's objects above the part and the leaf below; a new
  // one for the caller, or null.
  QORPathElement* BuildPathElement(QORPathElement* context, QORBaseUnknown* leaf) override;
  QORISpecObject_var GetPart() const override;

 protected:
  virtual void DeleteResults() {}  // as a part of its removal

  // Stores the error of an update cycle on each member that users see and on this feature, and throws it.
  [[noreturn]] void RaiseCycle(const QORListValQORISpecObject_var& cycle);
  // The same for a formula that an update could not compute, with the features whose values it gives. Other errors, and
  // none, are left alone.
  void RaiseFormula(QORError* error);

 private:
  enum Choice { Last, First };

  QORListValQORISpecObject_var* GetACoupleOfChildren(Choice choice, const char* interfaceName,
                                                     const QORListValQORBaseUnknown_var& features);
};
