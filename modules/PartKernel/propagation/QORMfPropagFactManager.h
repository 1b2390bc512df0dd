#pragma once
// Who makes propagations in a container of features: any library can add a factory with types of its own.
#include <vector>

#include "PartKernel/interfaces/QORIMfPropagFactManager.h"
#include "PartKernel/interfaces/QORIMfPropagationFactory.h"
#include "features/documents/QORExtensionAdapter.h"

class QORMfPropagFactManager : public qor::Answers<QORExtensionAdapter, QORIMfPropagFactManager> {
  QOR_CLASS(QORMfPropagFactManager, QORExtensionAdapter)
  void AddFactory(const QORIMfPropagationFactory_var& factory) override;  // the first one of its type stays
  void RemoveFactory(const QORIMfPropagationFactory_var& factory) override;
  QORIMfPropagationFactory_var GetFactory(const QORUnicodeString& factoryType) override;
  QORIMfPropagation_var CreatePropagation(const QORUnicodeString& propagationType,
                                          const QORUnicodeString& factoryType) override;
  QORIMfPropagation_var CreatePropagation(const QORUnicodeString& propagationType) override;  // by the first that can

 private:
  void EnsureDefaultFactory();
  void Dump();

  std::vector<QORIMfPropagationFactory_var> factories;
};
