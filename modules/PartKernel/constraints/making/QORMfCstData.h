#pragma once
// What a type of constraints is made of, and whether given elements may carry one. Answered by the type features of the
// catalog, such as "CstType_Distance"; this class itself answers for "ConstraintType", of which no constraint is.
// cst_type_rules.h has the table that tells the types apart.
#include "PartKernel/interfaces/QORICstData.h"
#include "features/QORISpecObject.h"

struct CstTypeRules;

class QORMfCstData : public qor::Answers<qor::Object, QORICstData> {
  QOR_CLASS(QORMfCstData, QORBaseUnknown)
  QORISpecObject_var GetStartUp() override;
  int GetNbElements() override;
  QORListValQORUnicodeString ListAttributes(QORFeatureType kind1, QORFeatureType kind2) override;
  QORListValQORUnicodeString ListValueMagnitudes() override;
  QORListValQORUnicodeString ListValueNames() override;
  QORCstElemValidity ValidElements(QORListValQORBaseUnknown_var elements, int dimension) override;

  // What the first elements themselves allow.
  QORCstElemValidity ValidElems(int count, QORListValQORBaseUnknown_var elements);
  // What both allow.
  QORCstElemValidity ComputeValidity(QORCstElemValidity required, QORCstElemValidity found);
  // Takes away the driving mode when no order of the bloc's constraints could solve this one too.
  QORCstElemValidity ValidSolve(int count, QORListValQORBaseUnknown_var elements, QORCstElemValidity validity);

 protected:
  virtual const CstTypeRules* Rules() const { return nullptr; }

 private:
  QORCstElemValidity TestSolve(int count, const QORListValQORBaseUnknown_var& elements, QORCstElemValidity validity);
};
