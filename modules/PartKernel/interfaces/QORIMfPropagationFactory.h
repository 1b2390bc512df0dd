#pragma once
// Creates propagation features.
#include "system/component.h"
#include "system/lists.h"
#include "system/text.h"

QOR_DECLARE(QORIContainer)
QOR_DECLARE(QORIMfPropagation)

class QORIMfPropagationFactory : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPropagationFactory, QORBaseUnknown, "889a6cbb-caf9-0000-0280-020b9c000000", "RidadudovaZavuzaz")
  virtual QORIMfPropagation_var CreateMfPropagation(const QORIContainer_var& container,
                                                    const QORUnicodeString& propagationType) = 0;
  virtual int GetPropagationTypes(QORListValQORUnicodeString& types) = 0;
  virtual QORUnicodeString GetFactoryType() = 0;
};
QOR_HANDLE(QORIMfPropagationFactory)
