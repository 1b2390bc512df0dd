#pragma once
// Features that stand for selected faces, edges and vertices. Such a feature keeps the name of what was selected and a
// support, the feature in whose result the name is looked up. Each build resolves the name there and stores what it
// found as a result of its own, with a scope and a body. What is lost is an update error of this feature.
//
// The kinds (QORMfFsur, QORMfRsur, QORMfFedge and so on; QORMfBRepSubElem for what comes with a face) derive from this
// class. What is constant for a kind stands in one table of QORMfBRep.cpp, beside flags, support and label; the rest
// goes by theme into brep_build.cpp, brep_results.cpp, brep_changes.cpp, brep_links.cpp and dumps/brep_dump.cpp.
#include <exception>
#include <memory>
#include <source_location>

#include "PartKernel/elements/QORMfGeom.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfBRepPriv.h"
#include "PartKernel/interfaces/QORIMfIntersectionBRep.h"
#include "PartKernel/selection/FeaturizeForms.h"
#include "naming/QORReportSelect.h"
#include "products/QORIMove.h"

QOR_DECLARE(QORGeoFactory)
QOR_DECLARE(QORIBRepAccess)
QOR_DECLARE(QORIMfBRepFactory)
QOR_DECLARE(QORIMfSuperBRepFeature)
class QORError;
class QORMfErrUpdate;

// How a B-Rep feature is made; the feature keeps it as one number in its attribute "BRepType".
struct BRepFlags {
  QORMfBRepType type = BRepType::NoType;
  QORMfBRepBuildType bodyMode = BodyMode::Temporary;
  QORMfBRepBuildError withoutBuildError = BuildError::Stored;
  unsigned long superBRepKind = MfSimpleBRep;
  QORMfBRepSupportType supportMode = SupportMode::ByKind;

  // The mode that stands for "default" is that of the kind.
  unsigned long EncodeFlags(QORMfBRepSupportType defaultSupportMode) const;
  // What the number does not tell stays as it is. Answers 1, and 2 for the short form of older documents.
  int DecodeFlags(unsigned long flags);
};

// Stands for the support that the feature itself has, where one is asked for.
inline const QORIGeometricalElement_var OwnSupport;

