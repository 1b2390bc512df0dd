#pragma once
// Keeps the chain of a body: each member takes in what the one before it gives out. Features are put into the chain,
// taken out and moved within it or to another body.
#include "PartKernel/interfaces/QORIMfProcView.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "features/QORISpecAttrKey.h"
#include "features/QORISpecObject.h"

class QORMfProcViewImpl : public qor::Answers<qor::Object, QORIPrtProceduralView, QORIMfProcView> {
 public:
  // What the feature works on bounds how far back it can go.
  virtual HRESULT GetImpactedSpecifications(QORListValQORISpecObject_var&) { return S_OK; }
  HRESULT GetInsertionParameters(const QORISpecObject_var& destination, QORISpecObject_var& father,
                                 QORISpecObject_var& before, QORISpecObject_var& after, QORISpecObject_var& backup,
                                 int& position) override;
  // The given destination, else the part's current feature; E_FAIL when there is neither.
  virtual HRESULT GetEffectiveDestination(const QORISpecObject_var& destination, QORISpecObject_var& effective);

  void Reorder(const QORISpecObject_var& destination) override;
  void GetLimitPositionsForReorder(QORListValQORISpecObject_var& features) override;
  void ExtractFromProceduralView() override;
  void InsertInProceduralView(const QORISpecObject_var& destination) override;

  virtual QORISpecAttrKey* GetResultInKey() { return nullptr; }
  virtual QORISpecAttrKey* GetResultOutKey() { return nullptr; }

  void PlugIns(const QORISpecObject_var& before) override;
  void PlugOuts(const QORISpecObject_var& after) override;
  void Aggregate(const QORISpecObject_var& father, const QORISpecObject_var& before, const QORISpecObject_var& after,
                 const QORISpecObject_var& backup, int& position) override;
};
