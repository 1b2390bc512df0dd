// Selections made from cells and naming nodes, and how they are stored.
#include <memory>

#include "PartFacets/interfaces/QORIPrtPart.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIDump.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORFVertexImpl.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/QORREdgeImpl.h"
#include "PartKernel/selection/QORWireFVertexImpl.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/octets.h"
#include "naming/QORBrpGraph.h"
#include "naming/QORReportErrors.h"

using Type = QORMfBRepAccessElementType;
using namespace ElementType;

namespace {
template <class Implementation>
QORIBRepAccess_var New(const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                       const QORMfBRepUtils::Nodes& nodes) {
  QORIBRepAccess_var access = qor::Take(qor::Unknown(new Implementation(cell, selector, scope, nodes)));
  access->Init();
  return access;
}

struct Kind {
  Type type;
  QORIBRepAccess_var (*create)(const QORCell_var&, QORReportSelect*, QORBrpScope*, const QORMfBRepUtils::Nodes&);
  // What is taken in place of a cell without a name: cells that it bounds, as these types in this order.
  std::initializer_list<Type> substitutes;
};

const Kind kinds[] = {{Edge, New<QORREdgeImpl>, {Face}},
                      {Vertex, New<QORFVertexImpl>, {BorderEdge, Edge}},
                      {WireVertex, New<QORWireFVertexImpl>, {WireEdge}}};

[[noreturn]] void RefuseType(const QORCell_var& cell, QORBrpScope* scope) {
  std::string tag = cell ? std::to_string(QORMfGetTag(cell)) : "NULL";
  std::string number = scope ? std::to_string(scope->GetBrpEle()) : "NULL";
  qor::Raise(new QORMfErrInternalError("Invalide BRep Element Type  (cell : " + tag + ", scope : *" + number + ")"));
}

const Kind& FindKind(Type type, const QORCell_var& cell, QORBrpScope* scope) {
  for (const Kind& kind : kinds)
    if (kind.type == type) return kind;
  RefuseType(cell, scope);
}

QORIBRepAccess_var Select(QORBrpObject* node, const QORCell_var& cell, QORReportSelect* selector, QORBrpScope* scope,
                          Type type) {
  QORIBRepAccess_var access = QORMfBRepUtils::AsBRepAccess(node);
  QORIBRepAccess* known = access;  // also when the face has changed on which it was picked last
  if (known) known->Init(cell, selector, scope, type);
  return access;
}

QORIBRepAccess_var SelectBeside(const QORCell_var& cell, QORBrpScope* scope, const Kind& kind) {
  QORBody_var body = QORMfBRepUtils::GetBodyOfScope(scope);
  for (QORCell_var bounded : QORMfTopoServices::GetBoundedCells({cell}, body))
    for (Type type : kind.substitutes)
      if (QORIBRepAccess_var access = QORMfBRepUtils::GetBRepAccess(bounded, scope, type, 1)) return access;
  return nullptr;
}
}  // namespace

bool QORMfBRepUtils::HasNode(Type type) {
  return type == Face || type == BorderEdge || type == BorderVertex || type == WireEdge;
}

QORIBRepAccess_var QORMfBRepUtils::AsBRepAccess(const QORBaseUnknown_var& object) {
  return object ? QORIBRepAccess_var(object) : nullptr;
}

QORIBRepAccess_var QORMfBRepUtils::GetBRepAccess(const QORCell_var& cell, QORBrpScope* scope, Type type, int noRetry) {
  if (HasNode(type)) return Select(GetFirstAssociatedNode(cell, scope), cell, nullptr, scope, type);

  const Kind& kind = FindKind(type, cell, scope);
  QORIBRepAccess_var access;
  QORError* error = qor::Guard([&] {
    Nodes nodes;
    if (ResolveCellNodes(cell, nullptr, nodes, scope)) access = kind.create(cell, nullptr, scope, nodes);
  });
  bool isNameless = error ? error->IsAKindOf(QORReportConnexityError::ClassName()) : !access;
  if (error && !isNameless) QORMfBRepDump::DumpERR("*** InvalidObject *** ==> ERREUR INTERNE", error);
  Flush(error);
  return isNameless && !noRetry ? SelectBeside(cell, scope, kind) : access;
}

QORIBRepAccess_var QORMfBRepUtils::GetNodeBRepAccess(QORBrpObject* node, QORBrpScope* scope, Type type) {
  if (!HasNode(type)) RefuseType(nullptr, scope);
  return Select(node, nullptr, nullptr, scope, type);
}

