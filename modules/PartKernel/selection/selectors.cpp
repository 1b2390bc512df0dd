// Selectors, and small questions about what they select.
#include <memory>

#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/reference_words.h"
#include "PartKernel/selection/selector_answers.h"
#include "features/QORIContainer.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "geometry/QORCell.h"
#include "naming/QORReportAccess.h"

using namespace ElementType;
using Selector = std::unique_ptr<QORReportSelect>;

static void TraceSelectorError(QORError* error) {
  if (QORMfBRepDump::Debug(MFDebug_Error)) QORMfBRepDump::DumpERR("Selector KO", error);
}

// --- Making selectors ---

// A cell that cannot be named is nothing that developers need to see.
template <class... Argument>
static QORReportSelect* Select(const Argument&... arguments) {
  QORReportSelect* selector = nullptr;
  QORError* error = qor::Guard([&] { selector = QORReportSelect::GetSelect(arguments...); });
  if (error) {
    bool isExpected = sizeof...(Argument) == 4 && error->IsAKindOf(QORReportConnexityError::ClassName());
    if (!isExpected) TraceSelectorError(error);
    qor::Raise(error);
  }
  if (!selector) MfRefuse("selector not found");
  return selector;
}

// The kind of selector by dimension of the cell and type; 0: there is none.
static int SelectionCode(int dimension, QORMfBRepType type) {
  constexpr int codes[3][4] = {{9, 9, 3, 9}, {7, 2, 3, 1}, {8, 1, 0, 0}};
  if (dimension < 0 || dimension > 2) MfRefuse("not a valid cell");
  int code = type < 0 || type > 3 ? 0 : codes[dimension][type];
  if (!code) MfRefuse("invalid Brep Type");
  return code;
}

QORReportSelect* QORMfBRepResolve::GetSelector(QORBrpScope* scope, const QORCell_var& cell, QORMfBRepType type,
                                               const Nodes& as) {
  MfAssert(scope, "scope != NULL");
  MfAssert(cell, "Cell != NULL_var");
  return Select(scope, cell, SelectionCode(cell->GetDimension(), type), as);
}

QORReportSelect* QORMfBRepResolve::GetSelector(const QORUnicodeString& label) {
  QORString text = label;
  return Select(&text);
}

QORReportSelect* QORMfBRepResolve::GetSelector(const QORISpecObject_var& labelFeature) {
  MfAssert(labelFeature, "!!SpecGNExtendedLabel");
  return Select(labelFeature);
}

QORReportSelect* QORMfBRepResolve::GetSelector(QORNamingReference* reference, const QORINamingContext_var& context) {
  MfAssert(reference, "GNNamingReference");
  MfAssert(context, "!!namingContext");
  return Select(reference, context);
}

QORReportSelect* QORMfBRepResolve::GetSelector(QORReportSelect* selector) {
  return GetSelector(GetExtendedLabel(selector));
}

QORUnicodeString QORMfBRepResolve::GetExtendedLabel(QORReportSelect* selector) {
  MfAssert(selector, "Selector");
  std::unique_ptr<QORString> label(selector->GetExtendedLabel());
  return label->Characters();
}

// --- What kinds of selectors select ---

namespace {
// The rows follow the dimension of the cell. On a wire the selector of faces gives edges, and that of edges vertices.
struct SelectorKind {
  const char* (*id)();
  QORMfBRepAccessElementType elements[3];
  QORMfBRepType types[3];
  const QORUnicodeString* words[3];  // in references of old documents
};

const SelectorKind kinds[] = {
    {QORReportRsur::GetSelectType,
     {NoElement, WireEdge, Face},
     {BRepType::NoType, BRepType::Wire, BRepType::Functional},
     {&strMfFsur, &strMfWireRedge, &strMfFsur}},
    {QORReportIRedge::GetSelectType,
     {WireVertex, Edge, Face},
     {BRepType::Wire, BRepType::Functional, BRepType::Functional},
     {&strMfWireFvertex, &strMfFedge, &strMfFedge}},
    {QORReportBRedge::GetSelectType,
     {BorderVertex, BorderEdge, Face},
     {BRepType::Border, BRepType::Border, BRepType::NoType},
     {&strMfBorderFvertex, &strMfBorderRedge, &strMfBorderRedge}},
    {QORReportVertex::GetSelectType,
     {Vertex, NoElement, Face},
     {BRepType::Functional, BRepType::NoType, BRepType::Functional},
     {&strMfFvertex, &strMfFvertex, &strMfFvertex}},
};

const SelectorKind* KindOf(QORReportSelect* selector) {
  for (const SelectorKind& kind : kinds)
    if (selector && selector->IsA() == kind.id()) return &kind;
  return nullptr;
}

int DimensionOf(const QORCell_var& cell) {
  int dimension = cell->GetDimension();
  if (dimension < 0 || dimension > 2) MfRefuse("not a valid cell");
  return dimension;
}

QORCell_var CellOf(QORBrpObject* node) {
  MfAssert(node, "!!node");
  if (!node->GetNbAssociatedObjects()) MfRefuse("no cell associated to node");
  return node->GetAssociatedObject(1);
}

void FindFirst(QORReportSelect* selector, QORBrpScope* scope, QORCell_var& cell) {
  QORListValQORBaseUnknown_var cells = FindCells(selector, scope);
  if (cells.Size()) cell = cells[1];
}

// Empty when the selector finds nothing, for whatever reason.
QORCell_var FirstCell(QORReportSelect* selector, QORBrpScope* scope) {
  MfAssert(selector, "Selector");
  GraphOf(scope);
  QORCell_var cell;
  TraceResolution("cells", selector, scope);
  QORError* error = qor::Guard([&] { FindFirst(selector, scope, cell); });
  if (error) TraceSelectorError(error);
  Flush(error);
  return cell;
}
}  // namespace

