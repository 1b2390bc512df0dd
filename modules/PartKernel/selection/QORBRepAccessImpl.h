#pragma once
// The selection of a cell without a naming node: an inner edge, an inner vertex or a wire vertex, which are named by
// the faces or wire edges that meet there. It lives as long as somebody holds it. Whoever makes one calls Init().
#include "PartKernel/selection/BRepSelection.h"

class QORBRepAccessImpl : public BRepSelection {
  QOR_CLASS(QORBRepAccessImpl, QORImplementationAdapter)
  static constexpr bool CreatedByName = false;

 public:
  int Init(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
           QORMfBRepAccessElementType type) override;  // refused
  void Init() override;
  int CheckValidity() override;  // it takes two nodes or more, all of them current
  int IsEqual(const QORBaseUnknown* other) const override;
  QORMfBRepAccessElementType GetBRepElementType() override;

  QORBrpObject* GetBrpObject() override { return nullptr; }

  QORBrpScope* GetCreatingScope() override { return nullptr; }

  QORListPtrQORBrpScope ListCreatingScopes() override;
  int IsInScope(QORBrpScope* scope) override;
  QORBrpScope* GetSelectingScope() override;
  void SetSelectingScope(QORBrpScope* scope) override;
  using BRepSelection::GetNecessaryFeatures, BRepSelection::GetSelector, BRepSelection::IsImpactedBy,
      BRepSelection::ResolveBRep, BRepSelection::ResolveCells, BRepSelection::ResolveNodeAccesses,
      BRepSelection::ResolveSupportCells;
  QORReportSelect* GetSelector(int mode) override;
  void SetSelector(QORReportSelect* selector) override;
  int IsImpactedBy(const QORISpecObject_var& feature, int mode) override;
  QORListValQORISpecObject_var GetNecessaryFeatures(int mode) override;

  QORListValQORBaseUnknown_var ResolveNodeAccesses() override;
  QORListValQORBaseUnknown_var ResolveAccesses();  // the selections on its nodes, empty ones too
  // These find the element as it was picked, whatever the mode.
  QORListValQORBaseUnknown_var ResolveBRep(QORBrpScope* scope, int mode) override;
  QORListValQORBaseUnknown_var ResolveCells(QORBrpScope* scope, int mode) override;
  QORListValQORBaseUnknown_var ResolveSupportCells(QORBrpScope* scope, QORRawCollint& counts, int mode) override;
  QORISpecObject_var GetLastFeature() override;
  QORISpecObject_var GetInitialFeature(QORMfNodeReportType reportType) override;
  QORISpecObject_var GetInitialFeature() override;
  QORListPtrQORIBRepAccess ListDescendantAccesses(const QORISpecObject_var& feature,
                                                  QORMfNodeReportType reportType) override;
  QORListPtrQORIBRepAccess ListAncestorAccesses(const QORIGeometricalElement_var& support,
                                                QORMfNodeReportType reportType) override;
  QORListPtrQORIBRepAccess ListModificationAccesses() override;      // refused
  QORListValQORISpecObject_var ListModificationFeatures() override;  // refused, except for edges

  // It is no border, valid or not.
  QORISpecObject_var FeaturizeBorder(const QORISpecObject_var&, unsigned long) override { return nullptr; }

  using FeaturizeForms::FeaturizeBorder;

 protected:
  // Takes over the selector. Selector and nodes may be missing: they are found when they are needed.
  QORBRepAccessImpl(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                    const QORListPtrQORBrpObject& nodes, QORMfBRepAccessElementType type);
  ~QORBRepAccessImpl() override;

  QORBrpScope* GetHomeScope() override { return GetSelectingScope(); }

  QORISpecObject_var GetFeatureOfFactory() override { return GetLastFeature(); }

  std::span<const Featurization> Featurizations() override;
};