class QORMfBRep : public qor::Answers<QORMfGeom, QORIMfBRep, QORIMfBRepPriv, QORIMfIntersectionBRep, QORIMove, QORIDump,
                                      FeaturizeForms> {
  QOR_CLASS(QORMfBRep, QORMfGeom)
 public:
  using Objects = QORListValQORBaseUnknown_var;

  // --- What a kind says about itself ---
  short GetDimension() { return GetDimensionOf(GetImpl()); }

  static short GetDimensionOf(QORBaseUnknown* feature);  // of its cells; -1: no kind
  QORUnicodeString GetBRepTypeName();
  QORMfBRepSupportType GetDefaultFeatureSupportMode();

  // --- Made from a label, a label feature or a selection ---
  int Init(const QORUnicodeString& label, const QORBaseUnknown_var& support, QORMfBRepType type,
           QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
           QORMfBRepSupportType supportMode) override;
  int Init(const QORISpecObject_var& label, const QORBaseUnknown_var& support, QORMfBRepType type,
           QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
           QORMfBRepSupportType supportMode) override;
  int Init(const QORBaseUnknown_var& selection, const QORBaseUnknown_var& support, QORMfBRepType type,
           QORMfBRepBuildType bodyMode, QORMfBRepBuildError withoutBuildError,
           QORMfBRepSupportType supportMode) override;

  // --- Flags ---
  BRepFlags GetBRepFlags();  // a feature without flags gets those of its kind
  void SetBRepFlags(const BRepFlags& flags);

  QORMfBRepType GetBRepType() override { return GetBRepFlags().type; }

  void SetBRepType(QORMfBRepType type);

  int IsBRepType(QORMfBRepType type) override { return type == GetBRepType(); }

  QORMfBRepBuildType GetBodyMode() override { return GetBRepFlags().bodyMode; }

  void SetBodyMode(int bodyMode) override;

  int GetBuildErrorMode() override { return GetBRepFlags().withoutBuildError; }

  unsigned long GetSuperBRepType() override { return GetBRepFlags().superBRepKind; }

  void SetSuperBRepType(unsigned long superBRepKind) override;

  QORMfBRepSupportType GetFeatureSupportMode() { return GetBRepFlags().supportMode; }

  unsigned long GetFeaturizationSupportFlag();
  int IsSuperBRepType(unsigned long kind) override;

  int IsIntersectionBRep() override { return (GetSuperBRepType() & MfIntersectionBRep) != 0; }

  double GetBRepVersion() override;

  // --- Support ---
  QORISpecAttribute_var GetSupportAttribute();
  QORISpecObject_var GetSupport() override;
  QORISpecObject_var GetMasterSupport() override;
  void SetSupport(const QORBaseUnknown_var& attribute) override;
  void SetSupport(const QORISpecObject_var& feature) override;
  void UnsetSupport() override;
  QORISpecObject_var GetChainedSupport() override;
  bool IsSupportChained() override;
  int RetargetSupport(int mode) override;  // the one of these that goes with the kind:

  int RetargetSupport() override { return RetargetSupport(0); }

  int SupportToInitialFeature();       // to the feature that made the selected cells
  int ReconnectSupport(int mode = 0);  // to the input of the shape feature it belongs to; 1: the first, whatever it is

  // --- Label ---
  QORISpecObject_var GetLabel() override;
  void SetLabel(const QORBaseUnknown_var& label) override;
  QORReportSelect* GetSelector() override;
  void ReleaseSelector(QORReportSelect* selector) override;
  QORUnicodeString GetExtendedLabel() override;
  void SetExtendedLabel(const QORUnicodeString& label) override;

  // --- Build ---
  int Build() override;
  void remove(int closing) override;
  // Brings the feature up to date as far as its support is. An attribute, a feature, or empty: the support it has.
  void UpdateFromSupport(const QORBaseUnknown_var& support);
  bool HasUpdateError() override;
  QORMfErrUpdate* SetBRepUpdateError(QORError* cause);  // the error that the feature has from now on
  static QORUnicodeString MessageOf(QORError* cause);   // as update errors tell it; null: without a cause
  static bool IsLost(const QORError* error);            // whether it tells that the selection is not there
  [[noreturn]] static void RaiseLost();

  // --- The support's scope and its own ---
  QORBrpGraph* GetBrpGraph() override;
  QORIGeometricalElement_var GetSupportGeometricalElement(const QORIGeometricalElement_var& element) override;
  QORBrpScope* GetSupportScope(const QORIGeometricalElement_var& element) override;
  // Null when it does not go with the support's scope any more, unless that is not to be checked.
  QORBrpScope* GetScope(QORBrpScope* supportScope = nullptr, int noCheck = 0) override;
  int DeleteScope() override;

  // --- Resolution ---
  // The list is emptied first; its size is answered.
  int ResolveCells(QORBrpScope* scope, Objects& cells, int noCache = 0);
  virtual int ResolveCells(const QORIGeometricalElement_var& element, Objects& cells, int noCache = 0);
  Objects ResolveBRep(const QORIGeometricalElement_var& element) override;
  Objects ResolveNodes(const QORIGeometricalElement_var& element, int selection = 0);
  QORMfConnexityType GetConnexity(const QORIGeometricalElement_var& element) override;
  int IsSolvableInScope(QORBrpScope* scope, int noCache = 0);
  int IsSolvable(const QORIGeometricalElement_var& element) override;  // the one of these that goes with the kind:
  int IsSolvableInSupport(const QORIGeometricalElement_var& element);
  int IsShapeSolvable(const QORIGeometricalElement_var& element);  // also whether that shape sees the support at all

  // --- Results ---
  QORListValQORBaseUnknown_var* GetImplementationValue(const char* interfaceName) override;
  QORListPtrQORCell ListCells(const QORIGeometricalElement_var& element) override;
  QORListPtrQORGeometry ListGeometries(const QORIGeometricalElement_var& element) override;
  short GetLowDimension() override;
  short GetHighDimension() override;
  QORBody_var GetBody(int buildMode) override;
  QORBody_var GetBody() override;
  QORBody_var GetBodyOnError() override;
  QORBody_var GetStoredBodyOnError() override;
  QORListPtrQORCell ListCellsOnError() override;

  // Cells and their geometries, each once, as lists that are handed out hold them.
  static QORListPtrQORCell OwnedCells(const Objects& objects);
  static QORListPtrQORGeometry OwnedGeometries(const Objects& cells);

  // --- What lies around the cells; kinds that are no cells of a solid have nothing there ---
  int GetCard() override { return 0; }

  QORListPtrQORIRSur ListRSurs(const QORIGeometricalElement_var&, int) override { return {}; }

  QORListPtrQORIRSur ListRSurs(int side) override { return ListRSurs(nullptr, side); }

  QORListPtrQORCell ListFaces(QORBrpScope*, int) override { return {}; }

  QORListPtrQORCell ListFaces(const QORIGeometricalElement_var& element, int side) override;

  QORListPtrQORCell ListFaces(int side) override { return ListFaces(QORIGeometricalElement_var(), side); }

  QORListPtrQORCell ListEdges(const QORIGeometricalElement_var&) override { return {}; }

  QORListValQORISpecObject_var ListFeatures() override { return {}; }

  // --- The geometry of the first cell, as which the feature answers ---
  int SetDelegation(const QORCell_var& cell);
  int RemoveDelegation();
  int RestoreDelegatedInterfaces() override;

  // --- Another selection ---
  int Modify(const QORBaseUnknown_var& selection, const QORISpecObject_var& support, int flags) override;
  int Modify(const QORBaseUnknown_var& selection) override;
  int IsCompatibleSelection(const QORBaseUnknown_var& selection) override;

  // --- Comparison and dependencies ---
  int IsSameSelector(const QORReportSelect* other);
  int IsSameLabel(const QORUnicodeString& label) override;
  int IsSameIntersection(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2);
  int IsSameSelection(const QORBaseUnknown_var& selection, QORMfBRepType type);
  int IsSameBRepFeature(const QORBaseUnknown_var& other);
  int IsSameBRep(const QORBaseUnknown_var& other) override;
  int IsImpactedBy(const QORISpecObject_var& feature) override;
  QORListValQORISpecObject_var GetNecessaryFeatures() override;

  void Move(const QORMathTransformation&) override {}

  QORListValQORBaseUnknown_var GetMovable() override;

  // --- Selections of several cells, and edges where two shapes intersect ---
  void CreateSuperBRep(const QORIMfPropagation_var& propagation, unsigned long kind) override;
  void CreateSuperBRep(const QORIMfPropagation_var& propagation) override;
  void SetSuperBRep(const QORISpecObject_var& feature, unsigned long kind);
  QORIMfSuperBRepFeature_var GetSuperBRep();
  void UnsetSuperBRep();
  void SetIntersectionShapes(const QORISpecObject_var& shape1, const QORISpecObject_var& shape2) override;
  void SetIntersectionEdge(const QORBaseUnknown_var& edge) override;
  void GetIntersectionShapes(QORISpecObject_var& shape1, QORISpecObject_var& shape2) override;
  void UnsetIntersectionShapes() override;
  QORNamingReference* GetNamingReference() override;
  void Dump(int level) override;

  // --- The same cells as a feature of another kind; empty when there is none. Without support: this feature's own ---
  virtual QORISpecObject_var GetFunctionalBRep(unsigned long) { return {}; }

  virtual QORISpecObject_var GetRelimitedBRep(const QORISpecObject_var&, unsigned long) { return {}; }

  virtual QORISpecObject_var GetBorderBRep(const QORISpecObject_var&, unsigned long) { return {}; }

  virtual QORISpecObject_var GetWireBRep(const QORISpecObject_var&, unsigned long) { return {}; }

  virtual QORISpecObject_var GetIntersectionBRep(const QORISpecObject_var&, unsigned long) { return {}; }

  QORISpecObject_var FeaturizeF(unsigned long flags) override { return GetFunctionalBRep(flags); }

  QORISpecObject_var FeaturizeR(const QORISpecObject_var& support, unsigned long flags) override {
    return GetRelimitedBRep(support ? support : GetSupport(), flags);
  }

  QORISpecObject_var FeaturizeBorder(const QORISpecObject_var& support, unsigned long flags) override {
    return GetBorderBRep(support ? support : GetSupport(), flags);
  }

  QORISpecObject_var FeaturizeWire(const QORISpecObject_var& support, unsigned long flags) override {
    return GetWireBRep(support ? support : GetSupport(), flags);
  }

  QORISpecObject_var FeaturizeIntersection(const QORISpecObject_var& support, unsigned long flags) override {
    return GetIntersectionBRep(support ? support : GetSupport(), flags);
  }

  using FeaturizeForms::FeaturizeBorder, FeaturizeForms::FeaturizeF, FeaturizeForms::FeaturizeIntersection,
      FeaturizeForms::FeaturizeR, FeaturizeForms::FeaturizeWire;

 protected:
  // Errors that leave the block are traced.
  class TracedErrors {
   public:
    explicit TracedErrors(const QORMfBRep& feature, std::source_location at = std::source_location::current())
        : feature(feature), at(at) {}

    TracedErrors(const TracedErrors&) = delete;
    ~TracedErrors();

   private:
    const QORMfBRep& feature;
    std::source_location at;
    int errorsBefore = std::uncaught_exceptions();
  };

  // Some selector of this feature, given back however its use ends.
  class UsedSelector {
   public:
    explicit UsedSelector(QORMfBRep& feature, const QORBrpScope* scope = nullptr,
                          std::source_location at = std::source_location::current());
    UsedSelector(const UsedSelector&) = delete;
    ~UsedSelector();

    operator QORReportSelect*() const { return selector; }

   private:
    QORMfBRep& feature;
    TracedErrors traced;
    QORReportSelect* selector;
  };

  // A selection is a label, several cells together, or the place where two shapes intersect (nowhere without both).
  template <class OfLabel, class OfSeveral, class OfShapes>
  void ByKindOfSelection(OfLabel&& ofLabel, OfSeveral&& ofSeveral, OfShapes&& ofShapes) {
    QORISpecObject_var shape1, shape2;
    if (IsSuperBRepType(MfSuperBRep))
      ofSeveral(NeedSuperBRep());
    else if (!IsIntersectionBRep())
      ofLabel();
    else if (GetIntersectionShapes(shape1, shape2); shape1 && shape2)
      ofShapes(shape1, shape2);
  }

  static QORListPtrQORIRSur OwnedFaces(const Objects& selections);
  // Those around the pick itself, also when the feature stands for a chain or for the place where shapes intersect.
  QORListPtrQORIRSur ListPickedFaces(const QORIGeometricalElement_var& element, int selection);
  QORIMfBRepFactory_var NeedFactory() const;  // of the feature's container
  QORISpecObject_var GetOwningShape() const;  // the shape feature that this one belongs to, or empty
  static QORISpecObject_var MasterOf(const QORISpecObject_var& feature);  // of a result the shape feature that made it
  QORIMfSuperBRepFeature_var NeedSuperBRep();                             // raises an error when there is none
  void Trace(unsigned long mask, const char* text, std::source_location at = std::source_location::current()) const;

  QORBrpScope* FindScope();
  QORBrpScope* ReplaceScope();                             // by a new one
  static QORBody_var GetBodyOf(const QORBrpScope* scope);  // empty when it has none
  QORBody_var NeedBody();                                  // builds the feature when its body is missing
  int ListStoredCells(Objects& cells, int noCheck);
  virtual bool IsInTrouble();
  void Fail(QORError* cause);
  QORGeoFactory_var GetGeometry() const;  // the container

 private:
  struct Found;
  void Connect(const QORUnicodeString& attribute, const QORISpecObject_var& feature);  // to its plug, if it has one
  bool KeepsResultAlone();
  void BuildFrom(QORBrpScope* support);
  void FindCells(QORBrpScope* scope, Found& found);
  void FindLabel(Objects& cells);
  void Store(QORBrpScope* support, Found& found);
  QORBrpObject* MemoryNode();  // bears what selectors remember of the last build; null when there is none
  void ForgetSelector();
  void DumpBRepInfo();  // the flags
  void DumpSuperBRepType();
  void DumpAll();
  void DumpSummary();
  void DumpState();
  void DumpLinks();
  void DumpStored();
  void DumpValue();
  void BeginAnew(unsigned long superBRepKind);
  QORNamingReference* GetBRepNamingReference();
  void NeedAncestorInSupport(const QORIBRepAccess_var& selection);
  void ChangeSupport(const QORIBRepAccess_var& selection, const QORISpecObject_var& given, int flags);
  static bool IsCompatibleSupport(const QORISpecObject_var& before, const QORISpecObject_var& support);
  short GetDimensionAround(short (*ofCells)(const QORBody_var& body, const Objects& cells));

  // What the last build used. Selectors are costly to make, and most questions concern the scope that was built from.
  std::unique_ptr<QORReportSelect> usedSelector;
  QORBrpScope* usedScope = nullptr;
  int usedLabel = 0;  // number of its feature: undo may bring another one back
};

// What the source of each kind registers.
#define QOR_REGISTER_BREP(C, TYPE)                          \
  QOR_REGISTER(C, DataExtension, "RidadudovaZavuzaz", TYPE) \
  QOR_ANSWERS(C, QORISpecObject)                            \
  QOR_ANSWERS(C, QORIMfBRep)                                \
  QOR_ANSWERS(C, QORIFeaturize)                             \
  QOR_ANSWERS(C, QORIMove)                                  \
  QOR_ANSWERS(C, QORIDump)
