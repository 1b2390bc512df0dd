#pragma once
// What roots of features have in common: the part, its bodies and its geometrical sets.
#include "PartKernel/features/QORMfMechanicalFeature.h"

class QORMfRootAnalysisExt : public QORMfMechanicalFeature {
  QOR_CLASS(QORMfRootAnalysisExt, QORMfMechanicalFeature)
  void SearchByName(const QORUnicodeString& name, QORListValQORISpecObject_var& found) override;

 protected:
  // From its first update on, a root is as up to date as its children.
  void DependOnChildren();
  // The error of a feature below becomes an error of the root, which names that feature as sick. Both stay where people
  // look them up; the new one is thrown.
  [[noreturn]] void PassOn(QORMfErrUpdate* cause);
  QORMfErrUpdate* Repeat(const QORMfErrUpdate& cause);  // with a reference for the caller
};
