#include "PartKernel/propagation/QORMfPropagFactManager.h"

#include "PartKernel/dumps/QORMfBRepDump.h"
#include "PartKernel/errors/mf_assert.h"
#include "PartKernel/interfaces/QORIMfPropagation.h"
#include "PartKernel/propagation/QORMfPropagationFactory.h"
#include "PartKernel/selection/reference_words.h"
#include "PartKernel/traces/QORMfTrace.h"
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

QOR_REGISTER(QORMfPropagFactManager, DataExtension, "RidadudovaZavuzaz", "QORFeatCont")
QOR_ANSWERS(QORMfPropagFactManager, QORIMfPropagFactManager)

void QORMfPropagFactManager::EnsureDefaultFactory() {
  if (!GetFactory(strMfPropagationFactory))
    factories.push_back(qor::Take(static_cast<QORIMfPropagationFactory*>(new QORMfPropagationFactory)));
  if (QORMfBRepDump::Debug(MFDebug_InitSelect | MFDebug_InitSelect2)) Dump();
}

void QORMfPropagFactManager::AddFactory(const QORIMfPropagationFactory_var& factory) {
  EnsureDefaultFactory();
  MfAssert(factory, "!!factory");
  if (!GetFactory(factory->GetFactoryType())) factories.push_back(factory);
}

void QORMfPropagFactManager::RemoveFactory(const QORIMfPropagationFactory_var& factory) {
  EnsureDefaultFactory();
  MfAssert(factory, "!!factory");
  std::erase(factories, factory);
}

QORIMfPropagationFactory_var QORMfPropagFactManager::GetFactory(const QORUnicodeString& factoryType) {
  for (const QORIMfPropagationFactory_var& factory : factories)
    if (factory->GetFactoryType() == factoryType) return factory;
  return nullptr;
}

QORIMfPropagation_var QORMfPropagFactManager::CreatePropagation(const QORUnicodeString& propagationType,
                                                                const QORUnicodeString& factoryType) {
  QORIMfPropagationFactory_var factory = GetFactory(factoryType);
  return factory ? factory->CreateMfPropagation(GetImpl(), propagationType) : nullptr;
}

QORIMfPropagation_var QORMfPropagFactManager::CreatePropagation(const QORUnicodeString& propagationType) {
  EnsureDefaultFactory();
  for (const QORIMfPropagationFactory_var& factory : factories) {
    QORListValQORUnicodeString types;
    factory->GetPropagationTypes(types);
    if (types.Locate(propagationType)) return factory->CreateMfPropagation(GetImpl(), propagationType);
  }
  return nullptr;
}

void QORMfPropagFactManager::Dump() {
  QORMfTrace& out = QORMfTrace::trace;
  QORError* error = qor::Guard([&] {
    out << enter << "--- Dump Manager Propagation Factory ------" << endl;
    for (const QORIMfPropagationFactory_var& factory : factories) {
      out << comment << " Factory Type : " << factory->GetFactoryType() << endl;
      QORListValQORUnicodeString types;
      factory->GetPropagationTypes(types);
      for (int i = 1; i <= types.Size(); ++i)
        out << comment << "    - " << i << " Propagation Type : " << types[i] << endl;
    }
    out << leave << "--- Dump Manager Propagation Factory ----- " << endl;
  });
  if (error) out << comError << "Dump Manager Propagation Factory Brep  (Catchee)" << endl;
  Flush(error);
}
