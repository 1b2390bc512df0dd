#pragma once
// The selection of an edge where two faces meet.
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/selection/QORBRepAccessImpl.h"

class QORREdgeImpl : public qor::Answers<QORBRepAccessImpl, QORIREdge> {
  QOR_CLASS(QORREdgeImpl, QORBRepAccessImpl)

 public:
  QORREdgeImpl(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
               const QORListPtrQORBrpObject& nodes);

  QORListValQORISpecObject_var ListModificationFeatures() override;

  QORListPtrQOREdge ListEdgeCells() override;
  QORIRSur_var GetSideRSur(int side) override;  // 1 or 2
  QORIMfFedge_var FeaturizeFedge(const QORIPrtContainer_var& container, unsigned long flags) override;
  QORIMfBRepFeature_var FeaturizeRedge(const QORIPrtContainer_var& container, const QORISpecObject_var& support,
                                       unsigned long flags) override;
  QORMfSharpnessType IsSharp(const QORIGeometricalElement_var& element) override;
  QORMfSharpnessType IsSharp(QORBrpScope* scope) override;
  QORMfSharpnessType IsSharp() override;
  bool HasTwoFeatures() override;
  void GetTwoFeatures(QORISpecObject_var& feature1, QORISpecObject_var& feature2) override;

  // Where the faces beside it were merged, it belongs to these of them from now on.
  void SetParts(const QORListPtrQORBrpObject& parts);

 protected:
  QORListPtrQORBrpObject GetWantedNodes() override { return parts; }

 private:
  QORListPtrQORBrpObject parts;
};
