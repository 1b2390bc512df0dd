#include "PartKernel/elements/QORMfGeomElemProcReport.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfReportNamingStructure.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepCheck.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMMNotifier.h"
#include "PartKernel/interfaces/QORIMechanicalTool.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIMfWireFvertex.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "PartKernel/interfaces/QORIShapeInOutAccess.h"
#include "PartKernel/selection/face_keywords.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/documents/QORSpecContStream.h"
#include "geometry/operators/QORZRKJournalList.h"
#include "knowledge/outside/QORI2DWFGeometry.h"
#include "knowledge/outside/QORISketch.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORProcReport.h"
#include "system/environment.h"

QOR_REGISTER(QORMfGeomElemProcReport, DataExtension, "RidadudovaZavuzaz", "GeometricalElement")
QOR_ANSWERS(QORMfGeomElemProcReport, QORIMfProcReport)

struct QORMfGeomElemProcReport::Bloc {
  Operands operands;
  std::unique_ptr<QORProcReport> report;  // speaks of the operands: goes first
};

// --- Trace ---

// Numbers, texts and features side by side, while reports are traced.
static void Write(const QORISpecObject_var& feature) { QORMfBRepDump::DumpFTR(feature, 0); }

static void Write(QORBrpScope* scope) { QORMfBRepDump::DumpGN(scope); }

template <class Piece>
static void Write(const Piece& piece) requires(!std::is_convertible_v<Piece, QORBaseUnknown_var>) {
  QORMfTrace::trace << piece;
}

template <class... Piece>
static bool Trace(const Piece&... pieces) {
  if (!QORMfBRepDump::Debug(MFDebug_Report)) return false;
  (Write(pieces), ...);
  QORMfTrace::trace << endl;
  return true;
}

static QORUnicodeString PlaceOf(QORBrpScope* scope) {
  if (!scope) return "NULL";
  return QORUnicodeString(std::to_string(scope->GetAssociatedFeature()) + " " + std::to_string(scope->GetBrpEle()));
}

static QORUnicodeString KindOf(const QORBaseUnknown_var& object) {
  if (!object) return "NULL";
  const char* kind = QORCell_var(object) ? "cell " : QORBody_var(object) ? "body " : "geometry ";
  return QORUnicodeString(kind + std::to_string(QORMfGetTag(object)));
}

void QORMfGeomElemProcReport::DumpBlocs(const char* title) const {
  Trace(" DumpProcReport : ", title, " feature : ", QORISpecObject_var(GetImpl()));
  Trace("NbProcReportBloc : ", capacity);
  Trace("CurrentProcReportBloc_ : ", int(blocs.size()));
  for (int i = 0; i < int(blocs.size()); ++i) {
    Bloc& bloc = *blocs[std::size_t(i)];
    Trace("------- debut bloc : ", i, " -----------");
    Trace("    bloc             : ", static_cast<const void*>(&bloc));
    Trace("    CurentProcReport : ", static_cast<const void*>(bloc.report.get()));
    Trace("    nbOperands       : ", bloc.operands.Size());
    if (!bloc.operands.Size()) Trace("    Operands         : NULL");
    for (int j = 0; j < bloc.operands.Size(); ++j) {
      const QORReportAppliElt& operand = *bloc.operands.Data()[j];
      Trace("    Operand         : ", PlaceOf(operand.GetScope()), " ", KindOf(operand.GetObject()));
    }
    Trace("------- fin bloc : ", i);
  }
  Trace(" DumpProcReport : ", title);
}

void QORMfGeomElemProcReport::TraceStorage(int boolOper, const QORISpecObject_var& feature,
                                           const QORBaseUnknown_var& result) const {
  QORIGeometricalElement_var element = feature;
  Trace("---> StoreProcReport (BoolOper : ", boolOper, " )  this : ", QORISpecObject_var(GetImpl()), " [feature ",
        feature, " , scope ", element ? element->GetScope() : nullptr, feature, " , body ", QORMfGetTag(result),
        "]  <---");
}

