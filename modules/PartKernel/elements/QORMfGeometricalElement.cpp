#include "PartKernel/elements/QORMfGeometricalElement.h"

#include <set>

#include "NumKit/QORMathTransformation.h"
#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfDelegServices.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfProcReport.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/QORILinkableObject.h"
#include "features/QORIModelEvents.h"
#include "features/QORIProperty.h"
#include "features/QORISpecAttrAccess.h"
#include "features/documents/QORDocument.h"
#include "features/notices/notices.h"
#include "geometry/QORDomain.h"
#include "geometry/QORTopBodyTools.h"
#include "geometry/QORTransfoManager.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "naming/QORBrpGraph.h"

QOR_REGISTER(QORMfGeometricalElement, DataExtension, "RidadudovaZavuzaz", "GeometricalElement")
QOR_ANSWERS(QORMfGeometricalElement, QORISpecObject)
QOR_ANSWERS(QORMfGeometricalElement, QORIMechanicalFeature)
QOR_ANSWERS(QORMfGeometricalElement, QORIGeometricalElement)
QOR_ANSWERS(QORMfGeometricalElement, QORIMove)
QOR_ANSWERS(QORMfGeometricalElement, QORIMfRestore)
QOR_ANSWERS(QORMfGeometricalElement, QORIMfScopeAccess)

// --- Scope ---

QORBrpGraph* QORMfGeometricalElement::GetGraph() const {
  QORIContainer_var container = GetFeatContainer(), brepContainer;
  if (QORIPrtContainer_var part = container) {
    brepContainer = part->GetBRepContainer();
  } else if (QORILinkableObject_var linkable = container) {
    QORIContainerOfDocument_var document = linkable->GetDocument();
    QORIContainer* found = nullptr;
    if (document && document->GetBRepContainer(found) >= 0) brepContainer = qor::Take(found);
  }
  return brepContainer ? QORMfFindBrpGraph(brepContainer) : nullptr;
}

QORBrpGraph& QORMfGeometricalElement::NeedGraph() const {
  QORBrpGraph* graph = GetGraph();
  if (!graph) qor::Raise(new QORMfErrInternalError("cannot get QORBrpGraph"));
  return *graph;
}

QORBrpScope* QORMfGeometricalElement::GetScope() {
  QORBrpGraph* graph = GetGraph();
  return graph ? graph->FindScope(QORMfGetDiezele(GetImpl())) : nullptr;
}

static void TraceScope(const char* text, const QORISpecObject_var& feature, QORBrpScope* scope) {
  if (!QORMfBRepDump::Debug(MFDebug_Scope)) return;
  QORMfTrace::trace << text << endl;
  QORMfBRepDump::DumpScope("Impl", feature, scope);
}

// Nobody names the parts of what is no body.
static void CheckNames(const QORISpecObject_var& feature, QORBrpScope* scope) {
  bool hasBody = scope->GetNbAssociatedObjects() && QORBody_var(scope->GetAssociatedObject(1));
  if (hasBody && QORMfBRepCheck::Check(MFCheck_GN))
    QORMfBRepCheck::CheckTopoGN(feature, scope, scope->GetGraph(), nullptr);
}

QORBrpScope* QORMfGeometricalElement::CreateScope(QORListValQORBaseUnknown_var* results) {
  QORBrpScope* scope = NeedGraph().CreateScope(QORMfGetDiezele(GetImpl()));
  if (results)
    for (const QORBaseUnknown_var& result : *results) scope->AddAssociatedObject(result);
  if (QORIMfRestore_var element = GetImpl()) element->RestoreDelegatedInterfaces();
  int modified = NodeEvent::Modified;
  if (QORIMMNotifier_var notifier = GetImpl()) notifier->SendEvent(&modified);
  return scope;
}

// --- Nodes ---

namespace {
struct NewNode {
  QORBaseUnknown_var object;
  QORString name;  // may be empty
};

// Names for the cells of one body. Faces come first, then border edges, wire edges and border vertices; within its kind
// each cell has the next number.
class CellNames {
 public:
  explicit CellNames(const QORBody_var& body) {
    QORRawCollint counts;
    QORMfTopoServices::GetBodyGNCells(body, cells, types, counts);
    int before = 0, position = 0;
    for (int type : {0, 3, 5, 4}) {
      int count = counts[++position];
      kinds[type] = {count, before};
      before += count;
    }
  }

