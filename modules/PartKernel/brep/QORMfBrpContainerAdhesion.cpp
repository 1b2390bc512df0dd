#include "PartKernel/brep/QORMfBrpContainerAdhesion.h"

#include <algorithm>

#include "PartFacets/interfaces/QORIContainerOfDocument.h"
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/QORMfErrors.h"
#include "PartKernel/interfaces/QORINamingPart.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORILinkableObject.h"
#include "features/QORISpecObject.h"
#include "features/documents/QORDocument.h"
#include "features/documents/QORSpecContStream.h"
#include "naming/QORBrpGraph.h"

QOR_REGISTER(QORMfBrpContainerAdhesion, DataExtension, "RidadudovaZavuzaz", "QORMFBRP")
QOR_ANSWERS(QORMfBrpContainerAdhesion, QORIMfBrepContainer)
QOR_ANSWERS(QORMfBrpContainerAdhesion, QORIStream)
QOR_ANSWERS(QORMfBrpContainerAdhesion, QORIUndoTransaction)
QOR_ANSWERS(QORMfBrpContainerAdhesion, QORInit)
QOR_ANSWERS(QORMfBrpContainerAdhesion, QORIContainer)
QOR_ANSWERS(QORMfBrpContainerAdhesion, QORIFactoryOfContainers)
QOR_ANSWERS(QORMfBrpContainerAdhesion, LifeCycleObject)

// --- Live containers ---

static std::vector<QORMfBrpContainerAdhesion*>& LiveContainers() {
  static std::vector<QORMfBrpContainerAdhesion*> live;
  return live;
}

QORMfBrpContainerAdhesion::QORMfBrpContainerAdhesion() { LiveContainers().push_back(this); }

QORMfBrpContainerAdhesion::~QORMfBrpContainerAdhesion() {
  std::erase(LiveContainers(), this);
  DeleteBrpGraph();
}

QORMfBrpContainerAdhesion* QORMfBrpContainerAdhesion::FindContainerOfGraph(const QORBrpGraph* graph) {
  auto found = std::ranges::find(LiveContainers(), graph, &QORMfBrpContainerAdhesion::graph);
  return graph && found != LiveContainers().end() ? *found : nullptr;
}

// --- Naming contexts ---

// They are taken once: after the features went, a new graph finds no cells any more.
void QORMfBrpContainerAdhesion::InitNamingContexts() {
  if (contextsReady) return;
  QORILinkableObject_var self = GetImpl();
  QORIContainerOfDocument_var document = self ? self->GetDocument() : nullptr;
  if (!document) return;
  QORIContainer *geometry = nullptr, *features = nullptr;
  HRESULT hasGeometry = document->GetResultContainer(geometry);
  QORIContainer_var geometryContainer = qor::Take(geometry);
  if (hasGeometry < 0 || !geometryContainer) return;
  HRESULT hasFeatures = document->GetSpecContainer(features);
  QORIContainer_var featureContainer = qor::Take(features);
  if (hasFeatures < 0 || !featureContainer) return;

  geometryContext = geometryContainer;
  featureContext = featureContainer;
  contextsReady = true;
  AddCallback(this, featureContainer->GetImpl(), QORSpecContStream::EvtRemoveContainer(),
              &QORMfBrpContainerAdhesion::OnRemoveContainer);
}

QORINamingContext_var QORMfBrpContainerAdhesion::GetGeometryNamingContext() {
  InitNamingContexts();
  return geometryContext;
}

QORINamingContext_var QORMfBrpContainerAdhesion::GetFeatureNamingContext() {
  InitNamingContexts();
  return featureContext;
}

void QORMfBrpContainerAdhesion::OnRemoveContainer(const char*, void*, QORNotification*, void*, long) {
  if (featureContext) {
    Flush(qor::Guard([&] {
      QORINamingPart_var part = qor::PartIn(featureContext);
      if (part) part->DeleteBRepAccesses();
    }));
    RemoveSubscriberCallbacks(qor::Unknown(this), featureContext->GetImpl());
  }
  featureContext = nullptr;
  geometryContext = nullptr;
}

// --- The graph ---

QORBrpGraph* QORMfBrpContainerAdhesion::GetBrpGraph() {
  if (!graph) {
    InitNamingContexts();
    graph = new QORBrpGraph(geometryContext);
  }
  return graph;
}

void QORMfBrpContainerAdhesion::DeleteBrpGraph() {
  if (graph) std::exchange(graph, nullptr)->Release();
}

