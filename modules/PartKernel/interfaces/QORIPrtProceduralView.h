#pragma once
// Places a feature in its body's chain.
#include "system/component.h"

QOR_DECLARE(QORISpecObject)

class QORIPrtProceduralView : public QORBaseUnknown {
  QOR_INTERFACE(QORIPrtProceduralView, QORBaseUnknown, "f7c71604-1669-11d2-a1cb-00805fc71400", "RidadudovaZavuzaz")
  virtual void Reorder(const QORISpecObject_var& destination) = 0;
  virtual void GetLimitPositionsForReorder(QORListValQORISpecObject_var& features) = 0;
  virtual void ExtractFromProceduralView() = 0;
  virtual void InsertInProceduralView(const QORISpecObject_var& destination) = 0;
};
QOR_HANDLE(QORIPrtProceduralView)