static void TraceJournal(const QORProcReport& report) {
  if (QORMfBRepDump::Debug(MFDebug_Report) && QORMfBRepDump::Debug(MFDebug_JournalTopo))
    QORMfBRepDump::DumpJournalTopo(report.GetZRKJournal());
}

// --- Blocs ---

QORMfGeomElemProcReport::Operands::~Operands() {
  for (QORReportAppliElt* operand : pointers) delete operand;
}

void QORMfGeomElemProcReport::Operands::Add(std::unique_ptr<QORReportAppliElt> operand) {
  if (!operand) return;
  pointers.push_back(operand.get());
  operand.release();
}

QORMfGeomElemProcReport::QORMfGeomElemProcReport() = default;
QORMfGeomElemProcReport::~QORMfGeomElemProcReport() = default;

// Operands hold their feature, and that holds this report: blocs that a failed build left open must go with the
// document.
QORMfGeomElemProcReport::Bloc& QORMfGeomElemProcReport::OpenBloc() {
  if (blocs.empty())
    AddCallback(this, GetFeatContainer(), QORSpecContStream::EvtRemoveContainer(),
                &QORMfGeomElemProcReport::OnRemoveContainer);
  if (int(blocs.size()) >= capacity) blocs.pop_back();
  blocs.push_back(std::make_unique<Bloc>());
  return *blocs.back();
}

void QORMfGeomElemProcReport::CloseBloc() {
  if (blocs.empty()) return;
  blocs.pop_back();
  if (blocs.empty()) RemoveSubscriberCallbacks(qor::Unknown(this), GetFeatContainer());
}

void QORMfGeomElemProcReport::OnRemoveContainer(const char*, void*, QORNotification*, void*, long) { blocs.clear(); }

QORMfGeomElemProcReport::Bloc& QORMfGeomElemProcReport::Current() const {
  MfAssert(!blocs.empty(), "CurrentProcReportBloc_");
  return *blocs.back();
}

void QORMfGeomElemProcReport::SetNbProcReportBloc(int count) {
  MfAssert(count > 1, "nbBloc > 1");
  capacity = count;
}

// The bloc of this report and that of the one around it.
int QORMfGeomElemProcReport::DiscardProcReport() {
  CloseBloc();
  CloseBloc();
  return int(blocs.size());
}

QORProcReport* QORMfGeomElemProcReport::GetCurrentProcReport() {
  return blocs.empty() ? nullptr : blocs.back()->report.get();
}

QORZRKJournalList* QORMfGeomElemProcReport::GetCurrentJournalList() {
  QORProcReport* report = GetCurrentProcReport();
  MfAssert(report, "CurrentProcReport");
  return report->GetZRKJournal();
}

void QORMfGeomElemProcReport::AppendJournal(QORZRKJournalList* journal) {
  MfAssert(journal, "!!NewJournal");
  GetCurrentJournalList()->InsertJournal(journal);
}

// --- Operands ---

