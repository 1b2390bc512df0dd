#include "PartKernel/brep/QORMfBRepFactory.h"

#include "PartKernel/brep/brep_kinds.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORICharacteristicAxis.h"
#include "PartKernel/interfaces/QORICharacteristicExtremity.h"
#include "PartKernel/interfaces/QORICharacteristicPlanarSubElement.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "PartKernel/interfaces/QORIMfAxis.h"
#include "PartKernel/interfaces/QORIMfBRepFeature.h"
#include "PartKernel/interfaces/QORIMfBRepSubElem.h"
#include "PartKernel/interfaces/QORIMfBorderFvertex.h"
#include "PartKernel/interfaces/QORIMfBorderRedge.h"
#include "PartKernel/interfaces/QORIMfBoundingPlane.h"
#include "PartKernel/interfaces/QORIMfExtremity.h"
#include "PartKernel/interfaces/QORIMfFedge.h"
#include "PartKernel/interfaces/QORIMfFsur.h"
#include "PartKernel/interfaces/QORIMfFvertex.h"
#include "PartKernel/interfaces/QORIMfPlanarSubElement.h"
#include "PartKernel/interfaces/QORIMfPointOnEdge.h"
#include "PartKernel/interfaces/QORIMfPropagFactManager.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/interfaces/QORIMfRedge.h"
#include "PartKernel/interfaces/QORIMfRsur.h"
#include "PartKernel/interfaces/QORIMfSuperBRepFeature.h"
#include "PartKernel/interfaces/QORIMfWireFvertex.h"
#include "PartKernel/interfaces/QORIMfWireRedge.h"
#include "PartKernel/interfaces/QORIREdge.h"
#include "PartKernel/interfaces/QORIShapeFeatureBody.h"
#include "features/QORIDescendants.h"
#include "features/startups.h"

QOR_REGISTER(QORMfBRepFactory, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfBRepFactory, QORIMfBRepFactory)

using Utils = QORMfBRepUtils;
const QORMfBRepFactory::Kind QORMfBRepFactory::fsur{"FeatureFSUR", BRepType::Functional, Utils::GetFunctionalSupport},
    QORMfBRepFactory::rsur{"FeatureRSUR", BRepType::Relimited, Utils::GetRelimitedSupport},
    QORMfBRepFactory::fedge{"FeatureFEDGE", BRepType::Functional, Utils::GetFunctionalSupport},
    QORMfBRepFactory::redge{"FeatureREDGE", BRepType::Relimited, Utils::GetRelimitedSupport},
    QORMfBRepFactory::fvertex{"FeatureFVERTEX", BRepType::Functional, Utils::GetFunctionalSupport},
    QORMfBRepFactory::borderRedge{"FeatureBORDERREDGE", BRepType::Border, Utils::GetRelimitedSupport},
    QORMfBRepFactory::wireRedge{"FeatureWIREREDGE", BRepType::Wire, Utils::GetRelimitedSupport},
    QORMfBRepFactory::borderFvertex{"FeatureBORDERFVERTEX", BRepType::Border, Utils::GetFunctionalSupport},
    QORMfBRepFactory::wireFvertex{"FeatureWIREFVERTEX", BRepType::Wire, Utils::GetFunctionalSupport};

BRepModes BRepModes::FromFlags(unsigned long flags) {
  constexpr struct {
    unsigned long flag;
    QORMfBRepSupportType mode;
  } supports[] = {{MfSelectingFeatureSupport, SupportMode::SelectingFeature},
                  {MfLastFeatureSupport, SupportMode::LastFeature},
                  {MfInitialFeatureSupport, SupportMode::InitialFeature},
                  {MfNoFeatureSupport, SupportMode::NoFeature}};

  auto* support = std::ranges::find_if(supports, [&](auto& support) { return flags & support.flag; });
  return {.bodyMode = flags & MfPermanentBody ? BodyMode::Permanent : BodyMode::Temporary,
          .withoutBuildError = (flags & MfWithoutBuildError) || !(flags & MfWithBuildError),
          .supportMode = support == std::end(supports) ? SupportMode::ByKind : support->mode};
}

