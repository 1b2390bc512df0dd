#pragma once
// What selections of faces, edges and vertices have in common. A selection remembers the cell and the scope in which it
// was picked and keeps what it resolved there, until its validity changes. Some cells have a naming node, which then
// bears the selection (QORBRepAccessAdhesion); the others are named by the nodes that meet there (QORBRepAccessImpl).
#include <memory>
#include <span>

#include "PartKernel/features/AutoReleaseHandles.h"
#include "PartKernel/interfaces/QORIAccessReferenceObject.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIBRepAccessPriv.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "features/QORExtensionAdapter.h"
#include "features/QORIPathAccess.h"
#include "geometry/QORCell.h"
#include "naming/QORReportSelect.h"
#include "products/QORIConnector.h"
#include "products/QORIMove.h"

QOR_DECLARE(QORIMfBRepFactory)

class BRepSelection
    : public qor::Answers<QORImplementationAdapter, QORIBRepAccess, QORIBRepAccessPriv, QORIFeaturize, QORIConnector,
                          QORIMove, QORIPathAccess, QORIAccessReferenceObject, QORIDump> {
 public:
  // --- Identity and validity ---
  int IsNull() const override;  // handles of a selection that is not valid are empty
  bool IsValid() override { return valid; }
  void SetValid(int valid) override;
  int IsBRepElementType(QORMfBRepAccessElementType type) override { return GetBRepElementType() == type; }
  int IsSame(const QORBaseUnknown_var& other) override;
  int IsSame(const QORBaseUnknown_var& other, int mode) override;
  int IsSameSelector(QORReportSelect* selector, int mode);

  // --- Selectors and what is written with them ---
  QORReportSelect* BuildSelector(QORBrpScope* scope, int kind);
  QORReportSelect* BuildSelector(const QORIGeometricalElement_var& support, int kind);
  QORReportSelect* GetSelector(int mode) override;
  QORReportSelect* GetSelector() override;
  void SetSelector(QORReportSelect* selector) override;
  void ReleaseSelector(QORReportSelect* selector) override;

  QORUnicodeString GetExtendedLabel(const QORIGeometricalElement_var& support, int mode) override;
  QORUnicodeString GetExtendedLabel(int mode) override;
  QORUnicodeString GetExtendedLabel() override;
  QORUnicodeString GetTypedExtendedLabel(const QORIGeometricalElement_var& support, int mode) override;
  QORISpecObject_var GetSpecLabel(const QORIGeometricalElement_var& support, int mode) override;
  QORISpecObject_var GetSpecLabel(int mode) override;
  QORISpecObject_var GetSpecLabel() override;

  int IsImpactedBy(const QORISpecObject_var& feature, int mode) override;
  int IsImpactedBy(const QORISpecObject_var& feature) override;
  QORListValQORISpecObject_var GetNecessaryFeatures(int mode) override;
  QORListValQORISpecObject_var GetNecessaryFeatures() override;
  QORNamingReference* GetNamingReference(int mode, int form) override;
  QORNamingReference* GetNamingReference() override;

  // --- Where it was picked, and from which feature it comes ---
  QORISpecObject_var GetSelectingFeature() override;
  QORISpecObject_var GetReferenceSelectingFeature() override;
  QORISpecObject_var GetReferenceInitialFeature() override;
  QORCell_var GetSelectingCell() override { return selectingCell; }
  QORBody_var GetBody() override;
  short GetLowDimension() override;
  short GetHighDimension() override;
  int IsInScopeOf(const QORIGeometricalElement_var& support) override;

  // --- The geometry of the cell, as which the selection answers ---
  int AddDelegation(const QORCell_var& cell) override;
  int RestoreDelegation() override;
  int RemoveDelegation() override;

  // --- The selection and its neighbours in a scope ---
  QORListPtrQORBrpObject ResolveBrpObjects() override;
  QORListValQORBaseUnknown_var ResolveNodeAccesses(const QORISpecObject_var& feature, int mode) override;
  QORListValQORBaseUnknown_var ResolveNodeAccesses(QORBrpScope* scope, int mode) override;
  QORListValQORBaseUnknown_var ResolveNodeAccesses() override;
  QORListValQORBaseUnknown_var ResolveAccessesOfDimension(QORBrpScope* scope, int dimension, int mode) override;
  QORListValQORBaseUnknown_var ResolveAccessesOfDimension(const QORISpecObject_var& feature, int dimension,
                                                          int mode) override;
  QORListValQORBaseUnknown_var ResolveAccessesOfDimension(int dimension) override;
  QORListValQORBaseUnknown_var ResolveBRep(const QORISpecObject_var& feature, int mode) override;
  QORListValQORBaseUnknown_var ResolveBRep(QORBrpScope* scope, int mode) override;
  QORListValQORBaseUnknown_var ResolveBRep() override;
  QORMfConnexityType GetConnexity(const QORISpecObject_var& feature, int mode) override;
  QORMfConnexityType GetConnexity(QORBrpScope* scope, int mode) override;
  QORMfConnexityType GetConnexity() override;
  short GetCellDimension() override;
  QORListValQORBaseUnknown_var ResolveCellsOfDimension(QORBrpScope* scope, int dimension, int mode) override;
  QORListValQORBaseUnknown_var ResolveCellsOfDimension(const QORISpecObject_var& feature, int dimension,
                                                       int mode) override;
  QORListValQORBaseUnknown_var ResolveCellsOfDimension(int dimension) override;
  QORListValQORBaseUnknown_var ResolveCells(const QORISpecObject_var& feature, int mode) override;
  QORListValQORBaseUnknown_var ResolveCells(QORBrpScope* scope, int mode) override;
  QORListValQORBaseUnknown_var ResolveCells() override;
  QORListValQORBaseUnknown_var ResolveSupportCells(QORBrpScope* scope, QORRawCollint& counts, int mode) override;
  QORListValQORBaseUnknown_var ResolveSupportCells(const QORISpecObject_var& feature, QORRawCollint& counts,
                                                   int mode) override;
  QORListValQORBaseUnknown_var ResolveSupportCells(QORRawCollint& counts) override;

  // --- Features made from it. Forms that name a container ignore it: features are made where the selection is ---
  QORISpecObject_var FeaturizeF(const QORIContainer_var&, const QORIContainer_var&) override { return FeaturizeF(); }
  QORISpecObject_var FeaturizeF(unsigned long flags) override;
  QORISpecObject_var FeaturizeF() override;
  QORISpecObject_var FeaturizeR(const QORIContainer_var&, const QORISpecObject_var& support,
                                const QORIContainer_var&) override {
    return FeaturizeR(support);
  }
  QORISpecObject_var FeaturizeR(const QORIContainer_var&) override { return FeaturizeR(); }
  QORISpecObject_var FeaturizeR(const QORISpecObject_var& support, unsigned long flags) override;
  QORISpecObject_var FeaturizeR(const QORISpecObject_var& support) override;
  QORISpecObject_var FeaturizeR(unsigned long flags) override;
  QORISpecObject_var FeaturizeR() override;
  QORISpecObject_var FeaturizeBorder(const QORIContainer_var&, const QORISpecObject_var& support) override {
    return FeaturizeBorder(support);
  }
  QORISpecObject_var FeaturizeBorder(const QORIContainer_var&) override { return FeaturizeBorder(); }
  QORISpecObject_var FeaturizeBorder(const QORISpecObject_var& support, unsigned long flags) override;
  QORISpecObject_var FeaturizeBorder(const QORISpecObject_var& support) override;
  QORISpecObject_var FeaturizeBorder(unsigned long flags) override;
  QORISpecObject_var FeaturizeBorder() override;
  QORISpecObject_var FeaturizeWire(const QORIContainer_var&, const QORISpecObject_var& support) override {
    return FeaturizeWire(support);
  }
  QORISpecObject_var FeaturizeWire(const QORIContainer_var&) override { return FeaturizeWire(); }
  QORISpecObject_var FeaturizeWire(const QORISpecObject_var& support, unsigned long flags) override;
  QORISpecObject_var FeaturizeWire(const QORISpecObject_var& support) override;
  QORISpecObject_var FeaturizeWire(unsigned long flags) override;
  QORISpecObject_var FeaturizeWire() override;
  QORISpecObject_var FeaturizeIntersection(const QORISpecObject_var& support, unsigned long flags) override;
  QORISpecObject_var FeaturizeIntersection(const QORISpecObject_var& support) override;
  QORISpecObject_var FeaturizeIntersection(unsigned long flags) override;
  QORISpecObject_var FeaturizeIntersection() override;

  // --- An object among others: linked, connected, moved, shown ---
  QORUnicodeString GetName(int kind) override;
  _SEQUENCE_octet GetName_B(int) override;
  QORBaseUnknown_var GetNamingContext(const char* interfaceName) override;
  void GetIdentifier(_SEQUENCE_octet& identifier, unsigned char flag = 0) override;
  QORDocument_var GetDocument() override;
  _SEQUENCE_octet GetLastModificationId() override;

  QORIConnectable_var GiveAssociatedConnectable() override;
  void SetConnectorElement(const QORILinkableObject_var&) override {}
  QORUnicodeString GiveConnectorType() override { return {}; }
  QORListValQORBaseUnknown_var* ListConnections() override { return nullptr; }
  QORListValQORBaseUnknown_var* ListFamilies() override { return nullptr; }
  QORMathTransformation* GiveContext() override;
  QORListValQORBaseUnknown_var Evaluate(const char* interfaceName, QORMathTransformation* transformation) override;
  QORILinkableObject_var GiveReferenceObject() override;

  void Move(const QORMathTransformation&) override {}
  QORListValQORBaseUnknown_var GetMovable() override;
  QORPathElement* GetPathElement() override;
  QORIModelEvents_var GetReferenceObject() override;

  void Dump(int kind) override;

 protected:
  // A row says by which operation of the factory a kind of element becomes a feature of a family.
  using Creation = QORISpecObject_var (*)(QORIMfBRepFactory& factory, const QORIBRepAccess_var& selection,
                                          unsigned long flags, const QORISpecObject_var& support);
  struct Featurization {
    int family;  // 0 plain, 1 relimited, 2 border, 3 wire, 4 intersection
    QORMfBRepAccessElementType type;
    Creation create;
  };

  explicit BRepSelection(QORMfBRepAccessElementType type) : type(type) {}
  ~BRepSelection() override;

  QORIBRepAccess_var Self() { return QORIBRepAccess_var(static_cast<QORIBRepAccess*>(this)); }
  void NeedValid();          // raises an error when it is not
  QORBrpScope* NeedScope();  // the selecting scope, else an error
  void Forget();             // all that was resolved
  void SetNodes(const QORListPtrQORBrpObject& found);
  QORISpecObject_var Featurize(int family, const QORISpecObject_var& support, unsigned long flags);

  // In which the kinds of selections differ:
  virtual QORBrpScope* GetHomeScope() = 0;               // which leads to the part
  virtual QORISpecObject_var GetFeatureOfFactory() = 0;  // new features go where this one lies
  virtual std::span<const Featurization> Featurizations() = 0;

  bool valid = true;
  QORMfBRepAccessElementType type;
  QORBaseUnknown_ARH part;
  std::unique_ptr<QORReportSelect> selector;  // of a face or an inner edge; the one kind that is kept
  QORBrpScope* selectingScope = nullptr;
  QORCell_var selectingCell;
  QORISpecObject_ARH initialFeature, lastFeature;
  QORListPtrQORBrpObject nodes;        // to which it resolves in the selecting scope
  QORListValQORBaseUnknown_var cells;  // the same
};
