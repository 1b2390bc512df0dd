#pragma once
// What a feature for selected cells has when it stands for several of them, such as a chain of tangent edges: a
// propagation, by which the selection spreads; further picks, the inits; and fallbacks (secours), one of which takes
// the place of the first pick when all picks are lost. The feature of the first pick, the initial B-Rep, owns this one.
//
// Resolution goes back and forth. Whoever wants cells asks here; the propagation is asked for them, takes the initial
// ones from ResolveInitialCells, and adds what they lead to. With automatic fallbacks, the cells that it added become
// the fallbacks: a chain is found again by any of its edges.
//
// Lists and names stand in this class's own source, resolution in super_brep_resolution.cpp, what developers see in
// super_brep_dump.cpp.
#include <deque>
#include <memory>

#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "naming/QORReportSelect.h"

QOR_DECLARE(QORIGeometricalElement)
class QORBrpGraph;
class QORISpecAttrAccess;
class QORISpecAttrKey;

class QORMfSuperBRepFeature : public qor::Answers<QORMfMechanicalFeature, QORIMfSuperBRepFeature, QORIDump> {
  QOR_CLASS(QORMfSuperBRepFeature, QORMfMechanicalFeature)
  using Cells = QORListValQORBaseUnknown_var;
  using Features = QORListValQORISpecObject_var;

  void Init(const QORIMfPropagation_var& propagation, unsigned long superBRepKind) override;
  void Init(const QORIMfPropagation_var& propagation) override;
  void remove(int closing) override;
  void Dump(int) override;

  QORIMfPropagation_var GetPropagation() override;
  void SetPropagation(const QORBaseUnknown_var& propagation) override;  // the fallbacks of the former one go
  QORIMfBRep_var GetInitialBRep() override;

  // --- Further picks and fallbacks. Each list owns its entries: B-Rep features, or labels ---
  void AddInit(const QORIBRepAccess_var& selection) override;
  void AddInit(const QORIMfBRep_var& brep) override;                  // only its label
  void AddInit(const QORIMfBRep_var& brep, int useFeature) override;  // 1: the feature itself
  void AddInit(const QORISpecObject_var& init) override;
  void RemoveInit(const QORIBRepAccess_var& selection) override;
  void RemoveInit(const QORIMfBRep_var& brep) override;
  void RemoveInit(const QORISpecObject_var& init) override;
  int GetNbInits() override;
  QORISpecObject_var GetInit(int index) override;
  QORBaseUnknown_var GetInitBRep(int index) override;
  bool IsInit(const QORIBRepAccess_var& selection) override;
  bool IsInit(const QORIMfBRep_var& brep) override;
  void SetInits(QORNamingReference* initsReference) override;

  void SetAutomaticSecours() override;
  void SetWithoutSecours() override;
  bool IsAutomaticSecours() override;
  void AddSecours(const QORISpecObject_var& fallback) override;
  void RemoveSecours(const QORISpecObject_var& fallback) override;
  int GetNbSecours() override;
  QORISpecObject_var GetSecours(int index) override;
  QORBaseUnknown_var GetSecoursBRep(int index) override;
  bool IsSecours(const QORIBRepAccess_var& selection) override;
  bool IsSecours(const QORIMfBRep_var& brep) override;
  void SetSecours(QORNamingReference* secoursReference) override;

  int IsSame(const QORIMfSuperBRepFeature_var& other) override;
  QORNamingReference* GetNamingReference(QORNamingReference* initialBRepReference) override;

  // --- A scope and a body of all cells together, for selections that ask for a body of their own ---
  // Cells of further picks and fallbacks are taken out of the lists: the initial B-Rep keeps the others.
  QORBrpScope* RebuildScope(QORBrpScope* supportScope, Cells& cells, QORListPtrQORReportSelect& selectors,
                            QORRawCollint& markers) override;
  QORBrpScope* GetScope() override;
  QORBrpScope* CreateScope() override;
  void DeleteScope() override;
  QORBody_var GetBody() override;
  QORBody_var GetBody(QORBrpScope* scope) override;
  QORBody_var GetPermanentBody(int buildMode) override;
  QORBody_var GetBodyOnError() override;
  QORBody_var GetStoredBodyOnError() override;
  QORListPtrQORCell ListCellsOnError() override;

