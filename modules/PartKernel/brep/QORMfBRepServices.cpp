#include "PartKernel/brep/QORMfBRepServices.h"

#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/brep/QORMfBrpContainerAdhesion.h"
#include "PartKernel/brep/QORMfDelegServices.h"
#include "PartKernel/brep/QORMfTopoServices.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/features/QORMfMechanicalFeature.h"
#include "PartKernel/interfaces/QORIFeaturize.h"
#include "PartKernel/interfaces/QORIGeometricalElement.h"
#include "PartKernel/interfaces/QORIMechanicalFeature.h"
#include "PartKernel/interfaces/QORIMfBRep.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIRSur.h"
#include "PartKernel/interfaces/QORIShapeInOutPlugs.h"
#include "PartKernel/selection/brep_decoding.h"
#include "features/QORISpecAttrAccess.h"
#include "features/QORISpecAttribute.h"
#include "features/QORISpecObject.h"
#include "features/clipboard/cut_and_paste.h"
#include "features/journal/Journal.h"
#include "geometry/QOREdge.h"
#include "geometry/QORFace.h"
#include "naming/QORBrpAnalyseImpact.h"
#include "naming/QORBrpGraph.h"
#include "naming/identifiers.h"
#include "naming/label_feature.h"
#include "naming/resolve.h"

// --- Features and their numbers ---

int QORMfGetDiezele(const QORISpecObject_var& feature) { return qor::naming::NumberOf(feature); }

QORISpecObject_var QORMfFindSpecObject(int number, const QORINamingContext_var& context) {
  if (!number) qor::Raise(new QORMfErrInternalError("cannot find Spec Object : diezele =  NULL"));
  return qor::naming::FindFeature(number, context);
}

QORISpecObject_var QORMfFindFeature(const QORBrpScope* scope) {
  auto need = [](auto found, const char* text) {
    if (!found) qor::Raise(new QORMfErrInternalError(text));
    return found;
  };
  MfAssert(scope, "scope!=NULL");
  int number = need(scope->GetAssociatedFeature(), "associated feature not found for this scope");
  QORBrpGraph* graph = need(scope->GetGraph(), "graph not found ");
  auto* container = need(QORMfBrpContainerAdhesion::FindContainerOfGraph(graph), "container not found");
  QORINamingContext_var context = container->GetFeatureNamingContext();
  return context ? QORMfFindSpecObject(number, context) : nullptr;
}

QORBrpGraph* QORMfFindBrpGraph(const QORIContainer_var& brepContainer) {
  MfAssert(brepContainer, "BrepContainer != NULL_var");
  QORIMfBrepContainer_var container = brepContainer;
  return container ? container->GetBrpGraph() : nullptr;
}

QORBrpGraph* QORMfGraphOfPart(const QORIContainer_var& features) {
  QORIPrtContainer_var part = features;
  QORIContainer_var brepContainer = part ? part->GetBRepContainer() : nullptr;
  return brepContainer ? QORMfFindBrpGraph(brepContainer) : nullptr;
}

int QORMfGetTag(const QORBaseUnknown_var& object) {
  QORGeometry_var geometry = object;
  return geometry ? geometry->tag() : 0;
}

QORListValQORBaseUnknown_var QORMfGetGNCells(const QORBody_var& body) {
  QORListValQORBaseUnknown_var cells;
  QORRawCollint types, counts;
  QORMfTopoServices::GetBodyGNCells(body, cells, types, counts);
  return cells;
}

// --- Elements that answer as their geometry ---

static QORListValQORBaseUnknown_var ResultsOf(const QORIGeometricalElement_var& element) {
  QORListValQORBaseUnknown_var results;
  QORBrpScope* scope = element ? element->GetScope() : nullptr;
  for (int i = 1; scope && i <= scope->GetNbAssociatedObjects(); ++i) results.Append(scope->GetAssociatedObject(i));
  return results;
}

static QORBaseUnknown_var GeometryOf(const QORBaseUnknown_var& result, int dimension) {
  QORBody_var body = result;
  return body ? QORBaseUnknown_var(QORMfTopoServices::GetBodyGeometry(body, 1, dimension)) : result;
}

int QORMfRestoreDelegatedInterfaces(QORBaseUnknown* element) {
  for (const QORBaseUnknown_var& result : ResultsOf(element))
    QORMfDelegServices::RestoreDelegatedInterfaces(element, result);
  return 0;
}

