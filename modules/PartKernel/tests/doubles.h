#pragma once
// Constraints and selections of which everything is empty: a test overrides what its features are to answer.
#include "PartKernel/interfaces/QORICst.h"
#include "PartKernel/interfaces/QORIMfBRep.h"

class EmptyConstraint : public qor::Answers<qor::Object, QORICst> {
 public:
  QORIBloc_var GetRootBloc() const override { return {}; }

  void UnsetRootBloc() override {}

  int GetCstType() const override { return {}; }

  QORBaseUnknown_var GetCstObjectType() const override { return {}; }

  QORListValQORBaseUnknown_var ListCstAttr() const override { return {}; }

  QORICkeParm_var GetCstAttr(const QORUnicodeString&) const override { return {}; }

  QORUnicodeString GetCstAttrValue(const QORUnicodeString&) const override { return {}; }

  double GetCstAttrRealValue(const QORUnicodeString&) const override { return {}; }

  void SetCstAttrValue(const QORUnicodeString&, const QORUnicodeString&, int) override {}

  void SetCstAttrRealValue(const QORUnicodeString&, double, int) override {}

  QORUnicodeString GetCstMode() const override { return {}; }

  void SetCstMode(QORUnicodeString) override {}

  QORBaseUnknown_var GetElement1() const override { return {}; }

  QORBaseUnknown_var GetElement2() const override { return {}; }

  QORBaseUnknown_var GetElement3() const override { return {}; }

  QORBaseUnknown_var GetElement(int) const override { return {}; }

  QORListValQORBaseUnknown_var GetElements() const override { return {}; }

  void GetElements(QORBaseUnknown_var&, QORBaseUnknown_var&, QORBaseUnknown_var&) const override {}

  void SetElement(int, const QORBaseUnknown_var&) override {}

  QORListValQORBaseUnknown_var GetBloc1() const override { return {}; }

  QORListValQORBaseUnknown_var GetBloc2() const override { return {}; }

  void GetBlocs(QORListValQORBaseUnknown_var&, QORListValQORBaseUnknown_var&,
                QORListValQORBaseUnknown_var&) const override {}

  QORListValQORBaseUnknown_var GetBloc(const int&) const override { return {}; }

  void SetBloc1(QORIBloc_var) override {}

  void SetBloc2(QORIBloc_var) override {}

  QORICkeParm_var GetValue(int) const override { return {}; }

  QORICkeParm_var GetValue() const override { return {}; }

  QORListValQORBaseUnknown_var GetValues() const override { return {}; }

  double GetRealValue(int) const override { return {}; }

  double GetRealValue() const override { return {}; }

  QORRawColldouble GetRealValues() const override { return {}; }

  void SetValue(int, const QORICkeParm_var&) override {}

  void SetValue(const QORICkeParm_var&) override {}

  void SetRealValue(int, double) override {}

  void SetRealValue(double) override {}

  QORCstStatus ReadStatus() const override { return {}; }

  double ReadDistance(int) const override { return {}; }

  double ReadDistance() const override { return {}; }

  double ReadAngle(int) const override { return {}; }

  double ReadAngle() const override { return {}; }

  void ChangeSector(int) override {}

  int ReadSector() const override { return {}; }

  void Subscribe() override {}

  void UnSubscribe() override {}
};

class EmptySelection : public qor::Answers<qor::Object, QORIMfBRep> {
 public:
  int Init(const QORUnicodeString&, const QORBaseUnknown_var&, QORMfBRepType, QORMfBRepBuildType, QORMfBRepBuildError,
           QORMfBRepSupportType) override {
    return {};
  }

  int Init(const QORISpecObject_var&, const QORBaseUnknown_var&, QORMfBRepType, QORMfBRepBuildType, QORMfBRepBuildError,
           QORMfBRepSupportType) override {
    return {};
  }

  int Init(const QORBaseUnknown_var&, const QORBaseUnknown_var&, QORMfBRepType, QORMfBRepBuildType, QORMfBRepBuildError,
           QORMfBRepSupportType) override {
    return {};
  }

