#pragma once
// The single steps of an insertion.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIMfProcView : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfProcView, QORBaseUnknown, "4c9902a2-edfd-11d3-be02-0004ac9617e5", "RidadudovaZavuzaz")
  virtual void PlugIns(const QORISpecObject_var& before) = 0;
  virtual void PlugOuts(const QORISpecObject_var& after) = 0;
  virtual void Aggregate(const QORISpecObject_var& father, const QORISpecObject_var& before,
                         const QORISpecObject_var& after, const QORISpecObject_var& backup, int& position) = 0;
  virtual HRESULT GetInsertionParameters(const QORISpecObject_var& destination, QORISpecObject_var& father,
                                         QORISpecObject_var& before, QORISpecObject_var& after,
                                         QORISpecObject_var& backup, int& position) = 0;
};
QOR_HANDLE(QORIMfProcView)