int QORMfRestoreDelegatedInterfacesHSX(QORBaseUnknown* element, int dimension) {
  for (const QORBaseUnknown_var& result : ResultsOf(element))
    QORMfDelegServices::RestoreDelegatedInterfaces(element, GeometryOf(result, dimension));
  return 0;
}

int QORMfGetDelegatedGeometryHSX(const QORIGeometricalElement_var& element, QORListValQORBaseUnknown_var& geometries,
                                 int dimension) {
  MfAssert(element, "!!feature");
  for (const QORBaseUnknown_var& result : ResultsOf(element)) geometries.Append(GeometryOf(result, dimension));
  return 1;
}

// --- Impact ---

static QORBaseUnknown_var InitialBRepOf(const QORBaseUnknown_var& feature) {
  QORIMfSuperBRepFeature_var several = feature;
  return several ? QORBaseUnknown_var(several->GetInitialBRep()) : QORBaseUnknown_var();
}

// People see the outermost B-Rep feature: of an aggregated one the father, of a selection of several its first.
static QORBaseUnknown_var ImpactedBRep(const QORISpecObject_var& owner) {
  if (!QORIMfBRep_var(owner)) return InitialBRepOf(owner);
  QORISpecObject_var father = owner->GetFather();
  return QORIMfBRep_var(father) ? father : owner;
}

static void AddOnce(QORListPtrQORBaseUnknown& impacted, const QORBaseUnknown_var& feature) {
  for (QORBaseUnknown* known : impacted)
    if (known->IsEqual(feature)) return;
  feature->AddRef();
  impacted.Append(feature);
}

void QORMfAddImpactBRep(QORListPtrQORBaseUnknown& impacted, const QORListValQORISpecAttribute_var* attributes) {
  MfAssert(attributes, "Attributes");
  for (const QORISpecAttribute_var& attribute : *attributes)
    if (QORBaseUnknown_var brep = ImpactedBRep(attribute->GetOwner())) AddOnce(impacted, brep);
}

void QORMfBRepLabelAnalyseImpact(QORISpecAttrAccess* feature, QORListPtrQORBaseUnknown& impacted) {
  MfAssert(feature, "spec");
  QORListPtrQORISpecObject labelled;
  QORBrpAnalyseImpact(feature, labelled);
  for (QORISpecObject* labelledOwner : labelled) {
    QORISpecObject_var owner = qor::Take(labelledOwner);
    QORBaseUnknown_var initial = InitialBRepOf(owner);
    AddOnce(impacted, initial ? initial : owner);
  }
}

int QORMfBRepAnalyseImpact(QORISpecAttrAccess* feature, QORListPtrQORBaseUnknown& impacted) {
  QORMfBRepLabelAnalyseImpact(feature, impacted);
  auto addUsersOf = [&](const auto& target) {
    QORListValQORISpecAttribute_var users = qor::LinksTo(target, QORIMechanicalFeature::ClassName());
    QORMfAddImpactBRep(impacted, &users);
  };
  addUsersOf(QORISpecObject_var(feature));
  if (QORIShapeInOutPlugs_var plugs = feature) {
    QORListValQORISpecAttribute_var inputs, outputs;
    plugs->GetPlugsINOUT(inputs, outputs);
    for (const QORISpecAttribute_var& plug : inputs) addUsersOf(plug);
    for (const QORISpecAttribute_var& plug : outputs) addUsersOf(plug);
  }

  const bool clipboard = qor::IsInClipboard(feature);
  for (int i = impacted.Size(); i >= 1; --i) {
    if (qor::IsInClipboard(impacted[i]) == clipboard) continue;
    impacted[i]->Release();
    impacted.RemovePosition(i);
  }
  return impacted.Size();
}

// --- Features of cells ---

static QORIFeaturize_var Select(const QORCell_var& cell, const QORBody_var& body,
                                const QORIPrtContainer_var& partContainer) {
  MfAssert(cell, "Cell != NULL_var");
  MfAssert(body, "Body != NULL_var");
  MfAssert(partContainer, "PrtCont != NULL_var");
  QORIContainer_var brepContainer = partContainer->GetBRepContainer();
  MfAssert(brepContainer, "BrepContainer != NULL_var");
  return QORBRepDecode(brepContainer, cell, body);
}

QORISpecObject_var QORMfFeaturizeF(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer, const QORIContainer_var& container) {
  QORIFeaturize_var selection = Select(cell, body, partContainer);
  return selection ? selection->FeaturizeF(QORIContainer_var(partContainer), container) : nullptr;
}

QORISpecObject_var QORMfFeaturizeF(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer) {
  return QORMfFeaturizeF(cell, body, partContainer, nullptr);
}