  void Keep(const QORString& name) { taken.insert(name); }  // for a cell that has it already

  QORString Next(int type) {
    QORString name;
    do name = std::to_string(++kinds[type].last);
    while (!taken.insert(name).second);
    return name;
  }

  bool IsAlone(int type) const { return kinds[type].count == 1; }

  QORListValQORBaseUnknown_var cells;
  QORRawCollint types;

 private:
  struct {
    int count, last;
  } kinds[6] = {};

  std::set<QORString> taken;
};

// The one cell that a body consists of needs no name.
void AddNodes(const QORBody_var& body, std::vector<NewNode>& nodes) {
  CellNames names(body);
  int dimension = body->GetNbDomains() == 1 ? body->domain(1)->GetLowDimension() : -1;
  for (int i = 1; i <= names.cells.Size(); ++i) {
    QORCell_var cell = names.cells[i];
    MfAssert(cell, "!!cell");
    int type = names.types[i];
    bool isAll = cell->GetDimension() == dimension && names.IsAlone(type);
    QORString name = names.Next(type);
    nodes.push_back({cell, isAll ? QORString() : name});
  }
}

void CreateNode(QORBrpScope& scope, const NewNode& wanted) {
  QORBrpObject* node = scope.CreateNode();
  node->SetModificationNode(0);
  if (wanted.object) node->SetAssociatedObjects({wanted.object});
  if (!wanted.name.IsNull()) node->CreateInfo()->SetLabel(wanted.name);
}
}  // namespace

QORBrpScope* QORMfGeometricalElement::CreateScopeAndNodes(QORListValQORBaseUnknown_var* results) {
  if (QORBrpScope* existing = GetScope()) return existing;
  std::vector<NewNode> nodes;
  bool hasBody = false;
  if (!results)
    nodes.push_back({});
  else
    for (const QORBaseUnknown_var& result : *results) {
      QORBody_var body = result;
      if (body)
        AddNodes(body, nodes);
      else
        nodes.push_back({result, {}});
      hasBody = hasBody || body;
    }
  QORBrpScope* scope = CreateScope(results);
  for (const NewNode& node : nodes) {
    CreateNode(*scope, node);
    TraceScope("*** Create Scope *** ", GetImpl(), scope);
  }
  if (hasBody) QORIProperty_var(GetImpl())->define_property("FromArtToShape", CORBAAny(short(1)));
  CheckNames(GetImpl(), scope);
  return scope;
}

QORBrpScope* QORMfGeometricalElement::CreateScopeAndNodes(const QORBody_var& body) {
  QORListValQORBaseUnknown_var results{body};
  return CreateScopeAndNodes(&results);
}

// Cells without a key must not get that of another one: references to a face of the last import would find both.
QORBrpScope* QORMfGeometricalElement::CreateScopeAndNodes(QORListValQORBaseUnknown_var& userCells,
                                                          QORListValQORUnicodeString& userKeys,
                                                          const QORBody_var& body) {
  MfAssert(body, "!!body");
  MfAssert(!GetScope(), "!oldScope");
  MfAssert(userCells.Size() == userKeys.Size(), "nbGNUserCells == nbUserKeys");
  CellNames names(body);
  MfAssert(names.cells.Size(), "!!nbCells");

  for (const QORUnicodeString& key : userKeys) names.Keep(key);
  std::vector<NewNode> nodes;
  for (int i = 1; i <= names.cells.Size(); ++i) {
    int position = userCells.Locate(names.cells[i]);
    nodes.push_back({names.cells[i], position ? QORString(userKeys[position]) : names.Next(names.types[i])});
  }
  QORListValQORBaseUnknown_var results{body};
  QORBrpScope* scope = CreateScope(&results);
  for (const NewNode& node : nodes) CreateNode(*scope, node);
  TraceScope("*** Create Scope *** ", GetImpl(), scope);
  CheckNames(GetImpl(), scope);
  return scope;
}