// --- What all creations share ---

using MakeStartUp = QORISpecObject_var (QORIMechanicalStartUpsFactory::*)(QORIContainer_var);

static QORISpecObject_var FindStartUp(const QORUnicodeString& type, const QORIContainer_var& container) {
  return FindStartUp(QORISpecObject::ClassName(), type, type, container);
}

// Older documents lack those of later kinds.
static QORISpecObject_var FindStartUp(const QORUnicodeString& type, const QORIContainer_var& container,
                                      MakeStartUp make) {
  QORISpecObject_var startUp = FindStartUp(type, container);
  QORIMechanicalStartUpsFactory_var factory = startUp ? nullptr : container;
  return factory ? (factory.operator->()->*make)(container) : startUp;
}

static QORISpecObject_var InstantiateIn(const QORIContainer_var& container, const QORISpecObject_var& startUp) {
  return qor::Take(startUp->Instanciate("", container, 0));
}

QORIContainer_var QORMfBRepFactory::GetContainer() const { return GetImpl(); }

QORISpecObject_var QORMfBRepFactory::Instantiate(Text type) {
  QORISpecObject_var startUp = FindStartUp(type, GetContainer());
  MfAssert(startUp, "!!StartUp");
  return InstantiateIn(GetContainer(), startUp);
}

static void NeedValid(const QORIBRepAccess_var& selection, const char* text) {
  if (!selection->CheckValidity()) qor::Raise(new QORMfErrInvalidBRepObject(text));
}

// Whether there is one at all: handles of a selection that is not valid look empty, too.
static bool IsGiven(const QORIBRepAccess_var& selection) { return selection.Get(); }

QORIMfBRep_var QORMfBRepFactory::CreateFromSelection(const Kind& kind, Selection selection, const BRepModes& modes,
                                                     Support support) {
  MfAssert(IsGiven(selection), "!!brep");
  NeedValid(selection, "selected brep is invalid");
  QORIMfBRep_var brep = Instantiate(kind.lateType);
  MfAssert(brep, "!!MfBRep");
  brep->Init(QORBaseUnknown_var(selection), support, kind.type, modes.bodyMode, modes.withoutBuildError,
             modes.supportMode);
  return brep;
}

QORIMfBRep_var QORMfBRepFactory::CreateFromLabel(const Kind& kind, Text label, const BRepModes& modes,
                                                 Support support) {
  QORIMfBRep_var brep = Instantiate(kind.lateType);
  MfAssert(brep, "!!MfBRep");
  QORIShapeFeatureBody_var shape = kind.type == BRepType::Relimited ? support : nullptr;
  if (shape) shape->GetResultOUT();  // makes the result when there is none yet
  brep->Init(label, support, kind.type, modes.bodyMode, modes.withoutBuildError, modes.supportMode);
  return brep;
}

// --- Faces, edges and vertices ---

QORIMfBRep_var QORMfBRepFactory::Create(const Kind& kind, Selection selection, Flags flags, Support support) {
  return CreateFromSelection(kind, selection, BRepModes::FromFlags(flags), kind.findSupport(selection, support, flags));
}

QORIMfFsur_var QORMfBRepFactory::CreateFsur(Selection selection, Flags flags, Support support) {
  return Create(fsur, selection, flags, support);
}

QORIMfRsur_var QORMfBRepFactory::CreateRsur(Selection selection, Flags flags, Support support) {
  return Create(rsur, selection, flags, support);
}

QORIMfFedge_var QORMfBRepFactory::CreateFedge(Selection selection, Flags flags, Support support) {
  return Create(fedge, selection, flags, support);
}

QORIMfRedge_var QORMfBRepFactory::CreateRedge(Selection selection, Flags flags, Support support) {
  return Create(redge, selection, flags, support);
}

