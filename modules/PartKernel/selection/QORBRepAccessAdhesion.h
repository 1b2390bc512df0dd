#pragma once
// The selection that a naming node bears: a face, a border edge, a wire edge or a border vertex. There is one for each
// node, made when the node is first asked for an interface of it, and it lives as long as the node. A node that was
// merged with others into one face bears the selection of its part: that face, by this name.
#include "PartKernel/interfaces/QORIBorderFVertex.h"
#include "PartKernel/interfaces/QORIBorderREdge.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIWireREdge.h"
#include "PartKernel/selection/BRepSelection.h"
#include "geometry/QORIOrientation.h"

// Whether the selection of a node may answer an interface that belongs to one kind of element.
extern "C" int QORBRepAccessPreCond(QORBaseUnknown* object, const GUID* interfaceId);

class QORBRepAccessAdhesion
    : public qor::Answers<BRepSelection, QORIRSur, QORIBorderREdge, QORIWireREdge, QORIBorderFVertex, QORIOrientation> {
  QOR_CLASS(QORBRepAccessAdhesion, QORExtensionAdapter)

 public:
  QORBRepAccessAdhesion();
  ~QORBRepAccessAdhesion() override;

  int Init(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
           QORMfBRepAccessElementType type) override;

  void Init() override {}

  int CheckValidity() override;
  void SetValid(int valid) override;
  int IsEqual(const QORBaseUnknown* other) const override;
  QORMfBRepAccessElementType GetBRepElementType() override;

  QORBrpObject* GetBrpObject() override;
  QORBrpScope* GetCreatingScope() override;
  QORListPtrQORBrpScope ListCreatingScopes() override;
  int IsInScope(QORBrpScope* scope) override;  // position of the node in the scope
  QORBrpScope* GetSelectingScope() override;
  void SetSelectingScope(QORBrpScope* scope) override;
  QORCell_var GetSelectingCell() override;
  using BRepSelection::GetSelector;
  QORReportSelect* GetSelector(int mode) override;

  QORISpecObject_var GetLastFeature() override;
  QORISpecObject_var GetInitialFeature(QORMfNodeReportType reportType) override;
  QORISpecObject_var GetInitialFeature() override;
  QORListPtrQORIBRepAccess ListDescendantAccesses(const QORISpecObject_var& feature,
                                                  QORMfNodeReportType reportType) override;
  QORListPtrQORIBRepAccess ListAncestorAccesses(const QORIGeometricalElement_var& support,
                                                QORMfNodeReportType reportType) override;
  QORListPtrQORIBRepAccess ListModificationAccesses() override;
  QORListValQORISpecObject_var ListModificationFeatures() override;

  QORListPtrQORFace ListFaces() override;
  QORIMfFsur_var CreateFsurFeature(const QORIPrtContainer_var& container, unsigned long flags) override;
  QORIMfBRepFeature_var CreateRsurFeature(const QORIPrtContainer_var& container, const QORISpecObject_var& support,
                                          unsigned long flags) override;
  QORIMfBorderRedge_var CreateBorderRedgeFeature(const QORIPrtContainer_var& container,
                                                 const QORISpecObject_var& support) override;
  QORIMfWireRedge_var CreateWireRedgeFeature(const QORIPrtContainer_var& container,
                                             const QORISpecObject_var& support) override;
  QORIMfBorderFvertex_var CreateBorderFvertexFeature(const QORIPrtContainer_var& container) override;

  int GetOrientation(const QORBody_var& body) override;
  QORMathPoint GetCenter(const QORBody_var& body) override;

 protected:
  QORBrpScope* GetHomeScope() override { return GetCreatingScope(); }

  QORISpecObject_var GetFeatureOfFactory() override;
  std::span<const Featurization> Featurizations() override;

  QORISpecObject_var GetPickedFeature() override { return selectingFeature; }

 private:
  QORBrpScope* ChooseScope();
  QORBrpObject* NodeOfFace();  // of a part that of the whole face
  QORListPtrQORIBRepAccess Select(const QORListPtrQORBrpObject& selected, QORBrpScope* scope);
  QORFace_var FindFace(QORBody_var& body);  // without a body it is found, too

  QORBrpObject* whole = nullptr;        // the node of the selected face, when this one names only a part of it
  QORISpecObject_ARH selectingFeature;  // outlives its result, which gets a new scope at each update
};