// Selections lead to the nodes of the scope: the part lets go of them first.
void QORMfGeometricalElement::DeleteScope() {
  QORBrpGraph* graph = GetGraph();
  if (!graph) return;
  Flush(qor::Guard([&] {
    QORBrpScope* scope = GetScope();
    if (!scope) return;
    for (int i = 1; i <= scope->GetNbAssociatedObjects(); ++i)
      if (QORGeometry_var geometry = scope->GetAssociatedObject(i))
        QORMfDelegServices::RemoveDelegatedGeometry(GetImpl(), geometry);
    if (QORINamingPart_var part = GetPart()) part->UnsetBRepAccessesInScope(scope);
    TraceScope("*** Delete Scope *** ", GetImpl(), scope);
    graph->DeleteScope(scope);
  }));
}

void QORMfGeometricalElement::DeleteResults() {
  FormerResults former(GetGraph(), GetImpl());
  if (QORIMfScopeAccess_var self = GetImpl()) self->DeleteScope();
  former.RemoveUnused();
}

QORListValQORISpecObject_var QORMfGeometricalElement::GetBRepFeatures(const char* interfaceName) const {
  QORListPtrQORBaseUnknown impacted;
  QORMfBRepAnalyseImpact(QORISpecAttrAccess_var(GetImpl()), impacted);
  QORListValQORISpecObject_var found;
  for (QORBaseUnknown* owned : impacted) {
    QORBaseUnknown_var feature = qor::Take(owned);
    if (qor::Take(feature->QueryInterface(interfaceName ? interfaceName : QORIMfBRep::ClassName())))
      found.Append(feature);
  }
  return found;
}

void QORMfGeometricalElement::GetFamily(QORListValQORISpecObject_var& family) {
  QORMfGeom::GetFamily(family);
  family.Append(GetBRepFeatures(QORIMfBRep::ClassName()));
}

// --- Results ---

QORListValQORBaseUnknown_var* QORMfGeometricalElement::GetImplementationValue(const char* interfaceName) {
  QORIGeometricalElement_var element = GetImpl();
  QORBrpScope* scope = element ? element->GetScope() : nullptr;
  if (!scope || !scope->GetNbAssociatedObjects()) return nullptr;
  auto* results = new QORListValQORBaseUnknown_var;
  for (int i = 1; i <= scope->GetNbAssociatedObjects(); ++i) {
    QORBaseUnknown_var object = scope->GetAssociatedObject(i);
    if (auto answered = object ? qor::Take(object->QueryInterface(interfaceName)) : object) results->Append(answered);
  }
  return results;
}

int QORMfGeometricalElement::SetImplementationValue(QORListValQORBaseUnknown_var*) {
  MarkForRebuild();
  return 0;
}

template <class I>
static qor::Var<I> FirstResult(const QORISpecObject_var& feature) {
  return qor::ResultsOf(feature, I::ClassName()).First();
}

QORBody_var QORMfGeometricalElement::GetBodyResult() { return FirstResult<QORBody>(GetImpl()); }

QORGeometry_var QORMfGeometricalElement::GetGeometryResult() { return FirstResult<QORGeometry>(GetImpl()); }

QORMfGeometricalElement::FormerResults::FormerResults(QORBrpGraph* graph, const QORISpecObject_var& feature)
    : FormerResults(graph ? graph->FindScope(QORMfGetDiezele(feature)) : nullptr) {}

QORMfGeometricalElement::FormerResults::FormerResults(QORBrpScope* scope) : graph(scope ? scope->GetGraph() : nullptr) {
  for (int i = 1; scope && i <= scope->GetNbAssociatedObjects(); ++i) results.Append(scope->GetAssociatedObject(i));
}

void QORMfGeometricalElement::FormerResults::RemoveUnused() const {
  for (QORGeometry_var result : results)
    if (result && !graph->FindScopeAssociatedTo(result)) result->remove();
}

// --- Copies and moves ---

static QORGeoFactory_var GeometryOfPart(const QORIPrtContainer_var& container) {
  return container ? container->GetGeometryContainer() : nullptr;
}

static QORGeometry_var Transform(const QORGeometry_var& geometry, const QORMathTransformation& move,
                                 const QORGeoFactory_var& factory, int type) {
  QORTransfoManager copies(move, factory, type);
  copies.Add(geometry);
  copies.Run();
  return copies.ReadImage(geometry);
}

