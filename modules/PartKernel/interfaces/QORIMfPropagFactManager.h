#pragma once
// Registry of propagation factories.
#include "system/component.h"

QOR_DECLARE(QORIMfPropagation)
QOR_DECLARE(QORIMfPropagationFactory)
class QORUnicodeString;

class QORIMfPropagFactManager : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfPropagFactManager, QORBaseUnknown, "894c3e9f-5dff-0000-0280-020b87000000", "RidadudovaZavuzaz")
  virtual void AddFactory(const QORIMfPropagationFactory_var& factory) = 0;
  virtual void RemoveFactory(const QORIMfPropagationFactory_var& factory) = 0;
  virtual QORIMfPropagationFactory_var GetFactory(const QORUnicodeString& factoryType) = 0;
  virtual QORIMfPropagation_var CreatePropagation(const QORUnicodeString& propagationType,
                                                  const QORUnicodeString& factoryType) = 0;
  virtual QORIMfPropagation_var CreatePropagation(const QORUnicodeString& propagationType) = 0;
};
QOR_HANDLE(QORIMfPropagFactManager)
