#pragma once
// The selection of a vertex where wire edges meet.
#include "PartKernel/interfaces/QORIWireFVertex.h"
#include "PartKernel/selection/QORBRepAccessImpl.h"

class QORWireFVertexImpl : public qor::Answers<QORBRepAccessImpl, QORIWireFVertex> {
  QOR_CLASS(QORWireFVertexImpl, QORBRepAccessImpl)

 public:
  QORWireFVertexImpl(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                     const QORListPtrQORBrpObject& nodes);

  QORIMfWireFvertex_var FeaturizeWireFvertex(const QORIPrtContainer_var& container) override;
};