void QORMfGeometricalElement::CopyBodyResultOf(const QORISpecObject_var& source, const QORMathTransformation& move,
                                               QORMfStoreProcReportNamingType naming) {
  QORIGeometricalElement_var original = source;
  QORBody_var body = original ? original->GetBodyResult() : nullptr;
  if (!body) return;
  QORIMfProcReport_var report = GetImpl();
  report->CreateReport(source);
  QORZRKJournalList* journal = report->GetCurrentJournalList();

  constexpr int Edges = 1, Vertices = 0;
  QORTransfoManager copies(move, GeometryOfPart(GetFeatContainer()), QORCloneManager::AlwaysNew);
  copies.Add(body);
  copies.Run();
  copies.WriteReport(journal, JournalCreation);
  for (int kind : {Edges, Vertices})
    for (const QORCell_var& cell : QORTopBodyTools::GetDomainBoundingCells(body, kind))
      copies.WriteReport(journal, cell, JournalCreation);

  QORBody_var copy = copies.ReadImage(body);
  if (naming == NamingWithLocation && source->GetFeatContainer() == GetFeatContainer())
    report->StoreProcReport(copy);
  else
    report->StoreReportInCopy(copy, naming);
}

void QORMfGeometricalElement::ReplaceResult(const QORGeometry_var& geometry) {
  QORIGeometricalElement_var self = GetImpl();
  FormerResults former(GetGraph(), GetImpl());
  QORListValQORBaseUnknown_var results{geometry};
  self->DeleteScope();
  self->CreateScopeAndNodes(&results);
  former.RemoveUnused();
}

void QORMfGeometricalElement::CopyGeometryResultOf(const QORISpecObject_var& source,
                                                   const QORMathTransformation& move) {
  QORIGeometricalElement_var original = source;
  QORGeometry_var geometry = original ? original->GetGeometryResult() : nullptr;
  if (geometry) ReplaceResult(Transform(geometry, move, GeometryOfPart(GetFeatContainer()), 0));
}

void QORMfGeometricalElement::Move(const QORMathTransformation& move) {
  QORIGeometricalElement_var self = GetImpl();
  if (self->GetBodyResult()) {
    self->CopyBodyResultOf(GetImpl(), move, KeepNaming);
    Record().TakeResult();
    MarkForRebuild();
  } else if (QORGeometry_var geometry = self->GetGeometryResult()) {
    constexpr int KeepsUnchanged = 2;
    QORGeometry_var moved = Transform(geometry, move, GeometryOfPart(GetFeatContainer()), KeepsUnchanged);
    if (!(moved == geometry)) {
      ReplaceResult(moved);
      Record().TakeResult();
    }
  }
  QORModify notice(GetImpl(), QORModify::ClassId());
  if (QORIModelEvents_var events = GetImpl()) events->Dispatch(notice);
}

QORListValQORBaseUnknown_var QORMfGeometricalElement::GetMovable() { return {qor::Unknown(this)}; }

// --- Geometry that the feature answers as ---

int QORMfGeometricalElement::RestoreDelegatedInterfaces() { return QORMfRestoreDelegatedInterfaces(GetImpl()); }

int QORMfGeometricalElement::RestoreDelegatedInterfacesHSX(int dimension) {
  return QORMfRestoreDelegatedInterfacesHSX(GetImpl(), dimension);
}

int QORMfGeometricalElement::GetDelegatedGeometryHSX(QORListValQORBaseUnknown_var* geometries, int dimension) {
  MfAssert(geometries, "geometries");
  return QORMfGetDelegatedGeometryHSX(GetImpl(), *geometries, dimension);
}

[[noreturn]] static int Refuse() { qor::Raise(new QORMfErrImpossibleOperation("not allowed in GeometricalElement")); }

int QORMfGeometricalElement::RestoreDelegatedInterfaces(const QORGeometry_var&) { Refuse(); }

int QORMfGeometricalElement::AddDelegatedGeometry(const QORGeometry_var&) { Refuse(); }

int QORMfGeometricalElement::RemoveDelegatedGeometry(const QORGeometry_var&) { Refuse(); }
