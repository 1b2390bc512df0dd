#pragma once
// The rules of features that make no demands on a paste: no inputs to lead elsewhere, any place will do.
#include "PartKernel/interfaces/QORIMechanicalCCP.h"
#include "features/QORISpecObject.h"

template <class Base>
class PlainCCPRules : public qor::Answers<Base, QORIMechanicalCCP> {
 public:
  QORListValQORISpecObject_var GiveMeYourFavoriteSpecifications() const override { return {}; }

  int IsElementValidForPaste(QORPathElement*) const override { return 1; }

  QORMathPoint GetAnchorPoint() const override { return {0, 0, 0}; }

  QORMathDirection GetReferenceNormal() const override { return {}; }

  int CanBeDeleted(QORListValQORISpecObject_var) const override { return 1; }

  int CanBeCopied() const override { return 1; }
};