QORMfBRepAccessElementType QORMfBRepResolve::GetBRepAccessElementType(const QORCell_var& cell,
                                                                      QORReportSelect* selector) {
  MfAssert(cell, "!!Cell");
  int dimension = DimensionOf(cell);
  const SelectorKind* kind = KindOf(selector);
  return dimension == 2 ? Face : kind ? kind->elements[dimension] : NoElement;
}

QORMfBRepAccessElementType QORMfBRepResolve::GetBRepAccessElementType(QORBrpObject* node, QORReportSelect* selector) {
  return GetBRepAccessElementType(CellOf(node), selector);
}

QORMfBRepAccessElementType QORMfBRepResolve::GetBRepAccessElementType(QORReportSelect* selector, QORBrpScope* scope) {
  QORCell_var cell = FirstCell(selector, scope);
  return cell ? GetBRepAccessElementType(cell, selector) : NoElement;
}

QORMfBRepAccessElementType QORMfBRepResolve::GetBRepAccessElementType(QORBrpObject* node, QORBrpScope* scope) {
  MfAssert(node, "node");
  QORCell_var cell = node->GetAssociatedObject(1);
  QORBody_var body = QORMfBRepUtils::GetBodyOfScope(scope);
  return cell && body ? QORMfTopoServices::GetBRepAccessElementType(cell, body) : NoElement;
}

QORMfBRepType QORMfBRepResolve::GetBRepType(const QORCell_var& cell, QORReportSelect* selector) {
  MfAssert(cell, "!!Cell");
  MfAssert(selector, "!!Selector");
  int dimension = DimensionOf(cell);
  const SelectorKind* kind = KindOf(selector);
  return kind ? kind->types[dimension] : BRepType::NoType;
}

QORMfBRepType QORMfBRepResolve::GetBRepType(QORBrpObject* node, QORReportSelect* selector) {
  return GetBRepType(CellOf(node), selector);
}

QORMfBRepType QORMfBRepResolve::GetBRepType(QORReportSelect* selector, QORBrpScope* scope) {
  QORCell_var cell = FirstCell(selector, scope);
  return cell ? GetBRepType(cell, selector) : BRepType::NoType;
}

void QORMfBRepResolve::GetBRepStrTypeJWR2(QORReportSelect* selector, QORBrpScope* scope, QORUnicodeString& word) {
  MfAssert(selector, "Selector");
  word = "Unknown";
  QORCell_var cell;
  if (scope) {
    GraphOf(scope);
    IsAnswered("cells", selector, scope, [&] { FindFirst(selector, scope, cell); });
  }
  if (const SelectorKind* kind = KindOf(selector)) word = *kind->words[cell ? DimensionOf(cell) : 2];
}

int QORMfBRepResolve::GetCellDimension(QORBrpObject* node) { return CellOf(node)->GetDimension(); }

QORMfNodeReportType QORMfBRepResolve::GetReportType(QORBrpObject* node) {
  MfAssert(node, "!!node");
  using namespace ReportType;
  // A covering that looks like a modification counts as one.
  constexpr QORMfNodeReportType types[] = {Modification, Generation, Covering, Modification};
  int type = QORReportGNAccess::GetNodeType(node);
  return type < 0 || type > 3 ? Other : types[type];
}

// --- Features that store labels ---

QORISpecObject_var QORMfBRepResolve::GetSpecLabel(QORReportSelect* selector, const QORIContainer_var& container) {
  MfAssert(selector, "Selector");
  if (!KindOf(selector)) MfRefuse("invalid selector type");
  return selector->CreateSpecObject(container);
}

static QORISpecObject_var Store(const Selector& selector, const QORIContainer_var& container) {
  return container ? selector->CreateSpecObject(container) : nullptr;
}

QORISpecObject_var QORMfBRepResolve::GetSpecLabel(const QORISpecObject_var& labelFeature) {
  Selector selector(GetSelector(labelFeature));
  return Store(selector, labelFeature->GetFeatContainer());
}

QORISpecObject_var QORMfBRepResolve::GetSpecLabel(QORNamingReference* reference, const QORINamingContext_var& context) {
  return Store(Selector(GetSelector(reference, context)), context);
}

int QORMfBRepResolve::IsImpactedBy(QORReportSelect* selector, const QORISpecObject_var& feature) {
  MfAssert(selector, "Selector");
  return selector->IsImpactedBy(QORMfGetDiezele(feature));
}

void QORMfBRepResolve::GetNecessaryFeatures(QORReportSelect* selector, const QORINamingContext_var& context,
                                            Features& features) {
  MfAssert(selector, "Selector");
  std::unique_ptr<QORRawCollint> numbers(selector->GetNecessarySpec());
  for (int number : *numbers) features.Append(QORMfFindSpecObject(number, context));
}
