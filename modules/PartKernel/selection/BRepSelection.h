#pragma once
// What selections of faces, edges and vertices have in common. A selection remembers the cell and the scope in which it
// was picked and keeps what it resolved there, until its validity changes. Some cells have a naming node, which then
// bears the selection (QORBRepAccessAdhesion); the others are named by the nodes that meet there (QORBRepAccessImpl).
#include <exception>
#include <memory>
#include <source_location>
#include <span>

#include "PartKernel/features/auto_release_handles.h"
#include "PartKernel/interfaces/QORIAccessReferenceObject.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIBRepAccessPriv.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/selection/FeaturizeForms.h"
#include "features/QORIPathAccess.h"
#include "features/documents/QORExtensionAdapter.h"
#include "geometry/QORCell.h"
#include "naming/QORReportSelect.h"
#include "products/QORIConnector.h"
#include "products/QORIMove.h"

QOR_DECLARE(QORIMfBRepFactory)
QOR_DECLARE(QORINamingContext)
class QORNamingPart;

class BRepSelection : public qor::Answers<QORImplementationAdapter, QORIBRepAccess, QORIBRepAccessPriv, QORIFeaturize,
                                          QORIConnector, QORIMove, QORIPathAccess, QORIAccessReferenceObject, QORIDump>,
                      public FeaturizeForms {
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

  // --- Features made from it ---
  QORISpecObject_var FeaturizeF(unsigned long flags) override { return Featurize(Plain, nullptr, flags); }

  QORISpecObject_var FeaturizeR(const QORISpecObject_var& support, unsigned long flags) override {
    return Featurize(Relimited, support, flags);
  }

  QORISpecObject_var FeaturizeBorder(const QORISpecObject_var& support, unsigned long flags) override {
    return Featurize(Border, support, flags);
  }

  QORISpecObject_var FeaturizeWire(const QORISpecObject_var& support, unsigned long flags) override {
    return Featurize(Wire, support, flags);
  }

  QORISpecObject_var FeaturizeIntersection(const QORISpecObject_var& support, unsigned long flags) override {
    return Featurize(Intersection, support, flags);
  }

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
  // By which operation of the factory a kind of element becomes a feature of a family.
  enum Family { Plain, Relimited, Border, Wire, Intersection };

  struct Featurization {
    Family family;
    QORMfBRepAccessElementType type;
    QORISpecObject_var (*create)(QORIMfBRepFactory& factory, const QORIBRepAccess_var& selection, unsigned long flags,
                                 const QORISpecObject_var& support);
  };

  explicit BRepSelection(QORMfBRepAccessElementType type) : type(type) {}

  QORIBRepAccess_var Self() { return QORIBRepAccess_var(static_cast<QORIBRepAccess*>(this)); }

  void NeedValid();          // raises an error when it is not
  QORBrpScope* NeedScope();  // the selecting scope, else an error
  void Forget();             // all that was resolved
  QORReportSelect* BuildSelector(QORBrpScope* scope, int kind);

  bool IsFunctional(int kind) { return kind == BRepType::Functional && GetCellDimension() > 0; }  // vertices stay alike

  QORReportSelect* BuildFunctionalSelector(QORBrpScope* made);
  QORReportSelect* SelectorFor(QORBrpScope* scope, int mode);  // to find the selection in that scope
  QORISpecObject_var Featurize(Family family, const QORISpecObject_var& support, unsigned long flags);
  void Trace(const char* event, QORBrpScope* scope = nullptr);

  // The objects that answer as I, with a reference each for whoever gets the list.
  template <class I>
  static QORListPtr<I*> ListAs(const QORListValQORBaseUnknown_var& objects) {
    QORListPtr<I*> list;
    for (qor::Var<I> object : objects) {
      if (!object) continue;
      object->AddRef();
      list.Append(object);
    }
    return list;
  }

  QORNamingPart* GetRegistry();  // of the part, once the part is known

  // In which the kinds of selections differ:
  virtual QORBrpScope* GetHomeScope() = 0;               // leads to the part
  virtual QORISpecObject_var GetFeatureOfFactory() = 0;  // new features go where this one lies
  virtual std::span<const Featurization> Featurizations() = 0;

  virtual QORListPtrQORBrpObject GetWantedNodes() { return {GetBrpObject()}; }  // whose names merged faces go by

  virtual QORISpecObject_var GetPickedFeature() { return nullptr; }  // when it is remembered beside the scope

  bool valid = true;
  QORMfBRepAccessElementType type;
  QORBaseUnknown_ARH part;
  std::unique_ptr<QORReportSelect> selector;  // the very face or inner edge; selectors of other kinds are not kept
  QORBrpScope* selectingScope = nullptr;
  QORCell_var selectingCell;
  QORISpecObject_ARH initialFeature, lastFeature;
  QORListPtrQORBrpObject nodes;        // what it resolves to in the selecting scope
  QORListValQORBaseUnknown_var cells;  // the same

 private:
  QORReportSelect* SelectorIn(const QORIGeometricalElement_var& support, int mode);
  QORINamingContext_var NeedFeatures();  // of the part
  struct Shown;
  void DumpLine(int kind);
  void DumpBlock(int kind);
  void DumpSelectingScope(const Shown& shown);
  void DumpNodes();
};

// A selector that a selection gives for a moment. It goes back whatever happens; errors that pass are told in the
// trace.
class LentSelector {
 public:
  LentSelector(QORIBRepAccess& owner, QORReportSelect* selector,
               std::source_location at = std::source_location::current())
      : owner(owner), selector(selector), at(at) {}

  LentSelector(const LentSelector&) = delete;
  ~LentSelector();

  operator QORReportSelect*() const { return selector; }

 private:
  QORIBRepAccess& owner;
  QORReportSelect* selector;
  std::source_location at;
  int errorsBefore = std::uncaught_exceptions();
};
