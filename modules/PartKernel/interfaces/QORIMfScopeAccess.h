#pragma once
// The naming scope alone.
#include "system/component.h"
#include "system/lists.h"

QOR_DECLARE(QORBody)
class QORBrpScope;

class QORIMfScopeAccess : public QORBaseUnknown {
  QOR_INTERFACE(QORIMfScopeAccess, QORBaseUnknown, "892e12a3-4107-0000-0280-020b87000000", "RidadudovaZavuzaz")
  virtual QORBrpScope* GetScope() = 0;
  virtual QORBrpScope* CreateScopeAndNodes(QORListValQORBaseUnknown_var* objects) = 0;
  virtual QORBrpScope* CreateScopeAndNodes(QORListValQORBaseUnknown_var& cells, QORListValQORUnicodeString& keys,
                                           const QORBody_var& body) = 0;
  virtual QORBrpScope* CreateScopeAndNodes(const QORBody_var& body) = 0;
  virtual void DeleteScope() = 0;
};
QOR_HANDLE(QORIMfScopeAccess)
