#pragma once
// The selection of a vertex where faces meet.
#include "PartKernel/interfaces/QORIFVertex.h"
#include "PartKernel/selection/QORBRepAccessImpl.h"

class QORFVertexImpl : public qor::Answers<QORBRepAccessImpl, QORIFVertex> {
  QOR_CLASS(QORFVertexImpl, QORBRepAccessImpl)

 public:
  QORFVertexImpl(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                 const QORListPtrQORBrpObject& nodes);

  QORListPtrQORVertex ListVertices() override;
  QORListPtrQORIBRepAccess ListRSurs() override;
  QORIMfFvertex_var FeaturizeIn(const QORIPrtContainer_var& container, unsigned long flags) override;
};
