// Features made from selections: what is picked becomes the input of a feature
// and survives its updates.
#include "PartFacets/interfaces/QORIPrtContainer.h"
#include "PartKernel/brep/QORMfBRepServices.h"
#include "PartKernel/brep/QORMfBRepUtils.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfBRepFactory.h"
#include "PartKernel/selection/QORBRepAccessAdhesion.h"
#include "PartKernel/selection/QORFVertexImpl.h"
#include "PartKernel/selection/QORREdgeImpl.h"
#include "PartKernel/selection/QORWireFVertexImpl.h"

using Factory = QORIMfBRepFactory;
using namespace ElementType;

namespace {
template <class Feature>
using Creation = Feature (Factory::*)(const QORIBRepAccess_var&, unsigned long, const QORBaseUnknown_var&);

template <class Feature, Creation<Feature> create>
QORISpecObject_var By(Factory& factory, const QORIBRepAccess_var& selection, unsigned long flags,
                      const QORISpecObject_var& support) {
  return (factory.*create)(selection, flags, support);
}

constexpr auto fsur = By<QORIMfFsur_var, &Factory::CreateFsur>;
constexpr auto rsur = By<QORIMfRsur_var, &Factory::CreateRsur>;
constexpr auto fedge = By<QORIMfFedge_var, &Factory::CreateFedge>;
constexpr auto redge = By<QORIMfRedge_var, &Factory::CreateRedge>;
constexpr auto intersection = By<QORIMfRedge_var, &Factory::CreateIntersectionRedge>;
constexpr auto fvertex = By<QORIMfFvertex_var, &Factory::CreateFvertex>;
constexpr auto borderRedge = By<QORIMfBorderRedge_var, &Factory::CreateBorderRedge>;
constexpr auto borderFvertex = By<QORIMfBorderFvertex_var, &Factory::CreateBorderFvertex>;
constexpr auto wireRedge = By<QORIMfWireRedge_var, &Factory::CreateWireRedge>;
constexpr auto wireFvertex = By<QORIMfWireFvertex_var, &Factory::CreateWireFvertex>;
}  // namespace

// --- By family and kind of element; others become nothing ---

std::span<const BRepSelection::Featurization> QORBRepAccessAdhesion::Featurizations() {
  static constexpr Featurization ways[] = {
      {Plain, Face, fsur},
      {Plain, BorderEdge, borderRedge},
      {Plain, BorderVertex, borderFvertex},
      {Plain, WireEdge, wireRedge},
      {Relimited, Face, rsur},
      {Relimited, BorderEdge, borderRedge},
      {Relimited, BorderVertex, borderFvertex},
      {Relimited, WireEdge, wireRedge},
      {Border, BorderEdge, borderRedge},
      {Border, BorderVertex, borderFvertex},
      {Wire, WireEdge, wireRedge},
  };
  return ways;
}

std::span<const BRepSelection::Featurization> QORBRepAccessImpl::Featurizations() {
  static constexpr Featurization ways[] = {
      {Plain, Edge, fedge},
      {Plain, Vertex, fvertex},
      {Plain, WireVertex, wireFvertex},
      {Relimited, Edge, redge},
      {Relimited, Vertex, fvertex},
      {Relimited, WireVertex, wireFvertex},
      {Wire, WireVertex, wireFvertex},
      {Intersection, Edge, intersection},
  };
  return ways;
}

QORISpecObject_var QORBRepAccessAdhesion::GetFeatureOfFactory() {
  QORBrpScope* scope = GetCreatingScope();
  return scope ? QORMfFindFeature(scope) : nullptr;
}

