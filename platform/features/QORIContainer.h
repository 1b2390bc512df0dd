#pragma once
// The members of a container, in the order of their creation.
#include "system/component.h"
#include "system/lists.h"

class QORIContainer : public QORBaseUnknown {
  QOR_INTERFACE(QORIContainer, QORBaseUnknown, "8ee6e4a7-e180-5a06-b0b7-a8882ae99cc7", "QORObjectModelerBase")
  virtual QORListValQORBaseUnknown_var ListMembers(const char* interfaceName) = 0;  // those that answer it
  virtual HRESULT ListMembersHere(const char* interfaceName, QORListValQORBaseUnknown_var& members) = 0;
};
QOR_HANDLE(QORIContainer)
