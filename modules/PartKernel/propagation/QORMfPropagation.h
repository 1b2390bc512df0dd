#pragma once
// The rule by which a selection of cells spreads over its body. It belongs to the feature that keeps what else was
// picked (QORMfSuperBRepFeature) and reads everything from there. This one leaves the selection as it is;
// spreading_propagations.cpp has those that follow tangent edges and faces.
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"

class QORMfPropagation : public qor::Answers<QORMfMechanicalFeature, QORIMfPropagation, QORIDump> {
  QOR_CLASS(QORMfPropagation, QORMfMechanicalFeature)
  using Cells = QORListValQORBaseUnknown_var;

  void Init() override {}

  int GetNbInits() override;
  int GetCells(int index, QORBrpScope* scope, Cells& cells) override;
  QORBody_var GetBody(QORBrpScope* scope) override;
  int ResolveInitialCells(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) override;
  QORIMfBRep_var GetInitialBRep() override;
  QORNamingReference* GetNamingReference() override;
  int IsSame(const QORIMfPropagation_var& other) override;  // two of one kind are
  QORUnicodeString GetJournalingName() override;

  int IsSolvable(QORBrpScope*, QORMfResolution) override { return 1; }

  void Resolve(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) override;
  void ResolveSecours(QORBrpScope* scope, Cells& fallbackCells, Cells& cells, QORMfResolution resolution) override;
  void Dump(int) override;

 private:
  QORIMfSuperBRepFeature_var GetSuperBRepFeature() const;  // raises an error as long as it belongs to none
};
