#pragma once
// An object gives its own children to the tree.
#include "system/component.h"

class QORIVisuGroupManage : public QORBaseUnknown {
  QOR_INTERFACE(QORIVisuGroupManage, QORBaseUnknown, "8520299d-a0bc-0000-0280-020a79000000", "MechanicalCommands")

  virtual HRESULT Reserved1() { return E_NOTIMPL; }

  virtual int IsGroupManaged() = 0;

  virtual HRESULT Reserved3() { return E_NOTIMPL; }

  virtual HRESULT Reserved4() { return E_NOTIMPL; }

  virtual HRESULT Reserved5() { return E_NOTIMPL; }

  virtual QORListValQORBaseUnknown_var* ListGroupMembers() = 0;
};
QOR_HANDLE(QORIVisuGroupManage)