  QORMfBRepType GetBRepType() override { return {}; }

  int IsBRepType(QORMfBRepType) override { return {}; }

  int IsSuperBRepType(unsigned long) override { return {}; }

  int IsIntersectionBRep() override { return {}; }

  int IsSameLabel(const QORUnicodeString&) override { return {}; }

  int IsSameBRep(const QORBaseUnknown_var&) override { return {}; }

  int IsCompatibleSelection(const QORBaseUnknown_var&) override { return {}; }

  QORListPtrQORCell ListCells(const QORIGeometricalElement_var&) override { return {}; }

  QORListPtrQORGeometry ListGeometries(const QORIGeometricalElement_var&) override { return {}; }

  double GetBRepVersion() override { return {}; }

  int Modify(const QORBaseUnknown_var&, const QORISpecObject_var&, int) override { return {}; }

  int Modify(const QORBaseUnknown_var&) override { return {}; }

  QORISpecObject_var GetSupport() override { return {}; }

  QORISpecObject_var GetMasterSupport() override { return {}; }

  void SetSupport(const QORBaseUnknown_var&) override {}

  void SetSupport(const QORISpecObject_var&) override {}

  void UnsetSupport() override {}

  int RetargetSupport(int) override { return {}; }

  int RetargetSupport() override { return {}; }

  short GetLowDimension() override { return {}; }

  short GetHighDimension() override { return {}; }

  QORISpecObject_var GetChainedSupport() override { return {}; }

  bool IsSupportChained() override { return {}; }

  QORISpecObject_var GetLabel() override { return {}; }

  void SetLabel(const QORBaseUnknown_var&) override {}

  QORReportSelect* GetSelector() override { return {}; }

  void ReleaseSelector(QORReportSelect*) override {}

  QORUnicodeString GetExtendedLabel() override { return {}; }

  void SetExtendedLabel(const QORUnicodeString&) override {}

  void CreateSuperBRep(const QORIMfPropagation_var&, unsigned long) override {}

  void CreateSuperBRep(const QORIMfPropagation_var&) override {}

  void SetIntersectionShapes(const QORISpecObject_var&, const QORISpecObject_var&) override {}

  void SetIntersectionEdge(const QORBaseUnknown_var&) override {}

  int GetCard() override { return {}; }

  QORIGeometricalElement_var GetSupportGeometricalElement(const QORIGeometricalElement_var&) override { return {}; }

  int IsSolvable(const QORIGeometricalElement_var&) override { return {}; }

  QORMfConnexityType GetConnexity(const QORIGeometricalElement_var&) override { return {}; }

  QORListValQORBaseUnknown_var ResolveBRep(const QORIGeometricalElement_var&) override { return {}; }

  QORListPtrQORIRSur ListRSurs(const QORIGeometricalElement_var&, int) override { return {}; }

  QORListPtrQORIRSur ListRSurs(int) override { return {}; }

  QORMfBRepBuildType GetBodyMode() override { return {}; }

  QORBody_var GetBody(int) override { return {}; }

  QORBody_var GetBody() override { return {}; }

  QORListPtrQORCell ListFaces(QORBrpScope*, int) override { return {}; }

  QORListPtrQORCell ListFaces(const QORIGeometricalElement_var&, int) override { return {}; }

  QORListPtrQORCell ListFaces(int) override { return {}; }

  QORListPtrQORCell ListEdges(const QORIGeometricalElement_var&) override { return {}; }

  QORListValQORISpecObject_var ListFeatures() override { return {}; }

  int IsImpactedBy(const QORISpecObject_var&) override { return {}; }

  QORListValQORISpecObject_var GetNecessaryFeatures() override { return {}; }

  int RestoreDelegatedInterfaces() override { return {}; }

  QORNamingReference* GetNamingReference() override { return {}; }

  QORBody_var GetBodyOnError() override { return {}; }

  QORBody_var GetStoredBodyOnError() override { return {}; }

  QORListPtrQORCell ListCellsOnError() override { return {}; }
};