QORIMfFvertex_var QORMfBRepFactory::CreateFvertex(Selection selection, Flags flags, Support support) {
  return Create(fvertex, selection, flags, support);
}

QORIMfBorderRedge_var QORMfBRepFactory::CreateBorderRedge(Selection selection, Flags flags, Support support) {
  return Create(borderRedge, selection, flags, support);
}

QORIMfWireRedge_var QORMfBRepFactory::CreateWireRedge(Selection selection, Flags flags, Support support) {
  return Create(wireRedge, selection, flags, support);
}

QORIMfBorderFvertex_var QORMfBRepFactory::CreateBorderFvertex(Selection selection, Flags flags, Support support) {
  return Create(borderFvertex, selection, flags, support);
}

QORIMfWireFvertex_var QORMfBRepFactory::CreateWireFvertex(Selection selection, Flags flags, Support support) {
  return Create(wireFvertex, selection, flags, support);
}

// The edge stays where the shapes of its two faces intersect, whatever faces that is between.
QORIMfRedge_var QORMfBRepFactory::CreateIntersectionRedge(Selection selection, Flags flags, Support support) {
  QORIREdge_var edge = selection;
  if (!edge || !edge->HasTwoFeatures()) return nullptr;
  QORIMfRedge_var feature = CreateRedge(selection, flags, support);
  feature->SetIntersectionEdge(edge);
  return feature;
}

QORIMfFsur_var QORMfBRepFactory::CreateFsur(Selection selection, Flags) { return CreateFsur(selection, 0, nullptr); }

QORIMfFedge_var QORMfBRepFactory::CreateFedge(Selection selection, Flags) { return CreateFedge(selection, 0, nullptr); }

QORIMfFvertex_var QORMfBRepFactory::CreateFvertex(Selection selection, Flags) {
  return CreateFvertex(selection, 0, nullptr);
}

QORIMfBorderFvertex_var QORMfBRepFactory::CreateBorderFvertex(Selection selection) {
  return CreateBorderFvertex(selection, 0, nullptr);
}

