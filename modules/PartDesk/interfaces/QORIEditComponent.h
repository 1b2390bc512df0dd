#pragma once
// What can be edited from the contextual menu of an object.
#include "system/component.h"
#include "system/lists.h"

class QORIEditComponent : public QORBaseUnknown {
  QOR_INTERFACE(QORIEditComponent, QORBaseUnknown, "ec46f694-57d8-5da7-8728-1116989714ec", "RidadudovaZavuzazUI")
  virtual QORListValQORBaseUnknown_var* ListComponents() = 0;  // new, for the caller
};
QOR_HANDLE(QORIEditComponent)