QORISpecObject_var QORMfFeaturizeR(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer, const QORIContainer_var& selecting) {
  QORIFeaturize_var selection = Select(cell, body, partContainer);
  QORIGeometricalElement_var element = selecting;
  return selection ? selection->FeaturizeR(QORIContainer_var(partContainer), element, QORIContainer_var()) : nullptr;
}

QORISpecObject_var QORMfFeaturizeR(const QORCell_var& cell, const QORBody_var& body,
                                   const QORIPrtContainer_var& partContainer) {
  return QORMfFeaturizeR(cell, body, partContainer, nullptr);
}

void QORMfRename(const QORIMfBRep_var& selection, const qor::naming::Label* name) {
  features::Journal::OfUpdate byItself;
  const QORISpecObject_var feature = selection;
  selection->SetLabel(qor::naming::CreateLabelFeature(name, feature->GetFeatContainer()));
}

using OtherName = const qor::naming::Label*(const qor::naming::ScopeIndex&, const qor::naming::Label*);

static void TakeOtherName(const QORIMfBRep_var& edge, OtherName* find) {
  const QORIGeometricalElement_var solid = edge ? edge->GetSupport() : nullptr;
  const qor::naming::Label* label = edge ? qor::naming::ReadLabelFeature(edge->GetLabel()) : nullptr;
  if (!label || !solid || !solid->GetScope()) return;
  const qor::naming::Label* other = find(solid->GetScope()->Index(), label);
  if (other != label) QORMfRename(edge, other);
}

void QORMfTakeUndivided(const QORIMfBRep_var& edge) { TakeOtherName(edge, qor::naming::Undivided); }

void QORMfTakeRoundEnd(const QORIMfBRep_var& edge) { TakeOtherName(edge, qor::naming::AtRoundEnd); }

static QORBody_var FindBody(const QORFace_var& face, const QORIPrtContainer_var& partContainer) {
  MfAssert(partContainer, "PrtCont != NULL_var");
  QORIRSur_var selection = QORMfBRepUtils::DecodeRSurFromCell(face, partContainer->GetBRepContainer());
  return selection ? selection->GetBody() : nullptr;
}

QORIMfFsur_var QORMfFeaturizeFsur(const QORFace_var& face, const QORIPrtContainer_var& partContainer,
                                  const QORIContainer_var& container) {
  return QORMfFeaturizeF(face, FindBody(face, partContainer), partContainer, container);
}

QORIMfFsur_var QORMfFeaturizeFsur(const QORFace_var& face, const QORIPrtContainer_var& partContainer) {
  return QORMfFeaturizeFsur(face, partContainer, nullptr);
}

QORIMfFedge_var QORMfFeaturizeFedge(const QORFace_var& face1, const QORFace_var& face2,
                                    const QORIPrtContainer_var& partContainer, const QORIContainer_var& container) {
  QOREdge_var edge = QORMfTopoServices::GetCommonEdge(face1, face2, partContainer);
  return edge ? QORMfFeaturizeF(edge, FindBody(face1, partContainer), partContainer, container) : nullptr;
}

// --- Former ways to scopes and reports ---

void QORMfDeleteScope(QORIContainer*, QORBaseUnknown* feature) {
  QORIGeometricalElement_var element = feature;
  if (!element) MfRefuse(" the feature is not QORIGeometricalElement-interfaced");
  element->DeleteScope();
}

void QORMfDeleteScope(QORIContainer* container, QORMfMechanicalFeature* feature) {
  QORMfDeleteScope(container, qor::Unknown(feature));
}

void QORMfCreateScope(QORIContainer*, QORBaseUnknown*, int, QORBody*) {
  MfRefuse("use CreateScope() (interface QORIGeometricalElement) ");
}

void QORMfCreateScope(QORIContainer*, QORMfMechanicalFeature*, int, QORBody*) {
  MfRefuse("use CreateScope() (interface QORIGeometricalElement) ");
}

static constexpr const char* useCreateProcReport = "use CreateProcReport (interface QORIMfProcReport)";

void QORMfOpenReport() { MfRefuse(useCreateProcReport); }

QORProcReport* QORMfGetProcReport() { MfRefuse(useCreateProcReport); }

void QORMfCreateReport(QORIContainer*, QORBody*, int) { MfRefuse(useCreateProcReport); }

void QORMfStoreReport(QORBaseUnknown*, QORBody*) { MfRefuse("use StoreProcReport (interface QORIMfProcReport)"); }

void QORMfCloseReport() {}

int QORMfNewFillBRep() { return 1; }
