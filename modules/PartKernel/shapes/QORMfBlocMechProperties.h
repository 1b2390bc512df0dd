#pragma once
// Blocs can be switched off. Whatever else answers as the feature of a bloc derives from this class, so that updates
// and people are told the same.
#include "PartKernel/interfaces/QORIMechanicalProperties.h"
#include "features/records/QORSpecObjectExt.h"

class QORMfBlocMechProperties : public qor::Answers<QORSpecObjectExt, QORIMechanicalProperties> {
  QOR_CLASS(QORMfBlocMechProperties, QORSpecObjectExt)
  int IsInactive() const override;
  void Activate() override;
  void InActivate() override;
};