QORIMfWireFvertex_var QORMfBRepFactory::CreateWireFvertex(Selection selection) {
  return CreateWireFvertex(selection, 0, nullptr);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRsur(Selection selection, Support support, Flags) {
  return CreateRsur(selection, 0, support);
}

QORIMfBRepFeature_var QORMfBRepFactory::CreateRedge(Selection selection, Support support, Flags) {
  return CreateRedge(selection, 0, support);
}

QORIMfBorderRedge_var QORMfBRepFactory::CreateBorderRedge(Selection selection, Support support) {
  return CreateBorderRedge(selection, 0, support);
}

QORIMfWireRedge_var QORMfBRepFactory::CreateWireRedge(Selection selection, Support support) {
  return CreateWireRedge(selection, 0, support);
}

QORIMfRedge_var QORMfBRepFactory::CreateIntersectionRedge(Selection selection, Support support) {
  return CreateIntersectionRedge(selection, 0, support);
}

// --- What comes with a face ---

static void PutOn(const QORISpecObject_var& subElement, const QORISpecObject_var& face) {
  QORIMfBRepSubElem_var carried = subElement;
  MfAssert(carried, "!!SubElem");
  carried->SetSubElementSupport(face);
}

static QORIMfBRep_var AsBRep(const QORISpecObject_var& subElement) {
  QORIMfBRep_var brep = subElement;
  MfAssert(brep, "!!MfBRepSubElem");
  return brep;
}

template <class Characteristic>
QORIMfBRep_var QORMfBRepFactory::CreateSubElement(Text type, const Kind& ofFace, Selection selection, Flags flags,
                                                  Support support) {
  MfAssert(IsGiven(selection), "!!brepSubElem");
  NeedValid(selection, "selected brep is invalid");  // one that is not has no face any more
  qor::Var<Characteristic> carried = selection;
  QORIRSur_var face = carried ? carried->GetSupportRSur() : nullptr;
  QORBaseUnknown_var ownSupport = ofFace.findSupport(selection, support, flags);
  MfAssert(IsGiven(face), "!!brepSupport");
  QORISpecObject_var feature = Instantiate(type);
  MfAssert(feature, "!!MfSpec");
  PutOn(feature, CreateFromSelection(ofFace, face, BRepModes::FromFlags(flags), ownSupport));
  return AsBRep(feature);
}

QORIMfBRep_var QORMfBRepFactory::CreateSubElementFromLabel(Text type, const Kind& ofFace, Text label,
                                                           const BRepModes& modes, Support support) {
  QORISpecObject_var feature = Instantiate(type);
  PutOn(feature, CreateFromLabel(ofFace, label, modes, support));
  return AsBRep(feature);
}

QORIMfAxis_var QORMfBRepFactory::CreateAxisOnFsur(Selection selection, Flags flags, Support support) {
  return CreateSubElement<QORICharacteristicAxis>("FeatureAXIS", fsur, selection, flags, support);
}

QORIMfAxis_var QORMfBRepFactory::CreateAxisOnRsur(Selection selection, Flags flags, Support support) {
  return CreateSubElement<QORICharacteristicAxis>("FeatureAXIS", rsur, selection, flags, support);
}

QORIMfExtremity_var QORMfBRepFactory::CreateExtremityOnFsur(Selection selection, Flags flags, Support support) {
  return CreateSubElement<QORICharacteristicExtremity>("FeatureEXTREMITY", fsur, selection, flags, support);
}

QORIMfExtremity_var QORMfBRepFactory::CreateExtremityOnRsur(Selection selection, Flags flags, Support support) {
  return CreateSubElement<QORICharacteristicExtremity>("FeatureEXTREMITY", rsur, selection, flags, support);
}

template <class CreateFace>
QORIMfPlanarSubElement_var QORMfBRepFactory::CreatePlanarSubElement(Selection selection, CreateFace&& createFace) {
  QORICharacteristicPlanarSubElement_var carried = selection;
  if (!carried) qor::Raise(new QORMfErrInvalidBRepObject("PlanarSubElement"));
  QORISpecObject_var startUp = FindStartUp("FeaturePLANARSUBELEMENT", GetContainer(),
                                           &QORIMechanicalStartUpsFactory::CreateStartUpFeaturePLANARSUBELEMENT);
  MfAssert(startUp, "!!PlanarSubElementStartUp");
  QORISpecObject_var feature = InstantiateIn(GetContainer(), startUp);
  PutOn(feature, createFace(carried->GetSupportRSur()));
  QORIMfPlanarSubElement_var plane = feature;
  MfAssert(plane, "!!MfPlanarSubElement");
  return plane;
}

QORIMfPlanarSubElement_var QORMfBRepFactory::CreatePlanarSubElementOnFsur(Selection selection, Flags flags,
                                                                          Support support) {
  return CreatePlanarSubElement(selection, [&](const QORIRSur_var& face) { return CreateFsur(face, flags, support); });
}

QORIMfPlanarSubElement_var QORMfBRepFactory::CreatePlanarSubElementOnRsur(Selection selection, Flags flags,
                                                                          Support support) {
  return CreatePlanarSubElement(selection, [&](const QORIRSur_var& face) { return CreateRsur(face, flags, support); });
}

QORIMfAxis_var QORMfBRepFactory::CreateAxisOnFsur(Selection selection, Flags) {
  return CreateAxisOnFsur(selection, 0, nullptr);
}

QORIMfAxis_var QORMfBRepFactory::CreateAxisOnRsur(Selection selection, Flags) {
  return CreateAxisOnRsur(selection, 0, nullptr);
}

QORIMfExtremity_var QORMfBRepFactory::CreateExtremityOnFsur(Selection selection, Flags) {
  return CreateExtremityOnFsur(selection, 0, nullptr);
}

QORIMfExtremity_var QORMfBRepFactory::CreateExtremityOnRsur(Selection selection, Flags) {
  return CreateExtremityOnRsur(selection, 0, nullptr);
}

QORIMfPlanarSubElement_var QORMfBRepFactory::CreatePlanarSubElementOnFsur(Selection selection, Flags) {
  return CreatePlanarSubElementOnFsur(selection, 0, nullptr);
}

QORIMfPlanarSubElement_var QORMfBRepFactory::CreatePlanarSubElementOnRsur(Selection selection, Flags) {
  return CreatePlanarSubElementOnRsur(selection, 0, nullptr);
}

// --- Points on edges, bounding planes ---

static QORISpecObject_var InstantiateOrRefuse(const QORUnicodeString& type, const QORIContainer_var& container) {
  QORISpecObject_var startUp = FindStartUp(type, container);
  if (!startUp) qor::Raise(new QORMfErrInternalError("Startup not found"));
  QORISpecObject_var feature = InstantiateIn(container, startUp);
  if (!feature) qor::Raise(new QORMfErrInternalError("Instanciate failed"));
  return feature;
}

QORIMfPointOnEdge_var QORMfBRepFactory::CreatePointOnEdge(Feature edge, double ratio, Container container) {
  QORIMfPointOnEdge_var point = InstantiateOrRefuse("FeaturePOINTONEDGE", container ? container : GetContainer());
  MfAssert(point, "!!MfPointOnEdge");
  point->Init(edge, ratio);
  return point;
}

// The ratio can be asked for only once there is a feature on the edge.
QORIMfPointOnEdge_var QORMfBRepFactory::CreatePointOnEdge(Feature edge, const QORMathPoint& place,
                                                          Container container) {
  QORIMfPointOnEdge_var point = CreatePointOnEdge(edge, 0.5, container);
  if (!point) qor::Raise(new QORMfErrInternalError("PointOnEdge creation failed"));
  point->SetRatio(point->ComputeRatio(place));
  return point;
}

QORIMfBoundingPlane_var QORMfBRepFactory::CreateBoundingPlane(Feature feature, Text side, Container container) {
  QORIMfBoundingPlane_var plane = InstantiateOrRefuse("FeatureBoundingPlane", container ? container : GetContainer());
  MfAssert(plane, "!!MfBoundingPlane");
  plane->Init(feature, side);
  return plane;
}

// --- Selections of several cells ---

// It belongs to the B-Rep feature that it extends.
QORIMfSuperBRepFeature_var QORMfBRepFactory::AddSuperBRepFeature(BRep brep) {
  QORISpecObject_var startUp =
      FindStartUp("FeatureSuperBRep", GetContainer(), &QORIMechanicalStartUpsFactory::CreateStartUpFeatureSuperBRep);
  MfAssert(startUp, "SuperBRepStartUp != NULL_var");
  QORIMfSuperBRepFeature_var several = InstantiateIn(GetContainer(), startUp);
  MfAssert(several, "MfSuperBrepFeature != NULL_var");
  if (QORIDescendants_var descendants = brep) descendants->AppendChild(several);
  return several;
}

QORIMfSuperBRepFeature_var QORMfBRepFactory::CreateSuperBRepFeature(BRep brep, const QORIMfPropagation_var& propagation,
                                                                    unsigned long kind) {
  QORIMfSuperBRepFeature_var several = AddSuperBRepFeature(brep);
  several->Init(propagation, kind);
  return several;
}

QORIMfSuperBRepFeature_var QORMfBRepFactory::CreateSuperBRepFeature(BRep brep,
                                                                    const QORIMfPropagation_var& propagation) {
  QORIMfSuperBRepFeature_var several = AddSuperBRepFeature(brep);
  several->Init(propagation);
  return several;
}

QORIMfPropagation_var QORMfBRepFactory::CreatePropagation(Text type) {
  QORIMfPropagFactManager_var manager = GetImpl();
  MfAssert(manager, "!!PropagationFactoryManager");
  return manager->CreatePropagation(type);
}