namespace {
// How the report knows an object: by the number or scope of a feature, or by its cell, body or geometry. The players
// take part in the role that the key names.
struct Operand {
  long number = 0;
  QORBrpScope* scope = nullptr;
  QORBaseUnknown_var object = {};
  QORListValQORBaseUnknown_var players = {};
};

template <class... I>
bool AnswersOneOf(const QORBaseUnknown_var& object) {
  return (bool(qor::Var<I>(object)) || ...);
}

template <class I>
QORBaseUnknown_var FirstBody(QORListValQORBaseUnknown_var* (I::*list)(const char*), const qor::Var<I>& of) {
  return qor::TakeList(((*of.operator->()).*list)(QORBody::ClassName())).First();
}

bool UsesScopes() { return QORGetEnvValue("REPORT_SCOPE"); }

Operand ByScope(const QORISpecObject_var& feature) {
  QORIGeometricalElement_var element = feature;
  MfAssert(element, "!!ScopeAccess");
  return {.scope = element->GetScope()};
}

Operand ByFeature(const QORISpecObject_var& feature) {
  return UsesScopes() ? ByScope(feature) : Operand{.number = QORMfGetDiezele(feature)};
}

QORISpecObject_var BodyAround(const QORIMechanicalFeature_var& feature) {
  if (feature)
    for (const QORISpecObject_var& father : feature->ListMechanicalFathers())
      if (QORIMechanicalTool_var(father)) return father;
  return nullptr;
}

bool LiesInOtherBody(const QORISpecObject_var& selection, const QORISpecObject_var& support) {
  QORISpecObject_var own = BodyAround(selection), other = BodyAround(support);
  return own && other && !(own == other);
}

// What works on the surfaces behind the selected cells names its faces after these cells all the same.
Operand OfFunctionalBRep(const QORISpecObject_var& selection, const QORISpecObject_var& support,
                         QORZRKJournalList& journal) {
  Operand operand = UsesScopes() && LiesInOtherBody(selection, support) ? ByScope(support)
                                                                        : Operand{.number = QORMfGetDiezele(support)};
  operand.players = qor::ResultsOf(selection, QORCell::ClassName());
  MfAssert(operand.players.Size(), "Geometrys");
  for (QORCell_var cell : operand.players) {
    QORGeometry_var carrier = QORMfTopoServices::GetCellGeometry(cell);
    journal.Report(JournalModification, {cell}, {carrier});
    journal.ReportDeletion({carrier});
  }
  return operand;
}

Operand OfRelimitedBRep(const QORISpecObject_var& selection, const QORISpecObject_var& support,
                        const QORBaseUnknown_var& body) {
  Operand operand = UsesScopes() && LiesInOtherBody(selection, support) ? ByScope(support) : Operand{.object = body};
  operand.players = qor::ResultsOf(selection, QORGeometry::ClassName());
  return operand;
}

Operand OfBody(const QORIMechanicalTool_var& body) {
  QORISpecObject_var last = body->GetLastShapeFeature();
  QORIShapeFeatureBody_var shape = last;
  MfAssert(shape, "!!lastShapeTool");
  QORIShapeInOutAccess_var access = last;
  if (!access) return {.object = FirstBody(&QORIShapeFeatureBody::GetBodyOUT, shape)};
  QORBody_var output;
  access->GetBodyOUT(output);
  return {.object = output};
}

// The only face of a body plays the role, or the only geometry.
Operand OfElement(const QORISpecObject_var& feature, bool hasRole) {
  Operand operand = ByFeature(feature);
  QORListValQORBaseUnknown_var results =
      hasRole ? qor::ResultsOf(feature, QORGeometry::ClassName()) : QORListValQORBaseUnknown_var();
  if (!results.Size()) return operand;
  operand.object = results[1];
  if (QORBody_var body = operand.object) {
    QORCellTable faces = body->cells(2);
    if (faces.Size() == 1) operand.players = {faces.Next()};
  } else if (results.Size() == 1) {
    operand.players = results;
  }
  return operand;
}
}  // namespace

