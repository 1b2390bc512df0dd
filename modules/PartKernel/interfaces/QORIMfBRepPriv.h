#pragma once
// Private services of every B-Rep feature.
#include "system/component.h"

QOR_DECLARE(QORIGeometricalElement)
class QORBrpGraph;
class QORBrpScope;

class QORIMfBRepPriv : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfBRepPriv, QORBaseUnknown, "896a3476-673e-0000-0280-020b87000000", "RidadudovaZavuzaz")
  virtual bool HasUpdateError() = 0;
  virtual QORBrpScope* GetSupportScope(const QORIGeometricalElement_var& element) = 0;
  virtual int DeleteScope() = 0;
  virtual QORBrpGraph* GetBrpGraph() = 0;
  virtual QORBrpScope* GetScope(QORBrpScope* supportScope = nullptr, int noCheck = 0) = 0;
  virtual void SetBodyMode(int bodyMode) = 0;
  virtual int GetBuildErrorMode() = 0;
  virtual void SetSuperBRepType(unsigned long superBRepKind) = 0;
  virtual unsigned long GetSuperBRepType() = 0;
};
QOR_HANDLE(QORIMfBRepPriv)
