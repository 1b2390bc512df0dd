// Selections from what callers hold: a feature and a keyword, another selection, a label, a stored reference, or the
// faces around an edge. The name is looked up in the result of the feature that it belongs to; what is found there is
// then followed to the result that was asked for.
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIBRepAccess.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/selection/QORMfBRepResolve.h"
#include "PartKernel/selection/brep_decoding.h"
#include "PartKernel/selection/brep_labels.h"
#include "PartKernel/selection/selector_answers.h"
#include "features/QORINamingContext.h"
#include "features/QORISpecObject.h"
#include "geometry/QORCell.h"
#include "naming/QORBrpGraph.h"

using Selector = std::unique_ptr<QORReportSelect>;
using Objects = QORMfBRepResolve::Objects;

// --- From one result to another ---

// A selection as it is in the result of another feature: itself when it is still there, else what became of it.
static void Follow(const QORIBRepAccess_var& access, const QORISpecObject_var& viewer, QORMfNodeReportType type,
                   Objects& accesses) {
  if (access->IsInScopeOf(viewer)) return accesses.Append(access);
  for (QORIBRepAccess* descendant : access->ListDescendantAccesses(viewer, type))
    accesses.Append(qor::Take(descendant));
}

void QORMfBRepResolve::ResolveBRep(QORReportSelect* selector, const QORISpecObject_var& feature, QORBrpScope* scope,
                                   Objects& accesses, QORMfNodeReportType type) {
  MfAssert(selector, "Selector");
  QORIGeometricalElement_var element = feature;
  QORBrpScope* own = element ? element->GetScope() : nullptr;
  MfAssert(own, "scopeEmpreinte");
  QORISpecObject_var viewer = QORMfFindFeature(scope);
  if (scope == own) return ResolveBRep(selector, scope, accesses);
  Objects found;
  ResolveBRep(selector, own, found);
  for (const QORIBRepAccess_var access : found) Follow(access, viewer, type, accesses);
}

// --- By a label made from features, keywords and other selections ---

static void ResolveLabel(const QORUnicodeString& label, const QORISpecObject_var& feature, QORBrpScope* scope,
                         Objects& accesses, QORMfNodeReportType type) {
  QORMfBRepResolve::ResolveBRep(Selector(QORMfBRepResolve::GetSelector(label)).get(), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                   QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabel(feature, keyword), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                   const QORISpecObject_var& element, QORBrpScope* scope, Objects& accesses,
                                   QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabel(feature, keyword, element), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORUnicodeString& keyword,
                                   const QORISpecObject_var& element1, const QORISpecObject_var& element2,
                                   QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabel(feature, keyword, element1, element2), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature1, const QORUnicodeString& keyword1,
                                   const QORISpecObject_var& element1, const QORISpecObject_var& feature2,
                                   const QORUnicodeString& keyword2, const QORISpecObject_var& element2,
                                   QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabel(feature1, keyword1, element1, feature2, keyword2, element2),
               QORMfBRepUtils::GetInitialFeatureOfFedge(feature1, feature2), scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const Features& features, const QORListValQORUnicodeString& keywords,
                                   const Features& elements, QORBrpScope* scope, Objects& accesses,
                                   QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabel(features, keywords, elements),
               QORMfBRepUtils::GetInitialFeatureOfFvertex(features), scope, accesses, type);
}

// Callers hand over whatever was picked, which may be no element of that kind.
template <class Element>
static QORUnicodeString LabelOf(const Element& element) {
  MfAssert(element, "!!brep");
  return element->GetExtendedLabel();
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORIMfBRep_var& brep, QORBrpScope* scope,
                                   Objects& accesses, QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabelContextual(feature, LabelOf(brep)), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORIBRepAccess_var& access,
                                   QORBrpScope* scope, Objects& accesses, QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabelContextual(feature, LabelOf(access)), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORIMfBRep_var& brep,
                                   QORUnicodeString& keyword, QORBrpScope* scope, Objects& accesses,
                                   QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabelContextual(feature, LabelOf(brep), keyword), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORIBRepAccess_var& access,
                                   QORUnicodeString& keyword, QORBrpScope* scope, Objects& accesses,
                                   QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabelContextual(feature, LabelOf(access), keyword), feature, scope, accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORIMfRsur_var& face1,
                                   const QORIMfRsur_var& face2, QORBrpScope* scope, Objects& accesses,
                                   QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabelContextualFaceFace(feature, LabelOf(face1), LabelOf(face2)), feature, scope,
               accesses, type);
}

void QORMfBRepResolve::ResolveBRep(const QORISpecObject_var& feature, const QORIRSur_var& face1,
                                   const QORIRSur_var& face2, QORBrpScope* scope, Objects& accesses,
                                   QORMfNodeReportType type) {
  ResolveLabel(QORMfCreateGNExtendedLabelContextualFaceFace(feature, LabelOf(face1), LabelOf(face2)), feature, scope,
               accesses, type);
}

// --- By a stored label or reference ---