std::unique_ptr<QORReportAppliElt> QORMfGeomElemProcReport::MakeOperand(const QORBaseUnknown_var& object,
                                                                        const QORUnicodeString& key,
                                                                        const QORBaseUnknown_var& body,
                                                                        const QORISpecObject_var& feature) {
  bool hasRole = !(key == MfKeyNone);
  QORISpecObject_var source = object;
  QORIMfBRep_var selection = object;
  QORISpecObject_var support = selection ? selection->GetSupport() : nullptr;

  Operand operand;
  if (QORCell_var(object))
    operand = {.object = object, .players = {object}};
  else if (!source)
    return nullptr;
  else if (AnswersOneOf<QORI2DWFGeometry, QORISketch>(source))
    operand = ByFeature(source);
  else if (selection && selection->GetBodyMode() == BodyMode::Permanent)
    operand = {.number = QORMfGetDiezele(source), .players = qor::ResultsOf(source, QORGeometry::ClassName())};
  else if (AnswersOneOf<QORIMfRsur, QORIMfRedge, QORIMfBorderRedge, QORIMfWireRedge>(source))
    operand = OfRelimitedBRep(source, support, body);
  else if (AnswersOneOf<QORIMfFsur, QORIMfFedge, QORIMfFvertex, QORIMfBorderFvertex, QORIMfWireFvertex>(source))
    operand = OfFunctionalBRep(source, support, *GetCurrentJournalList());
  else if (QORIMechanicalTool_var tool = source)
    operand = OfBody(tool);
  else if (QORIShapeFeatureBody_var shape = source)
    operand = {.object = FirstBody(&QORIShapeFeatureBody::GetShape, shape)};
  else
    operand = OfElement(source, hasRole);

  const QORISpecObject_var& named = feature ? feature : QORISpecObject_var(GetImpl());
  auto made = operand.scope ? std::make_unique<QORMfReportNamingStructure>(operand.scope, named)
                            : std::make_unique<QORMfReportNamingStructure>(operand.number, operand.object, named);
  if (hasRole)
    for (const QORBaseUnknown_var& player : operand.players)
      Flush(qor::Guard([&] { made->SetAssociatedObject(key, player); }));
  return made;
}

// --- Creation ---

void QORMfGeomElemProcReport::CreateProcReport() { CreateProcReport({}, {}, ReportOf::ThisWithInput, nullptr); }

void QORMfGeomElemProcReport::CreateProcReport(const QORListValQORBaseUnknown_var& objects,
                                               const QORListValQORUnicodeString& keys, int boolOper,
                                               const QORISpecObject_var& feature) {
  Bloc& bloc = OpenBloc();
  MfAssert(objects.Size() == keys.Size(), "nbSpecs == Keys.Size()");
  QORBrpGraph* graph = GetGraph();
  MfAssert(graph, "Graph");
  bloc.report = std::make_unique<QORProcReport>(graph);

  QORBody_var input;
  if (QORIShapeInOutAccess_var access = GetImpl()) access->GetBodyIN(input);
  if (input && boolOper == ReportOf::ThisWithInput)
    bloc.operands.Add(std::make_unique<QORMfReportNamingStructure>(0, input, GetImpl()));
  for (int i = 1; i <= objects.Size(); ++i)
    if (objects[i]) bloc.operands.Add(MakeOperand(objects[i], keys[i], input, feature));

  if (Trace("---> CreateProcReport (BoolOper : ", boolOper, " )  this : ", QORISpecObject_var(GetImpl()), " <---"))
    DumpBlocs("");
  bloc.report->SetOperands(bloc.operands.Data(), bloc.operands.Size());
}

void QORMfGeomElemProcReport::CreateReport(QORISpecObject_var startPoint) {
  QORIGeometricalElement_var source = startPoint;
  MfAssert(source, "StartPointGeom != NULL_var");
  Bloc& bloc = OpenBloc();
  QORIPrtContainer_var part = startPoint->GetFeatContainer();
  QORBrpGraph* graph = part ? QORMfFindBrpGraph(part->GetBRepContainer()) : nullptr;
  bloc.operands.Add(
      std::make_unique<QORMfReportNamingStructure>(QORMfGetDiezele(startPoint), source->GetBodyResult(), GetImpl()));
  if (Trace("---> CreateReport Copy/Paste  this : ", QORISpecObject_var(GetImpl()), " [startPoint ", startPoint,
            "] <---"))
    DumpBlocs(" ");
  bloc.report = std::make_unique<QORProcReport>(graph, bloc.operands.Data(), bloc.operands.Size());
}