// The scope of the part's solid is noted in the saved graph.
static QORBrpScope* ScopeOfSolid(const QORIPrtContainer_var& features) {
  QORIPrtPart_var part = qor::PartIn(features);
  return part ? QORMfBRepUtils::GetScope(part->GetMainToolResult()) : nullptr;
}

static HRESULT StatusOf(QORError* error) {
  Flush(error);
  return error ? E_FAIL : S_OK;
}

void QORMfBrpContainerAdhesion::DumpContents(int mode) {
  enum { Scopes = 1, NodesAndNames, NamesOnly, FeaturesOnly };

  auto dumpGraph = [&](int level) { QORMfBRepDump::DumpGraph(GetBrpGraph(), level, 0); };
  auto dumpFeatures = [&] { QORMfBRepDump::DumpContainer(QORIContainer_var(GetFeatureNamingContext()), 1, 0, ""); };
  if (mode == Scopes) return dumpGraph(1);
  if (mode == NodesAndNames) dumpGraph(2);
  if (mode == NodesAndNames || mode == NamesOnly) dumpGraph(3);
  if (mode >= NodesAndNames && mode <= FeaturesOnly) dumpFeatures();
  if (QORMfBRepDump::Debug(MFDebug_GNLight)) dumpGraph(1);
  if (QORMfBRepDump::Debug(MFDebug_GNNode)) dumpGraph(2);
  if (QORMfBRepDump::Debug(MFDebug_GNLocation)) dumpGraph(3);
  if (QORMfBRepDump::Debug(MFDebug_FeatCont)) dumpFeatures();
}

void QORMfBrpContainerAdhesion::TraceContents(const char* title) {
  if (!QORMfBRepDump::Debug(MFDebug_Actif)) return;
  QORMfTrace::trace << enter << title << endl;
  DumpContents(0);
  QORMfTrace::trace << leave << title << endl;
}

// Features that are asked before their whole document is there would give wrong answers from then on.
void QORMfBrpContainerAdhesion::Init(int) {
  if (std::exchange(isJustRead, false)) TraceContents("*** UnStream container brep ***");
}

HRESULT QORMfBrpContainerAdhesion::Stream(QORStreamArea*& area) {
  return StatusOf(qor::Guard([&] {
    TraceContents("*** Stream container brep ***");
    GetBrpGraph()->SetCurrentScope(ScopeOfSolid(GetFeatureNamingContext()));
    char* written = nullptr;
    int length = 0;
    graph->Write(written, length);
    std::unique_ptr<char[]> block(written);
    area = new QORStreamArea(block.get(), std::size_t(length));
  }));
}

HRESULT QORMfBrpContainerAdhesion::UnStream(QORStreamArea* area) {
  return StatusOf(qor::Guard([&] {
    if (!area) return;
    if (graph) {
      QORMfTrace::trace << comError << "*** UnStream Container brep ***   le graph GenericNaming existe deja " << endl;
      DeleteBrpGraph();
    }
    GetBrpGraph()->Read(area->GetBlock(), int(area->GetLength()));
    isJustRead = true;
  }));
}

int QORMfBrpContainerAdhesion::NewTransaction() { return GetBrpGraph()->NewTransaction(); }

void QORMfBrpContainerAdhesion::AbortTransaction(int number) { GetBrpGraph()->AbortTransaction(number); }

void QORMfBrpContainerAdhesion::ForgetTransaction(int number) { GetBrpGraph()->ForgetTransaction(number); }

void QORMfBrpContainerAdhesion::CommitTransaction(int number) { GetBrpGraph()->CommitTransaction(number); }

void QORMfBrpContainerAdhesion::RedoTransaction(int number) { GetBrpGraph()->RedoTransaction(number); }

int QORMfBrpContainerAdhesion::IsEmptyTransaction(int number) { return GetBrpGraph()->IsEmptyTransaction(number); }

// --- The container ---

QORBaseUnknown_var QORMfBrpContainerAdhesion::CreateContainer(const QORUnicodeString&, const char*,
                                                              const QORUnicodeString&) {
  qor::Raise(new QORMfErrImpossibleOperation(
      "Container Creation is forbidden in QORMFBRP containers (Mechanical Feature B-Rep graph)"));
}

void QORMfBrpContainerAdhesion::remove(int closing) {
  OnRemoveContainer(nullptr, nullptr, nullptr, nullptr, 0);
  DeleteBrpGraph();
  QORElementAdhesion::remove(closing);
}