  // --- Resolution. Lists are appended to; those that run side by side get an entry for each cell or answer ---
  int ResolveInitialCells(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) override;
  int GetCells(int index, QORBrpScope* scope, Cells& cells) override;
  int IsSolvable(QORBrpScope* scope, QORMfResolution resolution) override;
  int ResolveCells(QORBrpScope* scope, Cells& cells, QORListPtrQORReportSelect& selectors, QORRawCollint& markers,
                   QORMfResolution resolution) override;
  int ResolveCells(QORBrpScope* scope, Cells& cells, QORRawCollint& markers, QORMfResolution resolution) override;
  int ResolveBRep(QORBrpScope* scope, Cells& selections, QORRawCollint& markers, QORMfResolution resolution) override;
  int ResolveNodes(QORBrpScope* scope, int nodeOption, Cells& nodes, QORRawCollint& markers,
                   QORMfResolution resolution) override;
  int ListCells(QORBrpScope* scope, Cells& cells, QORMfResolution resolution) override;
  int ListCells(const QORBaseUnknown_var& element, Cells& cells, QORMfResolution resolution) override;
  int ListCells(Cells& cells, QORMfResolution resolution) override;

 private:
  using Selector = std::unique_ptr<QORReportSelect>;
  using List = QORISpecAttrKey* (*)(QORISpecAttrAccess*);  // the attribute that holds it

  struct Marker {
    enum { Reached, Initial, Further };  // by the propagation, by the first pick, by another pick or a fallback
  };

  static const List inits, secours;

  Features EntriesOf(List list) const;
  QORISpecObject_var EntryOf(List list, int index) const;
  void Add(List list, const QORISpecObject_var& entry);
  // The first entry for the same cells. It is deleted, unless the caller holds that very feature.
  void Remove(List list, const QORReportSelect* same, const QORISpecObject_var& held = nullptr);
  void Delete(const QORISpecObject_var& entry);
  void RemoveAllSecours();
  bool Has(List list, const QORReportSelect* selector) const;
  void AddPick(const QORISpecObject_var& entry, const QORISpecObject_var& same);
  QORNamingReference* ReferenceOf(List list) const;
  QORBaseUnknown_var AsSelection(const QORISpecObject_var& entry);

  QORIMfBRep_var NeedInitialBRep(const char* condition);
  bool HasSameInitialBRep(const QORIMfSuperBRepFeature_var& other);
  QORMfBRepType GetInitialType();
  QORISpecObject_var Featurize(const QORIBRepAccess_var& selection);  // new, of the type of the initial B-Rep
  QORBrpScope* GetSupportScope(const QORIGeometricalElement_var& element);

  static QORISpecObject_var LabelOf(const QORISpecObject_var& entry);
  static Selector SelectorOf(const QORISpecObject_var& entry);

  static bool AreEqual(const QORReportSelect* a, const QORReportSelect* b) { return a && b && a->IsEqual(b); }

  QORBrpGraph* GetGraph();
  QORBrpScope* GetScopeInPhase();  // null when the initial B-Rep was not built since its support changed
  QORBody_var GetOwnBody();
  QORBody_var BuildPermanentBody(int buildMode);
  int ListOwnCells(Cells& cells);
  bool IsInitialBRepInError();

  int ResolveInit(const QORISpecObject_var& entry, QORBrpScope* scope, Cells& cells);
  void AddAutomaticSecours(const Cells& cells);
  template <class BySelector, class ByCell>
  void AppendAnswers(QORBrpScope* scope, QORMfResolution resolution, Cells& answers, QORRawCollint& markers,
                     BySelector&& bySelector, ByCell&& byCell);

  // What the last full resolution found, and by which selector. They are costly to make, and who stores the cells needs
  // them.
  struct Known {
    struct Pick {  // one of the inits or fallbacks
      QORISpecObject_var label;
      Selector selector;
      Cells cells;
    };

    struct Source {
      QORReportSelect* selector = nullptr;
      int marker = Marker::Reached;
    };

    Source SourceOf(const QORBaseUnknown_var& cell) const;
    Pick& PickOf(const QORISpecObject_var& entry);  // with its selector, made at the first question
    void Forget(const QORISpecObject_var& entry);

    QORBrpScope* scope = nullptr;  // where cells are remembered
    Selector initialSelector;
    Cells initialCells;
    std::deque<Pick> picks;
  } known;

  void DumpKnown();
};