// --- Storage ---

QORISpecObject_var QORMfGeomElemProcReport::ReportFeature(int boolOper, const QORISpecObject_var& feature) const {
  QORISpecObject_var self = GetImpl();
  QORIShapeInOutAccess_var access = GetImpl();
  QORBaseUnknown_var result;
  switch (boolOper) {
    case ReportOf::ThisWithInput:
    case ReportOf::ThisAlone:
      return self;
    case ReportOf::ItsResult:
      if (access) access->GetResultOUTFeature(result);
      return result ? QORISpecObject_var(result) : self;
    case ReportOf::GivenFeature:
      MfAssert(feature, "!!feature");
      return feature;
    default:
      qor::Raise(new QORMfErrInternalError("invalid BoolOper"));
  }
}

// Selections that the part keeps lead to the nodes of a scope that is about to be replaced, or has just been made.
static void ReleaseAccesses(const QORISpecObject_var& feature) {
  QORIMechanicalFeature_var mechanical = feature;
  QORINamingPart_var part = mechanical ? mechanical->GetPart() : nullptr;
  QORIGeometricalElement_var element = feature;
  QORBrpScope* scope = part && element ? element->GetScope() : nullptr;
  if (scope) part->UnsetBRepAccessesInScope(scope);
}

static void TellOfResult(const QORISpecObject_var& feature) {
  if (QORIMfRestore_var stored = feature) stored->RestoreDelegatedInterfaces();
  int modified = NodeEvent::Modified;
  if (QORIMMNotifier_var notifier = feature) notifier->SendEvent(&modified);
}

// Operands go into the operation as copies, or what the result keeps of them is their own.
void QORMfGeomElemProcReport::CheckJournal(const QORISpecObject_var& feature, QORProcReport& report,
                                           QORReportAppliElt& result, Operands& copied, Operands& kept) {
  if (QORMfBRepCheck::Check(MFCheck_JournalTopo))
    QORMfBRepCheck::CheckJournalTopo(feature, &report, &result, copied.Data(), copied.Size(), kept.Data(), kept.Size(),
                                     1);
}

template <class Naming>
void QORMfGeomElemProcReport::Store(const QORBaseUnknown_var& result, const QORISpecObject_var& feature,
                                    Naming&& name) {
  QORBrpGraph* graph = GetGraph();
  MfAssert(graph, "Graph");
  ReleaseAccesses(feature);
  QORProcReport* report = GetCurrentProcReport();
  MfAssert(report, "CurrentProcReport");
  QORMfReportNamingStructure element(QORMfGetDiezele(feature), result, feature);
  FormerResults former(graph, feature);
  QORError* error = qor::Guard([&] { name(*report, element); });
  ReleaseAccesses(feature);
  if (error) {
    if (QORMfBRepDump::Debug(MFDebug_Error)) {
      QORMfBRepDump::DumpFTR("StoreProcReport", GetImpl());
      QORMfBRepDump::DumpERR("StoreProcReport", error);
    }
    qor::Raise(error);
  }
  element.Check(graph);
  CloseBloc();
  former.RemoveUnused();
  TellOfResult(feature);
  if (QORMfBRepCheck::Check(MFCheck_GN)) QORMfBRepCheck::CheckTopoGN(feature, nullptr, graph, result);
}

void QORMfGeomElemProcReport::StoreProcReport(const QORBaseUnknown_var& result) {
  StoreProcReport(result, ReportWithoutCopies, ReportOf::ThisWithInput);
}

void QORMfGeomElemProcReport::StoreProcReport(const QORBaseUnknown_var& result, int copyMode, int boolOper) {
  StoreProcReport(result, copyMode, boolOper, nullptr);
}