// What is meant of the element that the selector finds: the element itself, or the axis, centre or plane that comes
// with its first face. Other letters mean nothing here.
static void ResolveExtension(const QORUnicodeString& extension, QORReportSelect* selector, QORBrpScope* scope,
                             Objects& accesses) {
  if (extension == MfLabelBRepExtension) return QORMfBRepResolve::ResolveBRep(selector, scope, accesses);

  const struct {
    const QORUnicodeString& extension;
    QORIBRepAccess_var (*create)(const QORIRSur_var& face);
  } subElements[] = {{MfLabelAxisExtension, QORMfBRepUtils::CreateAxisAccess},
                     {MfLabelExtremityExtension, QORMfBRepUtils::CreateExtremityAccess},
                     {MfLabelPlanarSubElementExtension, QORMfBRepUtils::CreatePlanarSubElementAccess}};

  for (auto& subElement : subElements) {
    if (!(extension == subElement.extension)) continue;
    Objects faces;
    QORMfBRepResolve::ResolveBRep(selector, scope, faces);
    if (QORIBRepAccess_var access = faces.Size() ? subElement.create(faces[1]) : nullptr) accesses.Append(access);
  }
}

void QORMfBRepResolve::ResolveMechanicalExtendedLabel(const QORUnicodeString& mechanicalLabel, QORBrpScope* scope,
                                                      Objects& accesses) {
  QORUnicodeString label, extension;
  if (QORMfDecodeMechanicalExtendedLabel(mechanicalLabel, label, extension)) return;  // of another kind
  ResolveExtension(extension, Selector(GetSelector(label)).get(), scope, accesses);
}

void QORMfBRepResolve::ResolveBRep(QORNamingReference* reference, const QORINamingContext_var& context,
                                   Objects& accesses) {
  QORNamingReference *element = nullptr, *owner = nullptr;
  QORUnicodeString kind, extension;
  int isSubElement = 0;
  if (!DecodeMfNamingReference(reference, element, kind, isSubElement, extension, owner) || !element || !owner) return;
  QORIGeometricalElement_var feature = FindFeature(owner, context);
  QORBrpScope* scope = feature ? feature->GetScope() : nullptr;
  if (!scope) return;
  Selector selector;
  QORError* error = qor::Guard([&] {
    selector.reset(GetSelector(element, context));
    ResolveExtension(isSubElement ? extension : MfLabelBRepExtension, selector.get(), scope, accesses);
  });
  if (error) FailResolution(error, selector.get(), scope);
}

void QORMfBRepResolve::ResolveBRep(QORNamingReference* reference, const QORINamingContext_var& context,
                                   QORBrpScope* scope, Objects& accesses) {
  QORNamingReference* element = nullptr;
  QORUnicodeString kind, extension;
  int isSubElement = 0;
  QORMfBRepBuildType buildType;  // these do not matter here
  QORMfBRepBuildError buildError;
  unsigned long superBRepType;
  QORMfBRepSupportType support;
  DecodeMfNamingReference(reference, element, kind, isSubElement, extension, buildType, buildError, superBRepType,
                          support);
  if (!element) return;
  Selector selector(GetSelector(element, context));
  ResolveExtension(isSubElement ? extension : MfLabelBRepExtension, selector.get(), scope, accesses);
}

// --- By the selections around it ---

namespace {
// Selections that were picked in one result, all faces or all edges.
struct Supports {
  explicit Supports(const Objects& selections) {
    for (const QORIBRepAccess_var selection : selections) Add(selection);
  }

  void Add(const QORIBRepAccess_var& selection) {
    MfAssert(selection, "!!brep");
    if (!selection->GetBrpObject()) MfRefuse("node not found for this brep");
    if (scope && selection->GetSelectingScope() != scope) MfRefuse("not the same selecting scope for breps Appuis");
    scope = selection->GetSelectingScope();
    QORCell_var cell = selection->GetSelectingCell();
    MfAssert(cell, "!!cell");
    if (cells.Size() && selection->GetCellDimension() != dimension) MfRefuse("not the same dimension for breps Appuis");
    dimension = selection->GetCellDimension();
    cells.Append(cell);
  }

  // What lies on the boundary of all of them.
  QORListValQORCell_var FindCommonCells() const {
    QORListPtrQORCell plain;
    for (const QORCell_var& cell : cells) plain.Append(cell);
    QORListValQORCell_var common;
    for (QORCell* found : QORMfTopoServices::GetCommonNeighbors(plain)) {
      QORCell_var shared = qor::Take(found);
      auto bounds = [&](const QORCell_var& cell) { return cell->boundary().Locate(shared) != 0; };
      if (std::all_of(cells.begin(), cells.end(), bounds)) common.Append(shared);
    }
    return common;
  }

  QORBrpScope* scope = nullptr;
  int dimension = -1;
  QORListValQORCell_var cells;
};
}  // namespace

void QORMfBRepResolve::ResolveBRep(Objects& selections, QORBrpScope* scope, int dimension, Objects& accesses) {
  Supports supports(selections);
  if (dimension >= supports.dimension) MfRefuse("invalid Entry dimension ");
  QORListValQORCell_var common = supports.FindCommonCells();
  if (!common.Size()) MfRefuse("Intersction Cell not found for breps Appuis");
  if (supports.dimension == dimension + 2)
    qor::Raise(new QORMfErrNotYetImplemented("impossible vertex creation wtih rsurs appuis"));
  for (const QORCell_var& cell : common) {
    QORIBRepAccess_var access = QORBRepDecode(cell, supports.scope, QORMfBRepDecodeAutomatic, QORMfBRepSelectExact);
    if (!access) continue;
    if (scope)
      Follow(access, QORMfFindFeature(scope), 0, accesses);
    else
      accesses.Append(access);
  }
}