QORISpecObject_var BRepSelection::Featurize(Family family, const QORISpecObject_var& support, unsigned long flags) {
  NeedValid();
  // What is a border here can be an inner edge of the body on which the new
  // feature will stand.
  int familyOfBody = family == Intersection ? Relimited : family;
  int elementType = QORMfBRepUtils::GetAccessElementType(Self(), familyOfBody, support, flags);
  if (elementType == NoElement) elementType = GetBRepElementType();

  QORISpecObject_var neighbour = GetFeatureOfFactory();
  QORIMfBRepFactory_var answer = neighbour ? neighbour->GetFeatContainer() : nullptr;
  QORIMfBRepFactory* factory = answer;
  if (!factory) return nullptr;
  for (const Featurization& way : Featurizations())
    if (way.family == family && way.type == elementType) return way.create(*factory, Self(), flags, support);
  return nullptr;
}

// --- Asked of one kind of element ---

static QORIMfBRepFactory_var FactoryIn(const QORIPrtContainer_var& container,
                                       const char* condition = "PrtCont != NULL_var") {
  MfAssert(container, condition);
  QORIMfBRepFactory_var factory = container;
  MfAssert(factory, "!!factory");
  return factory;
}

// Without a support the feature stands on the one where the element was picked.
QORIMfFsur_var QORBRepAccessAdhesion::CreateFsurFeature(const QORIPrtContainer_var& container, unsigned long flags) {
  QORIMfBRepFactory_var factory = FactoryIn(container);
  QORIRSur_var face = GetImpl();
  return face ? factory->CreateFsur(face, flags) : nullptr;
}

QORIMfBRepFeature_var QORBRepAccessAdhesion::CreateRsurFeature(const QORIPrtContainer_var& container,
                                                               const QORISpecObject_var& support, unsigned long flags) {
  QORIMfBRepFactory_var factory = FactoryIn(container);
  QORIRSur_var face = GetImpl();
  return face ? factory->CreateRsur(face, support ? support : GetSelectingFeature(), flags) : nullptr;
}

QORIMfBorderRedge_var QORBRepAccessAdhesion::CreateBorderRedgeFeature(const QORIPrtContainer_var& container,
                                                                      const QORISpecObject_var& support) {
  QORIMfBRepFactory_var factory = FactoryIn(container);
  QORIBorderREdge_var edge = GetImpl();
  return edge ? factory->CreateBorderRedge(edge, support ? support : GetSelectingFeature()) : nullptr;
}

QORIMfWireRedge_var QORBRepAccessAdhesion::CreateWireRedgeFeature(const QORIPrtContainer_var& container,
                                                                  const QORISpecObject_var& support) {
  QORIMfBRepFactory_var factory = FactoryIn(container);
  QORIWireREdge_var edge = GetImpl();
  return edge ? factory->CreateWireRedge(edge, support ? support : GetSelectingFeature()) : nullptr;
}

QORIMfBorderFvertex_var QORBRepAccessAdhesion::CreateBorderFvertexFeature(const QORIPrtContainer_var& container) {
  QORIMfBRepFactory_var factory = FactoryIn(container);
  QORIBorderFVertex_var vertex = GetImpl();
  return vertex ? factory->CreateBorderFvertex(vertex) : nullptr;
}

QORIMfFedge_var QORREdgeImpl::FeaturizeFedge(const QORIPrtContainer_var& container, unsigned long flags) {
  return FactoryIn(container, "prtCont")->CreateFedge(Self(), flags);
}

QORIMfBRepFeature_var QORREdgeImpl::FeaturizeRedge(const QORIPrtContainer_var& container,
                                                   const QORISpecObject_var& support, unsigned long flags) {
  QORIMfBRepFactory_var factory = FactoryIn(container, "prtCont");
  return factory->CreateRedge(Self(), support ? support : GetSelectingFeature(), flags);
}

QORIMfFvertex_var QORFVertexImpl::FeaturizeIn(const QORIPrtContainer_var& container, unsigned long flags) {
  return FactoryIn(container)->CreateFvertex(Self(), flags);
}

QORIMfWireFvertex_var QORWireFVertexImpl::FeaturizeWireFvertex(const QORIPrtContainer_var& container) {
  return FactoryIn(container)->CreateWireFvertex(Self());
}