QORIBRepAccess_var QORMfBRepUtils::GetNodeBRepAccessWithoutScope(QORBrpObject* node, Type type) {
  return GetNodeBRepAccess(node, nullptr, type);
}

QORIBRepAccess_var QORMfBRepUtils::GetBRepAccessFromNodes(const QORCell_var& cell, QORReportSelect* selector,
                                                          const Nodes& nodes, QORBrpScope* scope, Type type) {
  if (HasNode(type)) {
    MfAssert(nodes.Size() == 1, "nodes.Size() == 1");
    return Select(nodes[1], cell, selector, scope, type);
  }
  const Kind& kind = FindKind(type, cell, scope);
  MfAssert(nodes.Size() >= 2, "nodes.Size() >= 2");
  return kind.create(cell, selector, scope, nodes);
}

QORIRSur_var QORMfBRepUtils::DecodeRSurFromCell(const QORCell_var& cell, const QORIContainer_var& container) {
  QORBrpGraph* graph = QORMfFindBrpGraph(container);
  Nodes nodes = graph ? graph->FindNodeAssociatedTo({cell}) : Nodes();
  if (!nodes.Size()) return nullptr;
  QORIRSur_var face = AsBRepAccess(nodes[1]);
  if (!face) return nullptr;
  QORIGeometricalElement_var last = face->GetLastFeature();
  face->Init(cell, nullptr, last ? last->GetScope() : nullptr, Face);
  return face;
}

// --- Naming nodes of a cell ---

QORBrpObject* QORMfBRepUtils::GetFirstAssociatedNode(const QORBaseUnknown_var& object, QORBrpScope* scope) {
  Nodes nodes;
  scope->FindNodesAssociatedToObject(object, nodes);
  return nodes.First();
}

// A cell that cannot be named leaves the list as it is.
int QORMfBRepUtils::ResolveCellNodes(const QORCell_var& cell, QORReportSelect* selector, Nodes& nodes,
                                     QORBrpScope* scope) {
  if (nodes.Size()) return nodes.Size();
  QORError* error = qor::Guard([&] {
    std::unique_ptr<QORReportSelect> ofCell(selector ? nullptr
                                                     : QORMfBRepResolve::GetSelector(scope, cell, BRepType::Relimited));
    QORMfBRepResolve::ResolveUniqueBrpObject(selector ? selector : ofCell.get(), scope, nodes);
  });
  if (error) {
    const char* expected[] = {QORReportConnexityError::ClassName(), QORReportGNGraphError::ClassName(),
                              QORReportInternalError::ClassName()};
    if (std::ranges::none_of(expected, [&](const char* name) { return error->IsAKindOf(name); })) qor::Raise(error);
    Flush(error);
  }
  return nodes.Size();
}

// --- How selections are stored: the number of the feature, then the label in its result ---

static void WriteIdentifier(const QORIBRepAccess_var& access, _SEQUENCE_octet& identifier, unsigned char& flag) {
  constexpr int AsSelected = 5;
  if (!access->GetNamingContext(QORIPrtPart::ClassName())) return;
  QORISpecObject_var feature = QORMfBRepUtils::GetSelectingFeature(access);
  if (!feature) return;
  QORUnicodeString label;
  QORError* error = qor::Guard([&] { label = access->GetTypedExtendedLabel(feature, AsSelected); });
  if (error) return Flush(error);
  if (QORMfBRepDump::Debug(MFDebug_Connector)) {
    if (QORIDump_var dump = access) dump->Dump(DumpLevel::Block);
    QORMfBRepDump::DumpConnector(feature, label);
  }
  int number = WindowsFormat(QORMfGetDiezele(feature));
  auto* octets = reinterpret_cast<const std::uint8_t*>(&number);
  identifier.assign(octets, octets + sizeof number);
  _SEQUENCE_octet text = UnicodeToSequence(label);
  identifier.insert(identifier.end(), text.begin(), text.end());
  flag = 0;
}

void QORMfBRepUtils::GetAccessIdentifier(const QORIBRepAccess_var& access, _SEQUENCE_octet& identifier,
                                         unsigned char& flag) {
  constexpr const char* title = "---- Creation Connecteur ----------------";
  bool isTraced = QORMfBRepDump::Debug(MFDebug_Connector);
  if (isTraced) QORMfTrace::trace << enter << title << endl;
  WriteIdentifier(access, identifier, flag);
  if (isTraced) QORMfTrace::trace << leave << title << endl;
}
