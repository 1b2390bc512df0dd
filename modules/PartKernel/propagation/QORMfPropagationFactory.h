#pragma once
// Makes the three kinds of propagations that the modeler itself knows.
#include "PartKernel/interfaces/QORIMfPropagationFactory.h"
#include "features/documents/QORExtensionAdapter.h"

class QORMfPropagationFactory : public qor::Answers<QORImplementationAdapter, QORIMfPropagationFactory> {
  QOR_CLASS(QORMfPropagationFactory, QORImplementationAdapter)
  static constexpr bool CreatedByName = false;

  // Empty for a type that is none of the three.
  QORIMfPropagation_var CreateMfPropagation(const QORIContainer_var& container,
                                            const QORUnicodeString& propagationType) override;
  int GetPropagationTypes(QORListValQORUnicodeString& types) override;
  QORUnicodeString GetFactoryType() override;

  QORIMfPropagation_var CreateMfPropagation(const QORIContainer_var& container);
  QORIMfPropagation_var CreateMfTangencyPropagation(const QORIContainer_var& container);
  QORIMfPropagation_var CreateMfAdjacentPropagation(const QORIContainer_var& container);
};
