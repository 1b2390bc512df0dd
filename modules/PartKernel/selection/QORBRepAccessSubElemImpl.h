#pragma once
// The selection of what comes with a face: its axis, its centre or apex, its plane. It stands on the selection of the
// face, which answers all questions about naming, history and results. The kinds (sub_element_selections.cpp) say what
// they are called and answer as their geometry.
#include <string_view>

#include "PartKernel/features/auto_release_handles.h"
#include "PartKernel/interfaces/QORIAccessReferenceObject.h"
#include "PartKernel/interfaces/QORIAlternateSelection.h"
#include "PartKernel/interfaces/QORIBRepAccessPriv.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/FeaturizeForms.h"
#include "features/QORIModelEvents.h"
#include "features/documents/QORExtensionAdapter.h"
#include "geometry/QORBody.h"
#include "geometry/QORCell.h"
#include "products/QORIMove.h"

QOR_DECLARE(QORIMfBRepFactory)
class QORNamingPart;

class QORBRepAccessSubElemImpl
    : public qor::Answers<QORImplementationAdapter, QORIBRepAccess, QORIBRepAccessPriv, QORIFeaturize, QORIMove,
                          QORIAccessReferenceObject, QORIDump, QORIAlternateSelection>,
      public FeaturizeForms {
  QOR_CLASS(QORBRepAccessSubElemImpl, QORImplementationAdapter)
  static constexpr bool CreatedByName = false;
  using Objects = QORListValQORBaseUnknown_var;
  using Accesses = QORListPtrQORIBRepAccess;
  using Features = QORListValQORISpecObject_var;
  using Feature = QORISpecObject_var;
  using Element = QORIGeometricalElement_var;

 public:
  explicit QORBRepAccessSubElemImpl(const QORIRSur_var& face) : face(face) {}

  ~QORBRepAccessSubElemImpl() override;
  int Init(const QORCell_var&, QORReportSelect*, QORBrpScope*, QORMfBRepAccessElementType) override;  // refused
  void Init() override;  // whoever makes a selection calls it

  // --- Validity, which it shares with the face: neither is valid without the other ---
  int IsNull() const override { return !valid; }

  int CheckValidity() override { return valid; }

  bool IsValid() override { return valid; }

  void SetValid(int valid) override;

  // --- What it is ---
  QORMfBRepAccessElementType GetBRepElementType() override { return GetKind().type; }

  int IsBRepElementType(QORMfBRepAccessElementType type) override { return type == GetKind().type; }

  QORBrpObject* GetBrpObject() override { return nullptr; }

  short GetCellDimension() override { return 0; }

  int IsEqual(const QORBaseUnknown* other) const override;
  int IsSame(const QORBaseUnknown_var& other) override;  // of the same kind, on the same face
  int IsSame(const QORBaseUnknown_var& other, int mode) override;
  QORUnicodeString GetTypedExtendedLabel(const Element& support, int mode) override;
  QORNamingReference* GetNamingReference(int mode, int form) override;

  QORNamingReference* GetNamingReference() override {
    return GetNamingReference(SelectorMode::Relimited, PlainReference);
  }

  // --- What the face answers ---
  QORUnicodeString GetExtendedLabel(const Element& support, int mode) override {
    return face->GetExtendedLabel(support, mode);
  }

  QORUnicodeString GetExtendedLabel(int mode) override { return face->GetExtendedLabel(mode); }

  QORUnicodeString GetExtendedLabel() override { return face->GetExtendedLabel(); }

  Feature GetSpecLabel(const Element& support, int mode) override { return face->GetSpecLabel(support, mode); }

  Feature GetSpecLabel(int mode) override { return face->GetSpecLabel(mode); }

  Feature GetSpecLabel() override { return face->GetSpecLabel(); }

  QORReportSelect* GetSelector(int mode) override { return face->GetSelector(mode); }

  QORReportSelect* GetSelector() override { return face->GetSelector(); }

  void SetSelector(QORReportSelect* selector) override { face->SetSelector(selector); }

  void ReleaseSelector(QORReportSelect* selector) override { face->ReleaseSelector(selector); }

  Feature GetLastFeature() override { return face->GetLastFeature(); }

  Feature GetInitialFeature(QORMfNodeReportType type) override { return face->GetInitialFeature(type); }

  Feature GetInitialFeature() override { return face->GetInitialFeature(); }

  Feature GetReferenceInitialFeature() override { return face->GetReferenceInitialFeature(); }

  Feature GetSelectingFeature() override { return face->GetSelectingFeature(); }

  Feature GetReferenceSelectingFeature() override { return face->GetReferenceSelectingFeature(); }

  QORCell_var GetSelectingCell() override { return face->GetSelectingCell(); }

  QORBody_var GetBody() override { return face->GetBody(); }

  QORBrpScope* GetSelectingScope() override { return face->GetSelectingScope(); }

  void SetSelectingScope(QORBrpScope* scope) override { face->SetSelectingScope(scope); }

  short GetLowDimension() override { return face->GetLowDimension(); }

  short GetHighDimension() override { return face->GetHighDimension(); }

  int AddDelegation(const QORCell_var& cell) override { return face->AddDelegation(cell); }

  int RestoreDelegation() override { return face->RestoreDelegation(); }

  int RemoveDelegation() override { return face->RemoveDelegation(); }

  Accesses ListDescendantAccesses(const Feature& feature, QORMfNodeReportType type) override {
    return face->ListDescendantAccesses(feature, type);
  }

  Accesses ListAncestorAccesses(const Element& support, QORMfNodeReportType type) override {
    return face->ListAncestorAccesses(support, type);
  }

  Accesses ListModificationAccesses() override { return face->ListModificationAccesses(); }

  Features ListModificationFeatures() override { return face->ListModificationFeatures(); }

  int IsImpactedBy(const Feature& feature, int mode) override { return face->IsImpactedBy(feature, mode); }

  int IsImpactedBy(const Feature& feature) override { return face->IsImpactedBy(feature); }

  Features GetNecessaryFeatures(int mode) override { return face->GetNecessaryFeatures(mode); }

  Features GetNecessaryFeatures() override { return face->GetNecessaryFeatures(); }

  Objects ResolveNodeAccesses(const Feature& feature, int mode) override {
    return face->ResolveNodeAccesses(feature, mode);
  }

  Objects ResolveNodeAccesses(QORBrpScope* scope, int mode) override { return face->ResolveNodeAccesses(scope, mode); }

  Objects ResolveNodeAccesses() override { return face->ResolveNodeAccesses(); }

  Objects ResolveAccessesOfDimension(QORBrpScope* scope, int dimension, int mode) override {
    return face->ResolveAccessesOfDimension(scope, dimension, mode);
  }

  Objects ResolveAccessesOfDimension(const Feature& feature, int dimension, int mode) override {
    return face->ResolveAccessesOfDimension(feature, dimension, mode);
  }

  Objects ResolveAccessesOfDimension(int dimension) override { return face->ResolveAccessesOfDimension(dimension); }

  Objects ResolveBRep(QORBrpScope* scope, int mode) override { return face->ResolveBRep(scope, mode); }

  Objects ResolveBRep(const Feature& feature, int mode) override { return face->ResolveBRep(feature, mode); }

  Objects ResolveBRep() override { return face->ResolveBRep(); }

  QORMfConnexityType GetConnexity(const Feature& feature, int mode) override {
    return face->GetConnexity(feature, mode);
  }

  QORMfConnexityType GetConnexity(QORBrpScope* scope, int mode) override { return face->GetConnexity(scope, mode); }

  QORMfConnexityType GetConnexity() override { return face->GetConnexity(); }

  Objects ResolveCellsOfDimension(QORBrpScope* scope, int dimension, int mode) override {
    return face->ResolveCellsOfDimension(scope, dimension, mode);
  }

  Objects ResolveCellsOfDimension(const Feature& feature, int dimension, int mode) override {
    return face->ResolveCellsOfDimension(feature, dimension, mode);
  }

  Objects ResolveCellsOfDimension(int dimension) override { return face->ResolveCellsOfDimension(dimension); }

  Objects ResolveCells(const Feature& feature, int mode) override { return face->ResolveCells(feature, mode); }

  Objects ResolveCells(QORBrpScope* scope, int mode) override { return face->ResolveCells(scope, mode); }

  Objects ResolveCells() override { return face->ResolveCells(); }

  Objects ResolveSupportCells(QORBrpScope* scope, QORRawCollint& counts, int mode) override {
    return face->ResolveSupportCells(scope, counts, mode);
  }

  Objects ResolveSupportCells(const Feature& feature, QORRawCollint& counts, int mode) override {
    return face->ResolveSupportCells(feature, counts, mode);
  }

  Objects ResolveSupportCells(QORRawCollint& counts) override { return face->ResolveSupportCells(counts); }

  QORBrpScope* GetCreatingScope() override { return face->GetCreatingScope(); }

  QORListPtrQORBrpScope ListCreatingScopes() override { return face->ListCreatingScopes(); }

  QORListPtrQORBrpObject ResolveBrpObjects() override { return face->ResolveBrpObjects(); }

  int IsInScopeOf(const Element& support) override { return face->IsInScopeOf(support); }

  int IsInScope(QORBrpScope* scope) override { return face->IsInScope(scope); }

  QORUnicodeString GetName(int kind) override { return face->GetName(kind); }

  QORBaseUnknown_var GetNamingContext(const char* interfaceName) override {
    return face->GetNamingContext(interfaceName);
  }

  QORDocument_var GetDocument() override { return face->GetDocument(); }

  void Move(const QORMathTransformation& motion) override { QORIMove_var(face)->Move(motion); }

  Objects GetMovable() override { return QORIMove_var(face)->GetMovable(); }

  QORIModelEvents_var GetReferenceObject() override;

  // --- As other objects see it ---
  _SEQUENCE_octet GetName_B(int) override { return {}; }

  _SEQUENCE_octet GetLastModificationId() override { return {}; }

  void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag = 0) override;

  QORListValQORUnicodeString* ListAlternateTypes() override { return new QORListValQORUnicodeString{GetKind().word}; }

  Objects* ListAlternateObjects() override { return new Objects; }

  void SetAlternate(const QORBaseUnknown_var&) override {}

  void Dump(int mode) override;

  // --- Features made from it ---
  QORIMfBRepFactory_var GetBRepFactory();  // of the part

  Feature FeaturizeF(unsigned long flags) override { return Featurize(flags, nullptr); }

  Feature FeaturizeR(const Feature& support, unsigned long flags) override;  // stands where such features do by default

  Feature FeaturizeBorder(const Feature&, unsigned long) override { return {}; }

  Feature FeaturizeWire(const Feature&, unsigned long) override { return {}; }

  Feature FeaturizeIntersection(const Feature&, unsigned long) override { return {}; }

 protected:
  struct Kind {
    QORMfBRepAccessElementType type;
    const QORUnicodeString& extension;  // before its labels, and in its references
    const QORUnicodeString& word;
    QORIRSur_var (*faceOf)(const QORBaseUnknown_var& selection);  // empty unless it is of this kind
    Feature (*create)(QORIMfBRepFactory& factory, const QORIBRepAccess_var& selection, unsigned long flags,
                      const Feature& support);
    // The operations of its geometric interface that are known by their position, after those of all geometric objects:
    // 'x' is impossible, 'n' not yet implemented, '.' does nothing or has an answer here.
    std::string_view operations;
  };

  virtual const Kind& GetKind() const = 0;

  int AnswerByPosition(int position) const;  // for the geometric interface

  const QORIRSur_var face;

 private:
  QORIBRepAccess_var Self() { return static_cast<QORIBRepAccess*>(this); }

  Feature Featurize(unsigned long flags, const Feature& support);
  QORNamingPart* GetRegistry() const;
  void DumpLine();
  void DumpBlock(int mode);

  bool valid = true;
  QORBaseUnknown_ARH part;
};
