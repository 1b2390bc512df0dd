#pragma once
// Features for what comes with a selected face: its axis, its centre or apex, its plane. Such a feature owns another
// one for the face, its support, which answers whatever concerns the selection. The geometry is computed from the face
// at each build and becomes a body of its own. The kinds stand in sub_element_breps.cpp.
#include "PartKernel/brep/QORMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepSubElem.h"

QOR_DECLARE(QORGeometry)
QOR_DECLARE(QORIRSur)

class QORMfBRepSubElem : public qor::Answers<QORMfBRep, QORIMfBRepSubElem> {
  QOR_CLASS(QORMfBRepSubElem, QORMfBRep)
  using Object = QORBaseUnknown_var;
  using Feature = QORISpecObject_var;
  using Element = QORIGeometricalElement_var;
  using Text = QORUnicodeString;

 public:
  // --- Build and results ---
  void SetSubElementSupport(const Feature& face) override;
  int Build() override;
  QORGeometry_var ComputeGeometry(const Element& element) override;

  short GetDimension() override { return QORMfBRep::GetDimension(); }

  QORBrpScope* GetScope(QORBrpScope* supportScope = nullptr, int noCheck = 0) override;
  int DeleteScope() override;
  int ResolveCells(const Element& element, Objects& cells, int noCache = 0) override;
  Objects* GetImplementationValue(const char* interfaceName) override;
  QORBody_var GetBody(int buildMode) override;
  int RestoreDelegatedInterfaces() override;
  using QORMfBRep::GetBody, QORMfBRep::ResolveCells;

  // --- As a selection ---
  int IsSameLabel(const Text& label) override;
  int IsSameBRep(const Object& other) override;
  QORNamingReference* GetNamingReference() override;
  Feature GetFunctionalBRep(unsigned long flags) override;
  void Move(const QORMathTransformation&) override;  // refused: it lies where the face does
  Objects GetMovable() override;
  void Dump(int level) override;

  QORMfConnexityType GetConnexity(const Element&) override { return UnknownConnexity; }

  Objects ResolveBRep(const Element&) override { return {}; }

  // --- What the face answers ---
  int Init(const Text& label, const Object& support, int type, int body, int error, int mode) override {
    return Face()->Init(label, support, type, body, error, mode);
  }

  int Init(const Feature&, const Object&, int, int, int, int) override {
    NeedFace();
    return 0;
  }

  int Init(const Object& selection, const Object& support, int type, int body, int error, int mode) override {
    return Face()->Init(selection, support, type, body, error, mode);
  }

  QORMfBRepType GetBRepType() override { return Face()->GetBRepType(); }

  int IsBRepType(QORMfBRepType type) override { return Face()->IsBRepType(type); }

  int IsSuperBRepType(unsigned long kind) override { return Face()->IsSuperBRepType(kind); }

  int IsIntersectionBRep() override { return Face()->IsIntersectionBRep(); }

  int IsCompatibleSelection(const Object& selection) override { return Face()->IsCompatibleSelection(selection); }

  double GetBRepVersion() override { return Face()->GetBRepVersion(); }

  int Modify(const Object& selection, const Feature& support, int flags) override {
    return Face()->Modify(selection, support, flags);
  }

  int Modify(const Object& selection) override { return Face()->Modify(selection); }

  Feature GetSupport() override { return Face()->GetSupport(); }

  Feature GetMasterSupport() override { return Face()->GetMasterSupport(); }

  void SetSupport(const Object& attribute) override { Face()->SetSupport(attribute); }

  void SetSupport(const Feature& feature) override { Face()->SetSupport(feature); }

  void UnsetSupport() override { Face()->UnsetSupport(); }

  int RetargetSupport(int mode) override { return Face()->RetargetSupport(mode); }

  int RetargetSupport() override { return Face()->RetargetSupport(); }

  Feature GetChainedSupport() override { return Face()->GetChainedSupport(); }

  bool IsSupportChained() override { return Face()->IsSupportChained(); }

  Element GetSupportGeometricalElement(const Element& element) override {
    return Face()->GetSupportGeometricalElement(element);
  }

  QORBrpScope* GetSupportScope(const Element&) override { return PrivateFace()->GetSupportScope(nullptr); }

  short GetLowDimension() override { return Face()->GetLowDimension(); }

  short GetHighDimension() override { return Face()->GetHighDimension(); }

  Feature GetLabel() override { return Face()->GetLabel(); }

  void SetLabel(const Object& label) override { Face()->SetLabel(label); }

  QORReportSelect* GetSelector() override { return Face()->GetSelector(); }

  void ReleaseSelector(QORReportSelect* selector) override { Face()->ReleaseSelector(selector); }

  Text GetExtendedLabel() override { return Face()->GetExtendedLabel(); }

  void SetExtendedLabel(const Text& label) override { Face()->SetExtendedLabel(label); }

  void CreateSuperBRep(const QORIMfPropagation_var& propagation, unsigned long kind) override {
    Face()->CreateSuperBRep(propagation, kind);
  }

  void CreateSuperBRep(const QORIMfPropagation_var& propagation) override { Face()->CreateSuperBRep(propagation); }

  void SetIntersectionShapes(const Feature& shape1, const Feature& shape2) override {
    Face()->SetIntersectionShapes(shape1, shape2);
  }

  void SetIntersectionEdge(const Object& edge) override { Face()->SetIntersectionEdge(edge); }

  unsigned long GetSuperBRepType() override { return PrivateFace()->GetSuperBRepType(); }

  void SetSuperBRepType(unsigned long kind) override { PrivateFace()->SetSuperBRepType(kind); }

  int GetCard() override { return Face()->GetCard(); }

  int IsSolvable(const Element& element) override { return Face()->IsSolvable(element); }

  QORMfBRepBuildType GetBodyMode() override { return Face()->GetBodyMode(); }

  void SetBodyMode(int bodyMode) override { PrivateFace()->SetBodyMode(bodyMode); }

  int GetBuildErrorMode() override { return PrivateFace()->GetBuildErrorMode(); }

  QORListValQORISpecObject_var ListFeatures() override { return Face()->ListFeatures(); }

  int IsImpactedBy(const Feature& feature) override { return Face()->IsImpactedBy(feature); }

  QORListValQORISpecObject_var GetNecessaryFeatures() override { return Face()->GetNecessaryFeatures(); }

 protected:
  struct Kind {
    const Text& extension;  // of the face's naming reference
    const char* title;      // of its dump
    QORGeometry_var (*create)(const QORGeoFactory_var& factory, const QORGeometry_var& ofFace);
    QORIBRepAccess_var (*select)(const QORIRSur_var& face);
    Object (*faceOf)(const Object& other);  // of a feature or a selection of this kind; empty for others
  };

  virtual const Kind& GetKind() const = 0;

  Feature NeedFace() const;

 private:
  QORIMfBRep_var Face() const { return NeedFace(); }

  QORIMfBRepPriv_var PrivateFace() const { return NeedFace(); }

  bool IsInTrouble() override { return HasUpdateError(); }

  QORGeometry_var MakeGeometry(const Element& element, const QORGeoFactory_var& factory);
  void Store(const QORGeometry_var& geometry);
  void DumpAll();

  QORGeoFactory_var untilBuilt;  // holds the geometry as which it answers while it has no cells
};
