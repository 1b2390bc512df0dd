#include "PartKernel/propagation/QORMfPropagationFactory.h"

#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMechanicalStartUpsFactory.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/selection/reference_words.h"
#include "features/startups.h"

QOR_REGISTER(QORMfPropagationFactory, Implementation, "RidadudovaZavuzaz")
QOR_ANSWERS(QORMfPropagationFactory, QORIMfPropagationFactory)

namespace {
struct KindOfPropagation {
  const QORUnicodeString& type;
  const char* startUp;
  QORISpecObject_var (QORIMechanicalStartUpsFactory::*makeStartUp)(QORIContainer_var);
};

const KindOfPropagation kindsOfPropagation[] = {
    {strMfTangencyPropagation, "FeatureTangencyPropagation",
     &QORIMechanicalStartUpsFactory::CreateStartUpFeatureTangencyPropagation},
    {strMfAdjacentPropagation, "FeatureAdjacentPropagation",
     &QORIMechanicalStartUpsFactory::CreateStartUpFeatureAdjacentPropagation},
    {strMfNonePropagation, "FeaturePropagation", &QORIMechanicalStartUpsFactory::CreateStartUpFeaturePropagation}};

// Documents of earlier levels lack the start-up.
QORISpecObject_var NeedStartUp(const KindOfPropagation& kind, const QORIContainer_var& container) {
  QORISpecObject_var startUp = FindStartUp(QORISpecObject::ClassName(), kind.startUp, kind.startUp, container);
  if (startUp) return startUp;
  QORIMechanicalStartUpsFactory_var factory = container;
  MfAssert(factory, "!!factory");
  startUp = (factory.operator->()->*kind.makeStartUp)(container);
  MfAssert(startUp, "!!PropagationStartUp");
  return startUp;
}
}  // namespace

QORIMfPropagation_var QORMfPropagationFactory::CreateMfPropagation(const QORIContainer_var& container,
                                                                   const QORUnicodeString& propagationType) {
  for (const KindOfPropagation& kind : kindsOfPropagation) {
    if (!(kind.type == propagationType)) continue;
    QORIMfPropagation_var propagation = qor::Take(NeedStartUp(kind, container)->Instanciate("", container, 0));
    MfAssert(propagation, "!!MfPropagation");
    propagation->Init();
    return propagation;
  }
  return nullptr;
}

QORIMfPropagation_var QORMfPropagationFactory::CreateMfPropagation(const QORIContainer_var& container) {
  return CreateMfPropagation(container, strMfNonePropagation);
}

QORIMfPropagation_var QORMfPropagationFactory::CreateMfTangencyPropagation(const QORIContainer_var& container) {
  return CreateMfPropagation(container, strMfTangencyPropagation);
}

QORIMfPropagation_var QORMfPropagationFactory::CreateMfAdjacentPropagation(const QORIContainer_var& container) {
  return CreateMfPropagation(container, strMfAdjacentPropagation);
}

int QORMfPropagationFactory::GetPropagationTypes(QORListValQORUnicodeString& types) {
  types.RemoveAll();
  for (const KindOfPropagation& kind : kindsOfPropagation) types.Append(kind.type);
  return types.Size();
}

QORUnicodeString QORMfPropagationFactory::GetFactoryType() { return strMfPropagationFactory; }
