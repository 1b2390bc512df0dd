#pragma once
// Keeps the chain of a body: each member takes in what the one before it gives out. Features are put into the chain,
// taken out, and moved within it or to another body.
#include "PartKernel/interfaces/QORIMfProcView.h"
#include "PartKernel/interfaces/QORIPrtProceduralView.h"
#include "features/QORISpecObject.h"

class QORMfProcViewImpl : public qor::Answers<qor::Object, QORIPrtProceduralView, QORIMfProcView> {
 public:
  // A refused destination leaves everything as it was.
  void Reorder(const QORISpecObject_var& destination) override;
  // The features that this one may not go before, because of what it works on.
  void GetLimitPositionsForReorder(QORListValQORISpecObject_var& features) override;

  virtual HRESULT GetImpactedSpecifications(QORListValQORISpecObject_var&) { return S_OK; }

  // The feature stays where it is among the children of its father.
  void ExtractFromProceduralView() override;

  void InsertInProceduralView(const QORISpecObject_var& destination) override;
  HRESULT GetInsertionParameters(const QORISpecObject_var& destination, QORISpecObject_var& father,
                                 QORISpecObject_var& before, QORISpecObject_var& after, QORISpecObject_var& backup,
                                 int& position) override;
  // The given destination, else the part's current feature; E_FAIL when there is neither.
  virtual HRESULT GetEffectiveDestination(const QORISpecObject_var& destination, QORISpecObject_var& effective);
  void PlugIns(const QORISpecObject_var& before) override;
  void PlugOuts(const QORISpecObject_var& after) override;
  void Aggregate(const QORISpecObject_var& father, const QORISpecObject_var& before, const QORISpecObject_var& after,
                 const QORISpecObject_var& backup, int& position) override;

 protected:
  QORISpecObject_var Self() const { return GetImpl(); }

  QORISpecObject_var GetPart() const;  // empty outside of any
};