void QORMfGeomElemProcReport::StoreProcReport(const QORBaseUnknown_var& result, int copyMode, int boolOper,
                                              const QORISpecObject_var& feature) {
  MfAssert(result, "!!Body");
  QORISpecObject_var stored = ReportFeature(boolOper, feature);
  Store(result, stored, [&](QORProcReport& report, QORReportAppliElt& element) {
    Operands& operands = Current().operands;
    Operands none;
    bool isKept = copyMode == ReportWithoutCopies;
    TraceStorage(boolOper, stored, result);
    if (isKept && QORMfBRepDump::Debug(MFDebug_Report)) DumpBlocs(" NoCopy ");
    TraceJournal(report);
    CheckJournal(stored, report, element, isKept ? none : operands, isKept ? operands : none);
    report.Store(&element, operands.Data(), isKept ? operands.Size() : 0);
  });
}

// A functional selection on the previous result of the body is known through that body already.
void QORMfGeomElemProcReport::StoreProcReport(const QORBaseUnknown_var& result,
                                              const QORListValQORBaseUnknown_var& noCopyObjects,
                                              const QORListValQORUnicodeString& noCopyKeys, int boolOper,
                                              const QORISpecObject_var& feature) {
  MfAssert(result, "!!Body");
  MfAssert(noCopyObjects.Size() == noCopyKeys.Size(), "nbNoCopySpecs == NoCopyKeys.Size()");
  auto scopeOf = [](const QORIGeometricalElement_var& element) { return element ? element->GetScope() : nullptr; };
  QORISpecObject_var previous;
  if (QORIShapeInOutAccess_var access = GetImpl()) access->GetPreviousShapeFeature(previous);
  QORBrpScope* previousScope = scopeOf(previous);

  Operands operands;
  for (int i = 1; i <= noCopyObjects.Size(); ++i) {
    const QORBaseUnknown_var& object = noCopyObjects[i];
    if (AnswersOneOf<QORIMfFsur, QORIMfFedge, QORIMfFvertex>(object)) {
      QORISpecObject_var support = QORIMfBRep_var(object)->GetSupport();
      MfAssert(support, "!!support");
      if (previousScope && scopeOf(support) == previousScope) continue;
    }
    operands.Add(MakeOperand(object, noCopyKeys[i], result, feature));
  }
  QORISpecObject_var stored = ReportFeature(boolOper, feature);
  Store(result, stored, [&](QORProcReport& report, QORReportAppliElt& element) {
    Operands none;
    TraceStorage(boolOper, stored, result);
    TraceJournal(report);
    CheckJournal(stored, report, element, none, operands);
    report.Store(&element, operands.Data(), operands.Size());
  });
}

void QORMfGeomElemProcReport::StoreReportInCopy(QORBody_var body, QORMfStoreProcReportNamingType naming) {
  constexpr int NotAtAll = -1;

  QORBrpGraph* graph = GetGraph();
  MfAssert(graph, "Graph");
  if (!GetCurrentProcReport()) return;
  QORISpecAttribute_var versioning = GetAttribute("_MMLVersioning");
  int type = naming == Standard             ? QORProcReport::NewNames
             : naming == KeepNaming         ? QORProcReport::SameNames
             : naming != NamingWithLocation ? NotAtAll
             : !versioning                  ? QORProcReport::NewNamesOfMoved
             : !versioning->GetInteger()    ? QORProcReport::NewNamesOfImport
                                            : NotAtAll;
  auto trace = [&] {
    Trace("---> StoreReportInCopy Copy/Paste  this : ", QORISpecObject_var(GetImpl()), " [duplicated_body ",
          QORMfGetTag(body), " , NType ", int(naming), "] <---");
  };
  if (type == NotAtAll) {
    trace();
    ReleaseAccesses(GetImpl());
    CloseBloc();
    return TellOfResult(GetImpl());
  }
  Store(body, GetImpl(), [&](QORProcReport& report, QORReportAppliElt& element) {
    report.StoreInCopy(&element, graph, type);
    trace();
  });
}
